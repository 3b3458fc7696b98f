using Engine;

namespace Foundation.Logging;

/// <summary>The log hook of the building-instruction library, filled by the host once at start-up.</summary>
public static class Log
{
    public enum Severity { Info, Debug, Warning, Fatal }

    public delegate void LoggingDelegate(Severity severity, string message);

    /// <summary>Handlers are added with +=, so that each one installed is called.</summary>
    [OutlivesRun("installed once")]
    public static LoggingDelegate? Delegate { get; set; }

    public static void LogMessage(Severity severity, string message) => Delegate?.Invoke(severity, message);

    public static void Fatal(string message) => LogMessage(Severity.Fatal, message);
}
