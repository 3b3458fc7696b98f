namespace Engine;

public enum LogKind { Info, Warning, Error, Exception }

public readonly record struct LogEntry(string Text, string Stack, LogKind Kind);

/// <summary>Messages of the engine and its callers; the application decides where they are written.</summary>
public static class EngineLog
{
    [ThreadStatic] private static bool reporting;

    [OutlivesRun("there is something to say between runs too")]
    public static event Action<LogEntry>? Reported;

    public static void Info(string text) => Report(new(text, "", LogKind.Info));
    public static void Warning(string text) => Report(new(text, "", LogKind.Warning));
    public static void Error(string text) => Report(new(text, "", LogKind.Error));

    public static void Error(Exception error, object? owner)
    {
        for (var cause = error; cause is not null; cause = cause.InnerException)
            if (cause is DamagedProgramException or Storage.HeldFileException) return; // the program ends with its message
        Report(new($"{Describe(owner)}{error.GetType().Name}: {error.Message}", error.ToString(), LogKind.Exception));
    }

    private static string Describe(object? owner) => owner is null ? "" : $"[{owner}] ";

    private static void Report(LogEntry entry)
    {
        // Messages written by a listener are not reported again, or two logs that mirror each other would never end.
        if (reporting) return;
        entry = entry with
        {
            Text = SecretSegment.Hide(entry.Text),
            Stack = SecretSegment.Hide(entry.Stack),
        };
        if (Reported is not { } listeners)
        {
            if (entry.Kind >= LogKind.Error) Console.Error.WriteLine(entry.Text);
            return;
        }
        reporting = true;
        try
        {
            foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            {
                try { listener(entry); }
                catch (Exception error) { Console.Error.WriteLine(error); }
            }
        }
        finally { reporting = false; }
    }
}
