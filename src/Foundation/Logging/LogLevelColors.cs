using Engine.Maths;

namespace Foundation.Logging;

internal static class LogLevelColors
{
    public static Color GetLogLevelColor(LogLevel level, Color defaultColor) => level switch
    {
        LogLevel.VERBOSE or LogLevel.OFF => Color.White,
        LogLevel.DEBUG => From255(42, 116, 153),
        LogLevel.INFO => From255(128, 152, 3),
        LogLevel.WARN => From255(168, 132, 14),
        LogLevel.ERROR => From255(217, 104, 13),
        LogLevel.FATAL => From255(206, 48, 47),
        _ => defaultColor,
    };

    private static Color From255(int r, int g, int b) => new(r / 255f, g / 255f, b / 255f);
}
