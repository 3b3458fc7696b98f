using System.Globalization;

namespace ServiceSdk.Localization;

/// <summary>Writes numbers and times as a language does: 1.25 and 82% in English, 1,25 and 82 % in German.</summary>
public static class LocaleNumbers
{
    private const char HardSpace = '\u00A0';

    /// <param name="percent">From 0 to 100.</param>
    public static string WritePercent(this Locale locale, int percent) =>
        (percent / 100m).ToString("P0", Culture(locale)).Replace(' ', HardSpace); // the sign stays with its number

    /// <param name="number">In the form that programs exchange, such as 1.25. Other texts are returned as they are.</param>
    public static string WriteNumber(this Locale locale, string number) =>
        decimal.TryParse(number, NumberStyles.Float, CultureInfo.InvariantCulture, out var value)
            ? value.ToString(Culture(locale))
            : number;

    public static string WriteSeconds(this Locale locale, int seconds)
    {
        var unit = locale.Language switch
        {
            "ja" or "zh" => "秒",
            "ko" => "초",
            _ => HardSpace + "s",
        };
        return seconds.ToString(Culture(locale)) + unit;
    }

    /// <summary>Whether one speaks of this many things in the singular: 0 videos in English, but 0 vidéo in French.</summary>
    public static bool IsSingular(this Locale locale, int count) => count == 1 || count == 0 && locale.Language == "fr";

    /// <summary>Writes the day and the time to the minute.</summary>
    public static string WriteTime(this Locale locale, DateTime time) => time.ToString("g", Culture(locale));

    private static CultureInfo Culture(Locale locale) => CultureInfo.GetCultureInfo(locale.ContentLocale);
}
