using Engine;
using Foundation.Logging;

namespace Foundation.Tests.Logging;

public sealed class LoggerTests
{
    private readonly ILog log = LogManager.GetLogger<LoggerTests>();

    private static IEnumerable<string> LinesOf(HeardLog heard) =>
        heard.Records.Select(record => $"{record.Level} {record.ClassName} {record.Text}");

    [Fact]
    public void Messages_below_the_log_level_are_not_formatted()
    {
        var made = 0;
        string Costly() => $"text {++made}";
        IMoskLogger app = new MoskLogger<LoggerTests>();

        using var heard = new HeardLog(LogLevel.WARN);
        log.Info($"{Costly()}");
        app.Info($"{Costly()}");
        ZEKOLogger.LogInfo("Some.Category", $"{Costly()}");
        ZEKOLogger.LogAssert(true, "Some.Category", $"{Costly()}");
        Assert.Equal(0, made);

        log.Warn($"{Costly(),8}|{1.5:0.00}");
        app.Warning($"{Costly()}");
        ZEKOLogger.LogAssert(false, "Some.Category", $"{Costly()}");
        Assert.Equal(
            [
                "WARN Foundation.Tests.Logging.LoggerTests   text 1|1.50",
                $"WARN Foundation.Tests.Logging.LoggerTests [{nameof(Messages_below_the_log_level_are_not_formatted)}] text 2",
                "FATAL Some.Category text 3",
            ], LinesOf(heard));
    }

    [Fact]
    public void A_suppressed_call_allocates_nothing()
    {
        using var heard = new HeardLog(LogLevel.OFF);
        void Call(int i) => log.Error($"number {i} of {heard.Records.Count}");
        Call(0);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100; i++) Call(i);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void Long_texts_come_in_pieces_unless_an_exception_or_no_limit_keeps_them_whole()
    {
        using var heard = new HeardLog(LogLevel.INFO);
        var text = new string('x', 5000);
        log.Info(text);
        log.Info("");
        log.LogMessage(text, LogLevel.INFO, -1);
        log.LogMessage("", LogLevel.INFO, 0);
        log.Error(text, new IOException());
        log.Info((object?)null);
        Assert.Equal([2048, 2048, 904, 5000, 0, 5000, "(null)".Length], heard.Records.Select(record => record.Text.Length));
    }

    [Fact]
    public void Appenders_reach_the_loggers_made_before_and_after_them()
    {
        var before = LogManager.RootLevel;
        var changes = new List<LogLevel>();
        LogManager.OnLogLevelChanged += changes.Add;
        using (var heard = new HeardLog(LogLevel.WARN))
        {
            var later = LogManager.GetLogger<List<int>>();
            later.Error("later");
            LogManager.RootLevel = LogLevel.WARN;
            LogManager.RemoveAllAppenders();
            later.Error("unheard");
            log.Error("unheard");
            Assert.Equal(["ERROR System.Collections.Generic.List`1[System.Int32] later"], LinesOf(heard));
        }
        LogManager.OnLogLevelChanged -= changes.Add;
        Assert.Equal([LogLevel.WARN, before], changes);
    }

    [Fact]
    public void The_category_log_has_a_level_of_its_own()
    {
        using var heard = new HeardLog(LogLevel.VERBOSE);
        ZEKOLogger.SetLogLevel(ZEKOLogger.LogCategory.Info);
        ZEKOLogger.LogDebug("A", "{0} is no format");
        ZEKOLogger.LogInfo("", "{0} is no format");
        ZEKOLogger.SetLogLevel(ZEKOLogger.LogCategory.Debug);
        ZEKOLogger.LogDebug("A", "now");
        Log.Fatal("from the library");
        EngineLog.Warning("not mirrored");
        EngineLog.Error(new IOException("lost"), null);
        LoggedErrors.Take();
        Assert.Equal(["INFO ZEKOLogger {0} is no format", "DEBUG A now", "FATAL ZEKOLogger from the library"], LinesOf(heard).SkipLast(1));
        Assert.StartsWith("ERROR ZEKOExceptions IOException: lost\r\n", LinesOf(heard).Last());
    }

    [Fact]
    public void Failing_errors_and_popups_carry_their_text_although_the_log_is_off()
    {
        using var heard = new HeardLog(LogLevel.OFF);
        var shown = new List<string>();
        ZEKOLogger.ShowDebugPopupAction = shown.Add;
        ZEKOLogger.LogPopupAndWarningMessage("A", $"brick {3005}");
        ZEKOLogger.ShowDebugPopupAction = null;
        ZEKOLogger.LogPopupAndWarningMessage("A", "unseen");
        var error = Assert.Throws<NotSupportedException>(() => ZEKOLogger.LogError<NotSupportedException>("A", $"kind {7}"));
        Assert.Equal("PLOVO::ERROR::kind 7", error.Message);
        Assert.Equal(["brick 3005"], shown);
    }
}
