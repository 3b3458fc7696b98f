using System.Text.RegularExpressions;

namespace ServiceSdk.Localization;

/// <summary>A language as it is spoken in a region. Two are equal when both of these are.</summary>
public readonly partial record struct Locale(string Language, string Region)
{
    /// <summary>As en_GB.</summary>
    public string FullLocale => $"{Language}_{Region}";

    /// <summary>As en-GB: so contents and headers of the web name it.</summary>
    public string ContentLocale => $"{Language}-{Region}";

    /// <summary>Reads de_DE, zh-Hans-CN and th_TH@calendar=buddhist; script and calendar make no difference.</summary>
    public static Locale Parse(string text)
    {
        if (text is "") throw new ArgumentException("The provided locale string was null or empty.");
        var match = Form().Match(text);
        if (!match.Success) throw new ArgumentException($"The locale '{text}' could not be interpreted as a valid locale");
        return new(match.Groups[1].Value.ToLowerInvariant(), match.Groups[3].Value.ToUpperInvariant());
    }

    public override string ToString() => FullLocale;

    [GeneratedRegex("^([a-zA-Z]{2,3})[-_](.*[-_])?([a-zA-Z]{2})(@calendar=(buddhist|japanese|gregorian))?$")]
    private static partial Regex Form();
}
