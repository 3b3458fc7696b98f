using System.Security.Cryptography;
using System.Text.RegularExpressions;

namespace Engine;

/// <summary>
/// A random path segment that makes an address a secret: only programs that were told the address can use it. It has a form of its own, so
/// that logs recognize it and leave it out.
/// </summary>
public static partial class SecretSegment
{
    private const string Beginning = "private-";
    private const int Digits = 32;

    public static string New() => Beginning + RandomNumberGenerator.GetHexString(Digits, lowercase: true);

    /// <summary>Whether the text contains a secret segment.</summary>
    public static bool IsIn(string text) => text.Contains(Beginning, StringComparison.Ordinal) && Form().IsMatch(text);

    public static bool IsOne(string text) => text.Length == Beginning.Length + Digits && Form().Match(text).Length == text.Length;

    /// <summary>Returns the text without the secrets of addresses in it.</summary>
    public static string Hide(string text) =>
        IsIn(text) ? Form().Replace(text, Beginning + "…") : text;

    // Logs shorten long texts: the first part of a secret counts too.
    [GeneratedRegex(Beginning + "[0-9a-f]{8,32}")]
    private static partial Regex Form();
}
