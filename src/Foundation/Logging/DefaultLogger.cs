/*
 * Turns messages into records and prints them to this logger's own appenders. LogMessage asks
 * LogManager whether the level passes, makes the text once, and leaves it to Send to stamp and
 * distribute the record. The appender list is the only state that changes, and it is swapped
 * atomically, so no lock is needed here.
 */
using System.Collections.Immutable;
using Engine;
using Engine.Time;

namespace Foundation.Logging;

internal sealed class DefaultLogger(string name) : ILog
{
    private ImmutableArray<ILogAppender> appenders = [];

    public string Name => name;
    public IReadOnlyCollection<ILogAppender> Appenders => appenders;

    // The list is replaced and never changed, because any thread may be logging meanwhile.
    public void AddAppender(ILogAppender appender) =>
        ImmutableInterlocked.Update(ref appenders, (all, one) => all.Contains(one) ? all : all.Add(one), appender);

    public void RemoveAppender(ILogAppender appender) =>
        ImmutableInterlocked.Update(ref appenders, (all, one) => all.Remove(one), appender);

    public void LogMessage(object? message, LogLevel logLevel, int messageLengthLimit)
    {
        if (!LogManager.IsEnabled(logLevel)) return;
        var text = TextOf(message);
        if (messageLengthLimit < 1)
        {
            Send(text, logLevel);
            return;
        }
        // With a limit of 2048, a text of 5000 characters gives records of 2048, 2048 and 904. An
        // empty text gives none here, but one empty record without a limit.
        for (var at = 0; at < text.Length; at += messageLengthLimit)
            Send(text.Substring(at, Math.Min(messageLengthLimit, text.Length - at)), logLevel);
    }

    public void LogMessage(object? message, Exception? exception, LogLevel logLevel)
    {
        if (LogManager.IsEnabled(logLevel)) Send(TextOf(message), logLevel, exception);
    }

    /// <summary>
    /// Hide sees the whole text before it is split, so no segment is cut in two beforehand.
    /// </summary>
    private static string TextOf(object? message) => message is null ? "(null)" : SecretSegment.Hide(message.ToString() ?? "");

    private void Send(string text, LogLevel level, Exception? exception = null)
    {
        var record = new LogMessage(this, text, level, Clock.LocalNow, exception);
        // The loop works on the array it read at its start; a concurrent change counts from the
        // next record.
        foreach (var appender in appenders) appender.Print(record);
    }
}
