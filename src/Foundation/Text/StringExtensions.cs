using System.Globalization;
using System.Text;

namespace Foundation.Text;

public static class StringExtensions
{
    private static readonly HashSet<char> invalidInFileNames = [.. Path.GetInvalidFileNameChars()];

    public static string FirstCharToUpper(this string input)
    {
        ArgumentNullException.ThrowIfNull(input);
        if (input.Length == 0) throw new ArgumentException($"{nameof(input)} cannot be empty", nameof(input));
        return char.ToUpper(input[0]) + input[1..];
    }

    /// <summary>Returns the text before the first <paramref name="stopAt"/>; empty if it does not occur or is at the start.</summary>
    public static string GetUntilOrEmpty(this string? text, string stopAt)
    {
        if (string.IsNullOrWhiteSpace(text)) return "";
        var end = text.IndexOf(stopAt, StringComparison.Ordinal);
        return end > 0 ? text[..end] : "";
    }

    /// <summary>Replaces the placeholders {0}, {1} … with numbers and dates in a culture-independent format.</summary>
    public static string FormatInvariant(this string text, params object?[] parameters) =>
        string.Format(CultureInfo.InvariantCulture, text, parameters);

    /// <summary>Whether this is the name of a part that many bricks share; such parts have separate geometry.</summary>
    public static bool IsCommonPartName(this string name) =>
        name.EndsWith("knobs", StringComparison.Ordinal) || name.EndsWith("tubespins", StringComparison.Ordinal);

    public static string ToValidFileName(this string text) =>
        string.Concat(text.Select(letter => invalidInFileNames.Contains(letter) ? '_' : letter));

    /// <summary>
    /// Converts the name to one that 3D modelling programs accept: only letters, digits and inner colons, without accents or a leading
    /// digit.
    /// </summary>
    public static string ToMayaCompatibleName(this string name)
    {
        var plain = string.Concat(name.Normalize(NormalizationForm.FormD)
            .Where(letter => CharUnicodeInfo.GetUnicodeCategory(letter) != UnicodeCategory.NonSpacingMark)).Normalize();
        if (plain is [var first, ..] && char.IsDigit(first)) plain = "_" + plain;
        var keepsColons = !plain.EndsWith(':');
        return string.Concat(plain.Select(letter => char.IsLetterOrDigit(letter) || letter == ':' && keepsColons ? letter : '_'));
    }

    public static string? Truncate(this string? value, int maxLength) =>
        value is null || value.Length <= maxLength ? value : value[..maxLength];
}
