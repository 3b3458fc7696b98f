/*
 * Offers methods per level in front of the two general LogMessage methods, which the implementing
 * class supplies. Plain objects go straight to those; a non-constant $"..." text binds to the
 * LogText overloads, whose gate reads the level before the text is built. The level methods and
 * properties are default interface members, so they are called through a variable of type ILog,
 * not of the implementing class. The threshold is LogManager's root level, which the loggers
 * share.
 */
namespace Foundation.Logging;

/// <summary>
/// The logger of one class, from <see cref="LogManager.GetLogger{T}"/>. A message is only converted to text if its level is enabled; texts
/// written as $"..." cost nothing while the level is off.
/// </summary>
public interface ILog
{
    string Name { get; }
    IReadOnlyCollection<ILogAppender> Appenders { get; }

    /// <summary>Adds an appender to this logger only; <see cref="LogManager.AddAppender"/> adds one to all.</summary>
    void AddAppender(ILogAppender appender);
    /// <summary>
    /// Affects this logger only; LogManager keeps its own list and still gives the appender to
    /// loggers created later.
    /// </summary>
    void RemoveAppender(ILogAppender appender);

    /// <summary>
    /// These properties reflect the root level only. An appender can still reject the record by its
    /// own LevelFilter, and true is also possible with no appender registered.
    /// </summary>
    bool IsVerboseEnabled => LogManager.IsEnabled(LogLevel.VERBOSE);
    bool IsDebugEnabled => LogManager.IsEnabled(LogLevel.DEBUG);
    bool IsInfoEnabled => LogManager.IsEnabled(LogLevel.INFO);
    bool IsWarnEnabled => LogManager.IsEnabled(LogLevel.WARN);
    bool IsErrorEnabled => LogManager.IsEnabled(LogLevel.ERROR);
    bool IsFatalEnabled => LogManager.IsEnabled(LogLevel.FATAL);

    /// <summary>Logs a message. Texts longer than the limit are split into several records; below 1 there is no limit.</summary>
    void LogMessage(object? message, LogLevel logLevel, int messageLengthLimit);
    /// <summary>
    /// Takes no length limit: the text stays in one record, so that the exception is attached
    /// exactly once.
    /// </summary>
    void LogMessage(object? message, Exception? exception, LogLevel logLevel);

    /// <summary>
    /// The shared limit applies to these methods, so a text above 2048 characters arrives as
    /// several records of the same level.
    /// </summary>
    void Verbose(object? message) => LogMessage(message, LogLevel.VERBOSE, LogManager.MessageLengthLimit);
    void Debug(object? message) => LogMessage(message, LogLevel.DEBUG, LogManager.MessageLengthLimit);
    void Info(object? message) => LogMessage(message, LogLevel.INFO, LogManager.MessageLengthLimit);
    void Warn(object? message) => LogMessage(message, LogLevel.WARN, LogManager.MessageLengthLimit);
    void Error(object? message) => LogMessage(message, LogLevel.ERROR, LogManager.MessageLengthLimit);
    void Fatal(object? message) => LogMessage(message, LogLevel.FATAL, LogManager.MessageLengthLimit);

    void Debug(object? message, Exception exception) => LogMessage(message, exception, LogLevel.DEBUG);
    void Info(object? message, Exception exception) => LogMessage(message, exception, LogLevel.INFO);
    void Warn(object? message, Exception exception) => LogMessage(message, exception, LogLevel.WARN);
    void Error(object? message, Exception exception) => LogMessage(message, exception, LogLevel.ERROR);
    void Fatal(object? message, Exception exception) => LogMessage(message, exception, LogLevel.FATAL);

    /// <summary>
    /// IsWanted must be tested before Take, because the text builder is only initialised when the
    /// gate was open. The finished string then goes to the object overload, where LogMessage checks
    /// the level once more.
    /// </summary>
    void Verbose(ref LogText<At.Verbose> message) { if (message.IsWanted) Verbose((object)message.Take()); }
    void Debug(ref LogText<At.Debug> message) { if (message.IsWanted) Debug((object)message.Take()); }
    void Info(ref LogText<At.Info> message) { if (message.IsWanted) Info((object)message.Take()); }
    void Warn(ref LogText<At.Warn> message) { if (message.IsWanted) Warn((object)message.Take()); }
    void Error(ref LogText<At.Error> message) { if (message.IsWanted) Error((object)message.Take()); }
    void Fatal(ref LogText<At.Fatal> message) { if (message.IsWanted) Fatal((object)message.Take()); }

    void Debug(ref LogText<At.Debug> message, Exception exception) { if (message.IsWanted) Debug((object)message.Take(), exception); }
    void Info(ref LogText<At.Info> message, Exception exception) { if (message.IsWanted) Info((object)message.Take(), exception); }
    void Warn(ref LogText<At.Warn> message, Exception exception) { if (message.IsWanted) Warn((object)message.Take(), exception); }
    void Error(ref LogText<At.Error> message, Exception exception) { if (message.IsWanted) Error((object)message.Take(), exception); }
    void Fatal(ref LogText<At.Fatal> message, Exception exception) { if (message.IsWanted) Fatal((object)message.Take(), exception); }
}
