using Foundation.Logging;

namespace Foundation.Tests.Logging;

/// <summary>Hears the log for one test and leaves it as it was.</summary>
internal sealed class Heard : ILogAppender, IDisposable
{
    private readonly LogLevel before = LogManager.RootLevel;

    public Heard(LogLevel root)
    {
        LogManager.RootLevel = root;
        LogManager.AddAppender(this);
    }

    public List<LogMessage> Records { get; } = [];
    public IEnumerable<string> Lines => Records.Select(record => $"{record.Level} {record.ClassName} {record.Text}");
    public LogLevel LevelFilter { get; set; }

    public void Print(LogMessage message) => Records.Add(message);

    public void Dispose()
    {
        LogManager.RemoveAppender(this);
        LogManager.RootLevel = before;
    }
}
