using Foundation.Logging;

/// <summary>Records log messages from a level on until it is disposed, and then restores the log's settings.</summary>
internal sealed class HeardLog : ILogAppender, IDisposable
{
    private readonly LogLevel before = LogManager.RootLevel;

    public HeardLog(LogLevel from = LogLevel.WARN)
    {
        LogManager.RootLevel = from;
        LogManager.AddAppender(this);
    }

    public List<LogMessage> Records { get; } = [];
    public IReadOnlyList<string> Texts => [.. Records.Select(record => record.Text)];

    /// <summary>The recorded messages as "WARN text".</summary>
    public IReadOnlyList<string> Lines => [.. Records.Select(record => $"{record.Level} {record.Text}")];

    public LogLevel LevelFilter { get; set; }

    public void Print(LogMessage message) => Records.Add(message);

    public void Dispose()
    {
        LogManager.RemoveAppender(this);
        LogManager.RootLevel = before;
    }
}
