using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using App.ZEKORootFacades;
using Foundation.Logging;

namespace App.Utility;

public static partial class StringExtensions
{
    private const string Placeholder = "[$]";
    private const int UuidLength = 36;
    private static readonly IMoskLogger logger = new MoskLogger(typeof(StringExtensions));

    /// <summary>The term's text in the user's language. A missing one shows as ((TERM)).</summary>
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

    /// <summary>Fills the text's placeholders in their order; what is left over stays.</summary>
    public static string LocalizeAndReplacePlaceholders(this string term, params string[] replacements)
    {
        // Taken apart first: a name that someone typed may itself look like a placeholder.
        var parts = term.Localize().Split(Placeholder);
        if (parts.Length - 1 < replacements.Length)
        {
            logger.Error($"Insufficient Translation-placeholders. Term: {term}, needed placeholder count: {replacements.Length}, actual placeholder count: {parts.Length - 1}.");
            return Missing(term);
        }
        var text = new StringBuilder(parts[0]);
        for (var i = 1; i < parts.Length; i++)
            text.Append(i <= replacements.Length ? replacements[i - 1] : Placeholder).Append(parts[i]);
        return text.ToString();
    }

    /// <summary>Cuts a set's identifier at its last underscore.</summary>
    public static string RemoveCollectibleSuffix(this string input) =>
        input.LastIndexOf('_') is >= 0 and var end ? input[..end] : input;

    /// <summary>Up to eight hexadecimal digits, with or without 0x; the highest bit makes the number negative.</summary>
    public static int HexToInt(this string input) => Convert.ToInt32(input, 16);

    /// <summary>Every part of the text, by start and then by length; the last character never starts one.</summary>
    public static IEnumerable<string> GetSubstrings(this string str)
    {
        for (var start = 0; start < str.Length - 1; start++)
            for (var end = start + 1; end <= str.Length; end++) yield return str[start..end];
    }

    public static string RemoveWhitespace(this string input) => string.Concat(input.Where(letter => !char.IsWhiteSpace(letter)));

    /// <summary>levelPlayEnded and Play-Mode become level_play_ended and play_mode.</summary>
    public static string ToSnakeCase(this string str) =>
        InnerCapital().Replace(str, "$1_$2").ToLower(CultureInfo.InvariantCulture).Replace('-', '_');

    /// <summary>The identifier at the start of the text, whatever follows it.</summary>
    public static Guid? RemoveAdditionalSuffixFromUuid(this string? input) =>
        input?.Length >= UuidLength && Guid.TryParseExact(input.AsSpan(0, UuidLength), "D", out var uuid) ? uuid : null;

    private static string Missing(string term) => $"(({term}))";

    [GeneratedRegex("([a-z])([A-Z])")]
    private static partial Regex InnerCapital();
}
