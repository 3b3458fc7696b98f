namespace Foundation.Logging.Appenders;

/// <summary>Tells test automation what happens. Its texts are formats to the reader, so their braces come doubled.</summary>
public sealed class TPALogAppender(Action<string> tell) : ILogAppender
{
    public LogLevel LevelFilter { get; set; } = LogLevel.VERBOSE;

    public void Print(LogMessage message)
    {
        if (message.Level >= LevelFilter) tell(MessageTextSafeForTPA($"{message.Level}\t{message.SourceDescription}\t{message.Text}"));
    }

    private static string MessageTextSafeForTPA(string text) => text.Replace("{", "{{").Replace("}", "}}");
}
