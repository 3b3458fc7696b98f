using Foundation.Logging;

namespace DeviceSdk.Tests;

/// <summary>Warnings and errors logged while it lives.</summary>
internal sealed class HeardLog : ILogAppender, IDisposable
{
    private readonly LogLevel before = LogManager.RootLevel;

    public HeardLog()
    {
        LogManager.RootLevel = LogLevel.VERBOSE;
        LogManager.AddAppender(this);
    }

    public List<string> Lines { get; } = [];
    public LogLevel LevelFilter { get; set; } = LogLevel.WARN;

    public void Print(LogMessage message)
    {
        if (message.Level >= LevelFilter) Lines.Add(message.Text);
    }

    public void Dispose()
    {
        LogManager.RemoveAppender(this);
        LogManager.RootLevel = before;
    }
}
