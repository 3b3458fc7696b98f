using Engine;

namespace Foundation.Logging.Appenders;

/// <summary>Passes records to the engine's log.</summary>
public sealed class EngineLogAppender : ILogAppender
{
    public LogLevel LevelFilter { get; set; } = LogLevel.DEBUG;

    public void Print(LogMessage message)
    {
        if (message.Level < LevelFilter) return;
        switch (message.Level)
        {
            case LogLevel.VERBOSE: break;
            case <= LogLevel.INFO: EngineLog.Info(LogLine.Of(message)); break;
            case LogLevel.WARN: EngineLog.Warning(LogLine.Of(message)); break;
            default: EngineLog.Error(LogLine.Of(message)); break;
        }
        if (message.Exception is { } exception) EngineLog.Error(exception, null);
    }
}
