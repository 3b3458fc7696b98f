namespace Foundation.Logging;

/// <summary>One record on its way to the appenders.</summary>
public sealed record LogMessage(ILog Logger, string Text, LogLevel Level, DateTime TimeStamp, Exception? Exception = null)
{
    public string ClassName => Logger.Name;

    /// <summary>The line number in the source that wrote the record; −1 if unknown.</summary>
    public int LineNumber { get; init; } = -1;

    public string SourceDescription => LineNumber < 0 ? ClassName : $"{ClassName}:{LineNumber}";
}

/// <summary>One output of the log.</summary>
public interface ILogAppender
{
    /// <summary>The minimum level of this appender; the root level applies as well.</summary>
    LogLevel LevelFilter { get; set; }

    void Print(LogMessage message);
}
