namespace InstructionsPlatform.Utilities;

public static class StringExtensions
{
    private static readonly string[] numberSuffixes = ["", "K", "M", "B", "T", "Q"];

    /// <summary>Whether the text is a complete web address.</summary>
    public static bool HasUrlPrefix(this string input) =>
        input.StartsWith("http://", StringComparison.OrdinalIgnoreCase) || input.StartsWith("https://", StringComparison.OrdinalIgnoreCase);

    /// <summary>Shortens a number: 12,345,678 with two decimal places becomes "12.35M".</summary>
    public static string FormatNumberSuffix(this long number, int decimalPlaces)
    {
        var (thousands, factor) = (0, 1L);
        while (thousands < numberSuffixes.Length - 1 && number / factor >= 1000) (thousands, factor) = (thousands + 1, factor * 1000);
        return FormattableString.Invariant($"{Math.Round(number / (double)factor, decimalPlaces)}{numberSuffixes[thousands]}");
    }
}
