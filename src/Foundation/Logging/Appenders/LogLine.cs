using System.Globalization;
using Engine.Time;

namespace Foundation.Logging.Appenders;

internal static class LogLine
{
    /// <summary>Returns the line format shared by consoles and files, with the time of writing.</summary>
    public static string Of(LogMessage message) =>
        string.Create(CultureInfo.InvariantCulture, $"[{message.ClassName}]\t{Clock.LocalNow:d/M/yy HH:mm:ss.fff}\t{message.Text}");
}
