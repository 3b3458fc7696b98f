using System.Globalization;
using System.Runtime.CompilerServices;

namespace Foundation.Logging;

/// <summary>Whether records of one level are logged at the moment.</summary>
public interface ILogGate
{
    static abstract bool IsOpen { get; }
}

/// <summary>
/// An interpolated log text. It checks the level first: if records of that level are not logged, the interpolated expressions are not even
/// evaluated.
/// </summary>
[InterpolatedStringHandler]
public ref struct LogText<TGate> where TGate : ILogGate
{
    private DefaultInterpolatedStringHandler text;

    public LogText(int literalLength, int holes, out bool isWanted)
    {
        IsWanted = isWanted = TGate.IsOpen;
        if (isWanted) text = new(literalLength, holes, CultureInfo.InvariantCulture);
    }

    /// <summary>Makes the text of an assertion, which is needed only if the condition does not hold.</summary>
    public LogText(int literalLength, int holes, bool condition, out bool isWanted)
        : this(literalLength, condition ? 0 : holes, out isWanted) =>
        IsWanted = isWanted &= !condition;

    public bool IsWanted { get; }

    public void AppendLiteral(string value) => text.AppendLiteral(value);
    public void AppendFormatted<T>(T value) => text.AppendFormatted(value);
    public void AppendFormatted<T>(T value, string? format) => text.AppendFormatted(value, format);
    public void AppendFormatted<T>(T value, int alignment, string? format = null) => text.AppendFormatted(value, alignment, format);
    public void AppendFormatted(ReadOnlySpan<char> value) => text.AppendFormatted(value);

    /// <summary>Returns the complete text; may be called only once.</summary>
    public string Take() => text.ToStringAndClear();
}

/// <summary>The gates for the root level.</summary>
public static class At
{
    public readonly struct Verbose : ILogGate { public static bool IsOpen => LogManager.IsEnabled(LogLevel.VERBOSE); }
    public readonly struct Debug : ILogGate { public static bool IsOpen => LogManager.IsEnabled(LogLevel.DEBUG); }
    public readonly struct Info : ILogGate { public static bool IsOpen => LogManager.IsEnabled(LogLevel.INFO); }
    public readonly struct Warn : ILogGate { public static bool IsOpen => LogManager.IsEnabled(LogLevel.WARN); }
    public readonly struct Error : ILogGate { public static bool IsOpen => LogManager.IsEnabled(LogLevel.ERROR); }
    public readonly struct Fatal : ILogGate { public static bool IsOpen => LogManager.IsEnabled(LogLevel.FATAL); }
}
