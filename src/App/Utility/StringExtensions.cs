using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using App.Utility.Texts;
using Foundation.Logging;
using ServiceSdk.Localization;

namespace App.Utility;

public static partial class StringExtensions
{
    private const string Placeholder = "[$]";
    private const int UuidLength = 36;
    private static readonly IMoskLogger logger = new MoskLogger(typeof(StringExtensions));

    /// <summary>Returns the text in the user's language. A missing text is shown as ((TERM)).</summary>
    public static string Localize(this string term, bool allowLinebreak = false)
    {
        var text = LocalizationManagerFacade.GetText(term);
        if (text is "")
        {
            logger.Error($"Could not find Translation. Term: {term}.");
            return Missing(term);
        }
        return allowLinebreak ? text : text.Replace("\n", "").Replace("\r", "");
    }

    /// <summary>Returns the number, such as 1.25, as the user's language writes it. Other texts are returned as they are.</summary>
    public static string LocalizeNumber(this string number) => LocalizationManagerFacade.CurrentLocale.WriteNumber(number);

    /// <summary>Replaces the text's placeholders in their order; surplus placeholders are not changed.</summary>
    public static string LocalizeAndReplacePlaceholders(this string term, params string[] replacements)
    {
        // The text is split first, because a replacement that was typed by a user may itself look like a placeholder.
        var parts = term.Localize().Split(Placeholder);
        if (parts.Length - 1 < replacements.Length)
        {
            logger.Error(
                $"Insufficient Translation-placeholders. Term: {term}, needed placeholder count: {replacements.Length}, "
                + $"actual placeholder count: {parts.Length - 1}.");
            return Missing(term);
        }
        var text = new StringBuilder(parts[0]);
        for (var i = 1; i < parts.Length; i++)
            text.Append(i <= replacements.Length ? replacements[i - 1] : Placeholder).Append(parts[i]);
        return text.ToString();
    }

    /// <summary>Removes the last underscore of a set's identifier and everything after it.</summary>
    public static string RemoveCollectibleSuffix(this string input) =>
        input.LastIndexOf('_') is >= 0 and var end ? input[..end] : input;

    /// <summary>Parses up to eight hexadecimal digits, with or without 0x. The highest bit makes the number negative.</summary>
    public static int HexToInt(this string input) => Convert.ToInt32(input, 16);

    /// <summary>Returns all substrings, sorted by start and then by length; none starts with the last character.</summary>
    public static IEnumerable<string> GetSubstrings(this string str)
    {
        for (var start = 0; start < str.Length - 1; start++)
            for (var end = start + 1; end <= str.Length; end++) yield return str[start..end];
    }

    public static string RemoveWhitespace(this string input) => string.Concat(input.Where(letter => !char.IsWhiteSpace(letter)));

    /// <summary>Converts levelPlayEnded and Play-Mode to level_play_ended and play_mode.</summary>
    public static string ToSnakeCase(this string str) =>
        InnerCapital().Replace(str, "$1_$2").ToLower(CultureInfo.InvariantCulture).Replace('-', '_');

    /// <summary>Returns the identifier at the start of the text; null if there is none.</summary>
    public static Guid? RemoveAdditionalSuffixFromUuid(this string? input) =>
        input?.Length >= UuidLength && Guid.TryParseExact(input.AsSpan(0, UuidLength), "D", out var uuid) ? uuid : null;

    private static string Missing(string term) => $"(({term}))";

    [GeneratedRegex("([a-z])([A-Z])")]
    private static partial Regex InnerCapital();
}
