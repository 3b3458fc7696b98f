using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Engine;
using Engine.Time;

namespace Foundation.Logging;

/// <summary>The severity of a category's line: lower values are more severe.</summary>
[Flags]
public enum LogLevels { Assert = 1, Fatal = 2, Error = 4, Warn = 8, Info = 16, Debug = 32, Trace = 64 }

/// <summary>Shows the lines of the categories within the program.</summary>
public interface IGameConsoleController
{
    void AddMessage(LogLevels level, string message, string loggerName, DateTime time);
}

/// <summary>
/// The log of the instruction platform and the model toolkit, with single lines under dotted category names. Lines that pass this log's own
/// level go to the console within the program; those that pass the root level too go to the same appenders as all other records.
/// </summary>
public static class ZEKOLogger
{
    public enum LogCategory { None, Assert, Fatal, Error, Warning, Debug, Info }

    private const string ErrorPrefix = "PLOVO::ERROR::";
    private static LogLevels mildest = LogLevels.Debug;
    private static IGameConsoleController? console;

    static ZEKOLogger()
    {
        EngineLog.Reported += HandleException;
        Log.Delegate += TUQLogCallback;
        StaticState.Cleared += static () => (mildest, console, ShowDebugPopupAction) = (LogLevels.Debug, null, null);
    }

    /// <summary>Called with the text of every warning that developers should see at once.</summary>
    public static Action<string>? ShowDebugPopupAction { get; set; }

    public static bool IsEnabled(LogLevels level) =>
        level <= mildest && (console is not null || LogManager.IsEnabled(RootLevelOf(level)));

    public static void LogDebug(string loggerName, string text) => Write(LogLevels.Debug, loggerName, text);
    public static void LogInfo(string loggerName, string text) => Write(LogLevels.Info, loggerName, text);
    public static void LogWarning(string loggerName, string text) => Write(LogLevels.Warn, loggerName, text);
    public static void LogError(string loggerName, string text) => Write(LogLevels.Error, loggerName, text);
    public static void LogFatal(string loggerName, string text) => Write(LogLevels.Fatal, loggerName, text);

    public static void LogDebug(string loggerName, ref LogText<In.Debug> text) { if (text.IsWanted) LogDebug(loggerName, text.Take()); }
    public static void LogInfo(string loggerName, ref LogText<In.Info> text) { if (text.IsWanted) LogInfo(loggerName, text.Take()); }
    public static void LogWarning(string loggerName, ref LogText<In.Warn> text) { if (text.IsWanted) LogWarning(loggerName, text.Take()); }
    public static void LogError(string loggerName, ref LogText<In.Error> text) { if (text.IsWanted) LogError(loggerName, text.Take()); }
    public static void LogFatal(string loggerName, ref LogText<In.Fatal> text) { if (text.IsWanted) LogFatal(loggerName, text.Take()); }

    /// <summary>Logs the text if the condition does not hold; execution continues in any case.</summary>
    public static void LogAssert(bool condition, string loggerName, string text)
    {
        if (!condition) Write(LogLevels.Assert, loggerName, text);
    }

    public static void LogAssert(bool condition, string loggerName,
        [InterpolatedStringHandlerArgument(nameof(condition))] ref LogText<In.Assert> text)
    {
        if (text.IsWanted) Write(LogLevels.Assert, loggerName, text.Take());
    }

    /// <summary>Logs the text, then throws a new exception of the given type.</summary>
    [DoesNotReturn]
    public static void LogError<T>(string loggerName, string text) where T : Exception
    {
        LogError(loggerName, text);
        throw (T)Activator.CreateInstance(typeof(T), ErrorPrefix + text)!;
    }

    public static void LogPopupAndWarningMessage(string loggerName, string text)
    {
        LogWarning(loggerName, text);
        ShowDebugPopupAction?.Invoke(text);
    }

    /// <summary>Enables this level and all more severe ones; <see cref="LogCategory.None"/> enables all.</summary>
    public static void SetLogLevel(LogCategory logCategory) => mildest = logCategory switch
    {
        LogCategory.None => LogLevels.Trace,
        LogCategory.Assert => LogLevels.Assert,
        LogCategory.Fatal => LogLevels.Fatal,
        LogCategory.Error => LogLevels.Error,
        LogCategory.Warning => LogLevels.Warn,
        LogCategory.Info => LogLevels.Info,
        LogCategory.Debug => LogLevels.Debug,
        _ => mildest,
    };

    public static void SetIGameConsoleController(IGameConsoleController? controller) => console = controller;

    private static void Write(LogLevels level, string loggerName, string text)
    {
        if (!IsEnabled(level)) return;
        var category = loggerName is "" ? nameof(ZEKOLogger) : loggerName;
        if (LogManager.IsEnabled(RootLevelOf(level)))
            LogManager.GetLogger(category).LogMessage(text, RootLevelOf(level), messageLengthLimit: -1);
        console?.AddMessage(level, SecretSegment.Hide(text), category, Clock.LocalNow);
    }

    private static LogLevel RootLevelOf(LogLevels level) => level switch
    {
        LogLevels.Assert or LogLevels.Fatal => LogLevel.FATAL,
        LogLevels.Error => LogLevel.ERROR,
        LogLevels.Warn => LogLevel.WARN,
        LogLevels.Info => LogLevel.INFO,
        LogLevels.Debug => LogLevel.DEBUG,
        _ => LogLevel.VERBOSE,
    };

    private static void HandleException(LogEntry entry)
    {
        if (entry.Kind == LogKind.Exception) LogError("ZEKOExceptions", $"{entry.Text}\r\n{entry.Stack}");
    }

    private static void TUQLogCallback(Log.Severity severity, string message)
    {
        var level = severity switch
        {
            Log.Severity.Fatal => LogLevels.Fatal,
            Log.Severity.Warning => LogLevels.Warn,
            Log.Severity.Debug => LogLevels.Debug,
            _ => LogLevels.Info,
        };
        Write(level, nameof(ZEKOLogger), message);
    }

    /// <summary>The gates for this log's interpolated texts.</summary>
    public static class In
    {
        public readonly struct Debug : ILogGate { public static bool IsOpen => IsEnabled(LogLevels.Debug); }
        public readonly struct Info : ILogGate { public static bool IsOpen => IsEnabled(LogLevels.Info); }
        public readonly struct Warn : ILogGate { public static bool IsOpen => IsEnabled(LogLevels.Warn); }
        public readonly struct Error : ILogGate { public static bool IsOpen => IsEnabled(LogLevels.Error); }
        public readonly struct Fatal : ILogGate { public static bool IsOpen => IsEnabled(LogLevels.Fatal); }
        public readonly struct Assert : ILogGate { public static bool IsOpen => IsEnabled(LogLevels.Assert); }
    }
}
