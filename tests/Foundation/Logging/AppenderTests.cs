using Engine;
using Engine.Time;
using Foundation.Logging;
using Foundation.Logging.Appenders;

namespace Foundation.Tests.Logging;

public sealed class AppenderTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand(new DateTime(2024, 3, 5, 14, 7, 9, 42, DateTimeKind.Local).ToUniversalTime());
    private readonly HeardLog heard = new(LogLevel.VERBOSE);
    private readonly ILog log = LogManager.GetLogger<AppenderTests>();

    public void Dispose()
    {
        EngineLog.Reported -= EngineLogListener.HandleLog;
        LogManager.RemoveAllAppenders();
        heard.Dispose();
        run.Dispose();
    }

    [Fact]
    public void A_file_holds_this_run_and_its_copy_the_one_before()
    {
        using (var first = new FileLogAppender("app"))
        {
            LogManager.AddAppender(first);
            log.Info("first run");
            LogManager.RemoveAppender(first);
        }
        using var second = new FileLogAppender("app") { LevelFilter = LogLevel.INFO };
        LogManager.AddAppender(second);
        Assert.Equal("INFO: [Foundation.Tests.Logging.AppenderTests]\t5/3/24 14:07:09.042\tfirst run\n",
            File.ReadAllText(second.LogFileNamePrevious));
        log.Debug("too mild");
        log.Error("dropped", new IOException("the disk is full"));
        second.CloseLogFile();
        log.Info("unwritten");
        using (new FileStream(second.LogFileName, FileMode.Open, FileAccess.Write, FileShare.None)) second.ReOpenLogFile();
        log.Info("unwritten");
        second.ReOpenLogFile();
        log.Info("again");
        var text = File.ReadAllText(second.LogFileName);
        Assert.Matches(@"^System\.IO\.IOException: the disk is full\n\nINFO: [^\n]*\tagain\n$", text);
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(second.LogFileName));
    }

    [Fact]
    public void A_full_disk_costs_the_log_its_lines_and_the_program_nothing()
    {
        if (!OperatingSystem.IsLinux()) return;
        var file = new FileLogAppender("app");
        file.CloseLogFile();
        File.Delete(file.LogFileName);
        File.CreateSymbolicLink(file.LogFileName, "/dev/full");
        file.ReOpenLogFile();
        LogManager.AddAppender(file);
        log.Info("lost");
        log.Info("lost too");
        file.Dispose();
        Assert.Equal(2, heard.Texts.Count);

        // The same in a folder in which nothing can be written.
        File.Delete(file.LogFileName);
        Directory.CreateDirectory(file.LogFileName);
        using var next = new FileLogAppender("app");
        next.Print(heard.Records[0]);
    }

    [Fact]
    public void The_engine_and_the_log_can_listen_to_each_other()
    {
        var engine = new List<string>();
        void Listen(LogEntry entry) => engine.Add($"{entry.Kind} {entry.Text.Split('\t')[^1]}");
        EngineLog.Reported += Listen;
        LogManager.ListenOnEngineExceptions();
        LogManager.ListenOnEngineExceptions();
        LogManager.AddAppender(new EngineLogAppender { LevelFilter = LogLevel.VERBOSE });
        log.Verbose("mild");
        log.Warn("from the log");
        log.Fatal("with cause", new IOException("cause"));
        heard.Records.Clear();
        EngineLog.Warning("from the engine");
        EngineLog.Error(new IOException("lost"), null);
        EngineLog.Reported -= Listen;
        LoggedErrors.Take();

        Assert.Equal(["Warning from the log", "Error with cause", "Exception IOException: cause", "Warning from the engine",
            "Exception IOException: lost"], engine);
        Assert.Equal(["WARN from the engine", "FATAL IOException: lost\nSystem.IO.IOException: lost"],
            heard.Records.Where(record => record.ClassName.EndsWith("EngineLogListener"))
                .Select(record => $"{record.Level} {record.Text}"));
    }

    [Fact]
    public void No_log_contains_the_secret_of_an_address()
    {
        var address = $"http://127.0.0.1:80/{SecretSegment.New()}/pictures/1";
        var engine = new List<string>();
        void Listen(LogEntry entry) => engine.Add(entry.Text + entry.Stack);
        EngineLog.Reported += Listen;
        using var file = new FileLogAppender("app");
        LogManager.AddAppender(file);
        log.Info($"fetching {address}");
        log.Info(new string('.', LogManager.MessageLengthLimit - 40) + address); // split into two records
        log.Error("refused", new IOException(address));
        ZEKOLogger.LogWarning("Assets", "no answer from " + address);
        EngineLog.Warning("not opened: " + address);
        EngineLog.Error(new IOException(address), this);
        EngineLog.Reported -= Listen;
        LoggedErrors.Take();
        file.CloseLogFile();

        string[] all = [.. File.ReadAllLines(file.LogFileName), .. heard.Texts, .. engine];
        Assert.Contains("fetching http://127.0.0.1:80/private-…/pictures/1", heard.Texts);
        Assert.Equal(2, engine.Count(text => text.Contains("private-…")));
        Assert.DoesNotMatch("private-[0-9a-f]", string.Concat(all));
    }

    [Fact]
    public void The_app_starts_without_log_output_and_reports_unhandled_promises()
    {
        var silencer = new Engine.Objects.SceneObject("Log").Add<MoskLogInitializer>();
        Assert.Equal(LogLevel.OFF, LogManager.RootLevel);
        Promise.Rejected(new IOException("nobody asked"));
        HandClock.Advance(0.1);
        Assert.Equal("OnPromiseUnhandledException: nobody asked", Assert.Single(LoggedErrors.Take()).Text);
        Assert.True(silencer.Exists());
    }
}
