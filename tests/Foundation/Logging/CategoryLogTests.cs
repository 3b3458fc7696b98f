using Engine;
using Foundation.Logging;

namespace Foundation.Tests.Logging;

public sealed class CategoryLogTests : IDisposable, IGameConsoleController
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly List<string> shown = [];

    public void Dispose() => run.Dispose();

    [Fact]
    public void The_console_shows_lines_while_the_root_level_is_off()
    {
        LogManager.RootLevel = LogLevel.OFF;
        ZEKOLogger.SetIGameConsoleController(this);
        ZEKOLogger.LogError("Model", "plain");
        ZEKOLogger.LogDebug("Model", $"number {1}");
        ZEKOLogger.SetLogLevel(ZEKOLogger.LogCategory.Error);
        ZEKOLogger.LogWarning("Model", "too mild");
        Assert.Equal(["Error Model plain", "Debug Model number 1"], shown);
    }

    void IGameConsoleController.AddMessage(LogLevels level, string message, string loggerName, DateTime time) =>
        shown.Add($"{level} {loggerName} {message}");
}
