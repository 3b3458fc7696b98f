namespace Foundation.Logging.Appenders;

/// <summary>The system log of a mobile device. Its methods have the system's own names for information, warning and error.</summary>
public interface ISystemLog
{
    void Print(char method, string tag, string line);
}

public sealed class AndroidAdbLogAppender(ISystemLog system) : ILogAppender
{
    private const int LongestTag = 8;

    public LogLevel LevelFilter { get; set; } = LogLevel.DEBUG;

    public void Print(LogMessage message)
    {
        if (message.Level < LevelFilter) return;
        var method = message.Level switch
        {
            LogLevel.WARN => 'w',
            LogLevel.ERROR or LogLevel.FATAL => 'e',
            _ => 'i',
        };
        var tag = message.ClassName.Length > LongestTag ? message.ClassName[..LongestTag] : message.ClassName;
        system.Print(method, tag, LogLine.Of(message));
    }
}
