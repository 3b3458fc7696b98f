using System.Globalization;

namespace App.Utility;

/// <summary>Converts times to and from the text formats of files, services and content.</summary>
public static class DateTimeUtility
{
    /// <summary>Contains seven decimal digits of the second, and whether the time is local or UTC.</summary>
    public const string DateFormat = "O";
    public const string IsoDateFormat = "yyyy-MM-dd";
    public const string MoskContentDataDateFormat = "dd/MM/yyyy";

    /// <summary>Starts with the month; contains the seconds, but no time zone.</summary>
    private const string GeneralFormat = "G";

    public static DateTime? FloorDateTimeToSecond(DateTime? date) =>
        date is { } time ? new DateTime(time.Ticks - time.Ticks % TimeSpan.TicksPerSecond, time.Kind) : null;

    /// <summary>Returns <paramref name="time"/>, or the smallest time after the latest of the others if that is not earlier.</summary>
    public static DateTime After(DateTime time, params ReadOnlySpan<DateTime?> others)
    {
        foreach (var other in others)
            if (other > time && other < DateTime.MaxValue) time = new(other.Value.Ticks + 1, time.Kind);
        return time;
    }

    public static DateTime? StringToNullableDate(string? text) =>
        DateTime.TryParseExact(text, DateFormat, CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out var date) ? date : null;

    public static string DateToString(DateTime? date) => date?.ToString(DateFormat, CultureInfo.InvariantCulture) ?? "";

    public static string ToGeneralText(DateTime date) => date.ToString(GeneralFormat, CultureInfo.InvariantCulture);

    /// <summary>Returns <see cref="DateTime.MinValue"/> if the text is not a valid time.</summary>
    public static DateTime FromGeneralText(string? text) =>
        DateTime.TryParseExact(text, GeneralFormat, CultureInfo.InvariantCulture, DateTimeStyles.None, out var date)
            ? date
            : DateTime.MinValue;

    public static bool IsCorrectlyFormattedDate(string? text) =>
        DateTime.TryParseExact(text, IsoDateFormat, CultureInfo.InvariantCulture, DateTimeStyles.None, out _);

    /// <summary>Converts a date from day, month, year to year, month, day; any other text is not changed.</summary>
    public static bool TryConvertingDate(string text, out string reformatted)
    {
        var isDate = DateTime.TryParseExact(text, MoskContentDataDateFormat, CultureInfo.InvariantCulture, DateTimeStyles.None,
            out var date);
        reformatted = isDate ? date.ToShortIsoFormatString() : text;
        return isDate;
    }
}
