using System.Collections.Immutable;
using Engine;
using Engine.Content;
using Engine.Devices;
using Foundation.Logging.Appenders;

namespace Foundation.Logging;

/// <summary>All loggers, all outputs, and the one level that decides what is heard.</summary>
[OutlivesRun("whoever adds an output takes it away")]
public static class LogManager
{
    /// <summary>Longer texts reach the appenders in several records.</summary>
    public const int MessageLengthLimit = 2048;

    private static readonly Lock changing = new();
    private static readonly Dictionary<string, ILog> loggers = [];
    private static ImmutableArray<ILogAppender> appenders = [];
    private static LogLevel rootLevel = LogLevel.UNDEFINED;
    private static bool isConfigured;

    public static event Action<LogLevel>? OnLogLevelChanged;

    public static IReadOnlyCollection<ILogAppender> Appenders => appenders;

    /// <summary>Until somebody sets it, it is the packaged configuration's; without one it stays undecided and all is heard.</summary>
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

    /// <summary>One comparison for all that is not heard.</summary>
    public static bool IsEnabled(LogLevel level) => level >= rootLevel && (rootLevel != LogLevel.UNDEFINED || level >= Decide());

    /// <summary>The version of this log that comes with the program; none if it is not packaged.</summary>
    public static Version? GetVersion() => Version.TryParse(Packaged.Load<string>("Logging/version"), out var version) ? version : null;

    public static ILog GetLogger<T>() => GetLogger(typeof(T));

    /// <summary>Classes of the same short name share one logger, named after the one that asked first.</summary>
    public static ILog GetLogger(Type type) => GetLogger(type.Name, type.ToString());

    /// <summary>The logger of a category, which has no class.</summary>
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

    /// <summary>Brings what the engine reports into this log too.</summary>
    public static void ListenOnEngineExceptions()
    {
        EngineLog.Reported -= EngineLogListener.HandleLog;
        EngineLog.Reported += EngineLogListener.HandleLog;
    }

    /// <summary>Opens the log view on the device. There is no device without a window.</summary>
    public static void UseRuntimeLogView(bool shownByDefault)
    {
        if (!Window.IsOpen) return;
        var view = RuntimeLogViewAppender.Create();
        AddAppender(view);
        view.SetRuntimeViewActive(shownByDefault);
    }

    /// <summary>The registered appender of exactly this class.</summary>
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
