namespace Foundation.Logging.Appenders;

public sealed class ConsoleLogAppender : ILogAppender
{
    private static readonly Lock writing = new();

    public LogLevel LevelFilter { get; set; } = LogLevel.VERBOSE;

    public void Print(LogMessage message)
    {
        // The engine writes its own messages to the console.
        if (message.Level < LevelFilter || message.Logger == EngineLogListener.Logger) return;
        lock (writing) Console.WriteLine(LogLine.Of(message));
    }
}
