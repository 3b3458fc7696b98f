using System.Globalization;
using System.Text.RegularExpressions;
using Engine.Content;
using Engine.Pictures;

namespace ServiceSdk.Localization;

/// <summary>A language as it is spoken in a region. Two are equal when both of these are.</summary>
public readonly partial record struct Locale(string Language, string Region)
{
    /// <summary>The calendar, if it is not the region's usual one: buddhist, japanese or gregorian.</summary>
    public string Calendar { get; private init; } = "";

    /// <summary>As en_GB.</summary>
    public string FullLocale => $"{Language}_{Region}";

    /// <summary>As en-GB, which is how web contents and headers write it.</summary>
    public string ContentLocale => $"{Language}-{Region}";

    /// <summary>The language's own name for itself.</summary>
    public string DisplayName => CultureInfo.GetCultureInfo(Language) is { NativeName: [var first, .. var rest] } culture
        ? culture.TextInfo.ToUpper(first) + rest : Language;

    /// <summary>Null for a region whose flag does not come with the program.</summary>
    public Sprite? Flag => Packaged.Load<Sprite>("RegionFlags/" + Region);

    /// <summary>Reads de_DE, zh-Hans-CN and th_TH@calendar=buddhist; the script is ignored.</summary>
    public static Locale Parse(string text)
    {
        if (text is "") throw new ArgumentException("The provided locale string was null or empty.");
        var match = Form().Match(text);
        if (!match.Success) throw new ArgumentException($"The locale '{text}' could not be interpreted as a valid locale");
        return new(match.Groups[1].Value.ToLowerInvariant(), match.Groups[3].Value.ToUpperInvariant()) { Calendar = match.Groups[5].Value };
    }

    public bool Equals(Locale other) => Language == other.Language && Region == other.Region;
    public override int GetHashCode() => HashCode.Combine(Language, Region);

    /// <summary>As Deutsch (de_DE).</summary>
    public override string ToString() => $"{DisplayName} ({FullLocale})";

    [GeneratedRegex("^([a-zA-Z]{2,3})[-_](.*[-_])?([a-zA-Z]{2})(@calendar=(buddhist|japanese|gregorian))?$")]
    private static partial Regex Form();
}
