namespace Foundation.Logging;

/// <summary>One record on its way to the appenders.</summary>
public sealed record LogMessage(ILog Logger, string Text, LogLevel Level, DateTime TimeStamp, Exception? Exception = null)
{
    public string ClassName => Logger.Name;

    /// <summary>The line of the source that wrote it; -1 where nobody knows.</summary>
    public int LineNumber { get; init; } = -1;

    public string SourceDescription => LineNumber < 0 ? ClassName : $"{ClassName}:{LineNumber}";
}

/// <summary>One output of the log.</summary>
public interface ILogAppender
{
    /// <summary>Records below this level are dropped, whatever the root level lets through.</summary>
    LogLevel LevelFilter { get; set; }

    void Print(LogMessage message);
}
