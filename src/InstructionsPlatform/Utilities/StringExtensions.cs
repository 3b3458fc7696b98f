namespace InstructionsPlatform.Utilities;

public static class StringExtensions
{
    /// <summary>Whether it is a whole web address.</summary>
    public static bool HasUrlPrefix(this string input) =>
        input.StartsWith("http://", StringComparison.OrdinalIgnoreCase) || input.StartsWith("https://", StringComparison.OrdinalIgnoreCase);
}
