using Engine;

namespace Foundation.Logging;

/// <summary>The logging hook of the building-instruction library, set once by the program at start-up.</summary>
public static class Log
{
    public enum Severity { Info, Debug, Warning, Fatal }

    public delegate void LoggingDelegate(Severity severity, string message);

    /// <summary>The handlers. Add them with +=, so that all of them are called.</summary>
    [OutlivesRun("installed once")]
    public static LoggingDelegate? Delegate { get; set; }

    public static void LogMessage(Severity severity, string message) => Delegate?.Invoke(severity, message);

    public static void Fatal(string message) => LogMessage(Severity.Fatal, message);
}
