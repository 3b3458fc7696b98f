/*
 * Picks a display colour for a log level; UNDEFINED and values outside the enum get the caller's
 * default.
 */
using Engine.Maths;

namespace Foundation.Logging;

internal static class LogLevelColors
{
    public static Color GetLogLevelColor(LogLevel level, Color defaultColor) => level switch
    {
        LogLevel.VERBOSE or LogLevel.OFF => Color.White,
        LogLevel.DEBUG => From255(110, 190, 232),
        LogLevel.INFO => From255(170, 204, 60),
        LogLevel.WARN => From255(240, 190, 50),
        LogLevel.ERROR => From255(255, 150, 70),
        LogLevel.FATAL => From255(255, 120, 115),
        _ => defaultColor,
    };

    /// <summary>
    /// The float divisor keeps the fraction: 110 becomes about 0.43, where integer division would
    /// give 0.
    /// </summary>
    private static Color From255(int r, int g, int b) => new(r / 255f, g / 255f, b / 255f);
}
