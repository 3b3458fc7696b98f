namespace Foundation.Logging.Appenders;

/// <summary>Passes records to test automation. The receiver treats its texts as format strings, so braces are doubled.</summary>
public sealed class TPALogAppender(Action<string> tell) : ILogAppender
{
    public LogLevel LevelFilter { get; set; } = LogLevel.VERBOSE;

    public void Print(LogMessage message)
    {
        if (message.Level >= LevelFilter) tell(MessageTextSafeForTPA($"{message.Level}\t{message.SourceDescription}\t{message.Text}"));
    }

    private static string MessageTextSafeForTPA(string text) => text.Replace("{", "{{").Replace("}", "}}");
}
