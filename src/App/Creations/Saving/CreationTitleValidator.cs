using System.Globalization;

namespace App.Creations.Saving;

/// <summary>
/// Decides which characters a child may type into the title of a creation: letters, digits, spaces and common
/// punctuation; no symbols and no emoji.
/// </summary>
public sealed class CreationTitleValidator
{
    // Japanese iteration and prolonged sound marks.
    private const string ModifierLetterWhitelist =
        "\u3005\u3031\u3032\u3033\u3034\u3035\u303B\u309D\u309E\u30FC\u30FD\u30FE\uFF70\uFF9E\uFF9F";

    /// <summary>Returns the character, or NUL to reject it.</summary>
    public char ValidateInput(string s, int charIndex, char character) => char.GetUnicodeCategory(character) switch
    {
        UnicodeCategory.UppercaseLetter or UnicodeCategory.LowercaseLetter or UnicodeCategory.OtherLetter
            or UnicodeCategory.DecimalDigitNumber or UnicodeCategory.OtherNumber or UnicodeCategory.SpaceSeparator
            or UnicodeCategory.ConnectorPunctuation or UnicodeCategory.DashPunctuation or UnicodeCategory.OpenPunctuation
            or UnicodeCategory.ClosePunctuation or UnicodeCategory.OtherPunctuation => character,
        UnicodeCategory.ModifierLetter when ModifierLetterWhitelist.Contains(character) => character,
        _ => '\0',
    };
}
