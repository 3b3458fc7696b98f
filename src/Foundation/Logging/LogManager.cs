using System.Collections.Immutable;
using Engine;
using Engine.Content;
using Engine.Machine;
using Foundation.Logging.Appenders;

namespace Foundation.Logging;

/// <summary>All loggers and appenders, and the root level that applies to all of them.</summary>
[OutlivesRun("whoever adds an output takes it away")]
public static class LogManager
{
    /// <summary>Longer texts are split into several records.</summary>
    public const int MessageLengthLimit = 2048;

    private static readonly Lock changing = new();
    private static readonly Dictionary<string, ILog> loggers = [];
    private static ImmutableArray<ILogAppender> appenders = [];
    private static LogLevel rootLevel = LogLevel.UNDEFINED;
    private static bool isConfigured;

    public static event Action<LogLevel>? OnLogLevelChanged;

    public static IReadOnlyCollection<ILogAppender> Appenders => appenders;

    /// <summary>
    /// The minimum level of all loggers. Until it is set, it comes from the packaged configuration; without one it is undefined and every
    /// record passes.
    /// </summary>
    public static LogLevel RootLevel
    {
        get => rootLevel == LogLevel.UNDEFINED ? Decide() : rootLevel;
        set
        {
            if (rootLevel == value) return;
            rootLevel = value;
            OnLogLevelChanged?.Invoke(value);
        }
    }

    /// <summary>Whether records of this level pass. A single comparison decides for those that do not.</summary>
    public static bool IsEnabled(LogLevel level) => level >= rootLevel && (rootLevel != LogLevel.UNDEFINED || level >= Decide());

    /// <summary>Returns the version of this log that is packaged with the program; null if there is none.</summary>
    public static Version? GetVersion() => Version.TryParse(Packaged.Load<string>("Logging/version"), out var version) ? version : null;

    public static ILog GetLogger<T>() => GetLogger(typeof(T));

    /// <summary>Returns the logger of a class. Classes with the same short name share one logger, named after the first of them.</summary>
    public static ILog GetLogger(Type type) => GetLogger(type.Name, type.ToString());

    /// <summary>Returns the logger of a category, which has no class.</summary>
    internal static ILog GetLogger(string category) => GetLogger(category, category);

    private static ILog GetLogger(string key, string name)
    {
        lock (changing)
        {
            if (loggers.TryGetValue(key, out var known)) return known;
            var logger = new DefaultLogger(name);
            foreach (var appender in appenders) logger.AddAppender(appender);
            return loggers[key] = logger;
        }
    }

    public static void AddAppender(ILogAppender? appender)
    {
        if (appender is null) return;
        lock (changing)
        {
            if (!appenders.Contains(appender)) appenders = appenders.Add(appender);
            foreach (var logger in loggers.Values) logger.AddAppender(appender);
        }
    }

    public static void RemoveAppender(ILogAppender? appender)
    {
        if (appender is null) return;
        lock (changing)
        {
            appenders = appenders.Remove(appender);
            foreach (var logger in loggers.Values) logger.RemoveAppender(appender);
        }
    }

    public static void RemoveAllAppenders()
    {
        foreach (var appender in appenders) RemoveAppender(appender);
    }

    /// <summary>Passes the engine's messages to this log too.</summary>
    public static void ListenOnEngineExceptions()
    {
        EngineLog.Reported -= EngineLogListener.HandleLog;
        EngineLog.Reported += EngineLogListener.HandleLog;
    }

    /// <summary>Adds the on-screen log view. Has no effect without a window.</summary>
    public static void UseRuntimeLogView(bool shownByDefault)
    {
        if (!Window.IsOpen) return;
        var view = RuntimeLogViewAppender.Create();
        AddAppender(view);
        view.SetRuntimeViewActive(shownByDefault);
    }

    /// <summary>Returns the registered appender of exactly this class; null if there is none.</summary>
    public static T? GetAppender<T>() where T : class, ILogAppender =>
        appenders.FirstOrDefault(appender => appender.GetType() == typeof(T)) as T;

    private static LogLevel Decide()
    {
        if (!isConfigured)
        {
            isConfigured = true;
            rootLevel = LoggerConfig.Load()?.GetDefaultLogLevel ?? LogLevel.UNDEFINED;
        }
        return rootLevel;
    }
}
