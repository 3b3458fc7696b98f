/*
 * Puts the calling method's name in front of each message and passes the result to the ILog of the
 * component's class. An interpolated text first meets the LogText overloads of IMoskLogger, which
 * drop it if the level is off and otherwise call the object overloads. MoskLogger implements those
 * explicitly and leads them to one of two Log methods, with or without an exception. Levels and
 * appenders are LogManager's, so a logger holds no settings of its own.
 */
using System.Runtime.CompilerServices;

namespace Foundation.Logging;

/// <summary>
/// The logger that the app's components use. Each line contains the name of the calling method, which the compiler fills in.
/// </summary>
public interface IMoskLogger
{
    /// <summary>
    /// The compiler inserts the name at the call site. A string given as second argument takes its
    /// place, so it would appear in the brackets rather than as part of the message.
    /// </summary>
    void Verbose(object? message, [CallerMemberName] string methodName = "");
    void Debug(object? message, [CallerMemberName] string methodName = "");
    void Info(object? message, [CallerMemberName] string methodName = "");
    void Error(object? message, [CallerMemberName] string methodName = "");
    void Error(object? message, Exception exception, [CallerMemberName] string methodName = "");
    void Warning(object? message, [CallerMemberName] string methodName = "");
    void Fatal(object? message, [CallerMemberName] string methodName = "");
    void Fatal(object? message, Exception exception, [CallerMemberName] string methodName = "");

    void Verbose(ref LogText<At.Verbose> message, [CallerMemberName] string methodName = "")
    {
        // methodName has to be passed on explicitly; if left out, the compiler would insert the
        // name of this method instead of the original caller's.
        if (message.IsWanted) Verbose((object)message.Take(), methodName);
    }
    void Debug(ref LogText<At.Debug> message, [CallerMemberName] string methodName = "")
    {
        if (message.IsWanted) Debug((object)message.Take(), methodName);
    }
    void Info(ref LogText<At.Info> message, [CallerMemberName] string methodName = "")
    {
        if (message.IsWanted) Info((object)message.Take(), methodName);
    }
    void Error(ref LogText<At.Error> message, [CallerMemberName] string methodName = "")
    {
        if (message.IsWanted) Error((object)message.Take(), methodName);
    }
    void Error(ref LogText<At.Error> message, Exception exception, [CallerMemberName] string methodName = "")
    {
        if (message.IsWanted) Error((object)message.Take(), exception, methodName);
    }
    /// <summary>
    /// Warning corresponds to the level WARN, hence the gate At.Warn.
    /// </summary>
    void Warning(ref LogText<At.Warn> message, [CallerMemberName] string methodName = "")
    {
        if (message.IsWanted) Warning((object)message.Take(), methodName);
    }
    void Fatal(ref LogText<At.Fatal> message, [CallerMemberName] string methodName = "")
    {
        if (message.IsWanted) Fatal((object)message.Take(), methodName);
    }
    void Fatal(ref LogText<At.Fatal> message, Exception exception, [CallerMemberName] string methodName = "")
    {
        if (message.IsWanted) Fatal((object)message.Take(), exception, methodName);
    }
}

/// <summary>
/// The standard logger. Declare variables as <see cref="IMoskLogger"/>: only its methods skip interpolated texts while the level is off.
/// </summary>
public class MoskLogger(Type type) : IMoskLogger
{
    /// <summary>
    /// A value below 1 turns splitting off, so a long text stays in one record and its method name
    /// is not separated from the rest.
    /// </summary>
    private const int MessageLengthLimit = -1;
    /// <summary>
    /// Classes with the same short name receive the same ILog. Appenders registered later still
    /// reach it, because LogManager adds them to existing loggers too.
    /// </summary>
    private readonly ILog logger = LogManager.GetLogger(type);

    void IMoskLogger.Verbose(object? message, string methodName) => Log(message, methodName, LogLevel.VERBOSE);
    void IMoskLogger.Debug(object? message, string methodName) => Log(message, methodName, LogLevel.DEBUG);
    void IMoskLogger.Info(object? message, string methodName) => Log(message, methodName, LogLevel.INFO);
    void IMoskLogger.Warning(object? message, string methodName) => Log(message, methodName, LogLevel.WARN);
    void IMoskLogger.Error(object? message, string methodName) => Log(message, methodName, LogLevel.ERROR);
    void IMoskLogger.Fatal(object? message, string methodName) => Log(message, methodName, LogLevel.FATAL);
    void IMoskLogger.Error(object? message, Exception exception, string methodName) => Log(message, exception, methodName, LogLevel.ERROR);
    void IMoskLogger.Fatal(object? message, Exception exception, string methodName) => Log(message, exception, methodName, LogLevel.FATAL);

    /// <summary>
    /// A message "ready" from Created becomes "[Created] ready". A null message leaves nothing
    /// after the brackets, because DefaultLogger's "(null)" applies only to a null object and this
    /// is already a string.
    /// </summary>
    private static string Format(object? message, string methodName) => $"[{methodName}] {message}";

    private void Log(object? message, string methodName, LogLevel level)
    {
        // DefaultLogger checks the level as well; asking here first avoids calling the message's
        // ToString and building a string that would be dropped.
        if (LogManager.IsEnabled(level)) logger.LogMessage(Format(message, methodName), level, MessageLengthLimit);
    }

    private void Log(object? message, Exception exception, string methodName, LogLevel level)
    {
        if (LogManager.IsEnabled(level)) logger.LogMessage(Format(message, methodName), exception, level);
    }
}

/// <summary>
/// Saves writing typeof: T only selects the class whose logger is used.
/// </summary>
public sealed class MoskLogger<T>() : MoskLogger(typeof(T));
