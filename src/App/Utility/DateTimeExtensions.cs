/*
 * Writes a date as ISO text; the invariant culture keeps the Gregorian calendar in every language.
 */
using System.Globalization;

namespace App.Utility;

public static class DateTimeExtensions
{
    /// <summary>Formats the date as 2026-03-05.</summary>
    public static string ToShortIsoFormatString(this DateTime dateTime) => dateTime.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
}
