using System.Globalization;

namespace App.Utility;

/// <summary>Times as text, in the forms that files, services and content use.</summary>
public static class DateTimeUtility
{
    /// <summary>Seven digits of a second, and whether the time is local or UTC.</summary>
    public const string DateFormat = "O";
    public const string IsoDateFormat = "yyyy-MM-dd";
    public const string MoskContentDataDateFormat = "dd/MM/yyyy";

    /// <summary>Month first, to the second, without a zone.</summary>
    private const string GeneralFormat = "G";

    public static DateTime? FloorDateTimeToSecond(DateTime? date) =>
        date is { } time ? new DateTime(time.Ticks - time.Ticks % TimeSpan.TicksPerSecond, time.Kind) : null;

    /// <summary>The time itself, or the moment after the latest of the others if they are ahead of it.</summary>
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

    /// <summary>The earliest time there is for a text that is none.</summary>
    public static DateTime FromGeneralText(string? text) =>
        DateTime.TryParseExact(text, GeneralFormat, CultureInfo.InvariantCulture, DateTimeStyles.None, out var date) ? date : DateTime.MinValue;

    public static bool IsCorrectlyFormattedDate(string? text) =>
        DateTime.TryParseExact(text, IsoDateFormat, CultureInfo.InvariantCulture, DateTimeStyles.None, out _);

    /// <summary>Turns day, month and year into year, month and day; any other text stays as it is.</summary>
    public static bool TryConvertingDate(string text, out string reformatted)
    {
        var isDate = DateTime.TryParseExact(text, MoskContentDataDateFormat, CultureInfo.InvariantCulture, DateTimeStyles.None, out var date);
        reformatted = isDate ? date.ToShortIsoFormatString() : text;
        return isDate;
    }
}
