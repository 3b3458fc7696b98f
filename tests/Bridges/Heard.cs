using Foundation.Logging;

namespace Bridges.Tests;

/// <summary>Keeps what is logged while it lives, as "LEVEL text".</summary>
internal sealed class Heard : ILogAppender, IDisposable
{
    private readonly LogLevel before = LogManager.RootLevel;

    public Heard(LogLevel from = LogLevel.WARN)
    {
        LogManager.RootLevel = from;
        LogManager.AddAppender(this);
    }

    public List<string> Texts { get; } = [];
    public LogLevel LevelFilter { get; set; }

    public void Print(LogMessage message) => Texts.Add($"{message.Level} {message.Text}");

    public void Dispose()
    {
        LogManager.RemoveAppender(this);
        LogManager.RootLevel = before;
    }
}
