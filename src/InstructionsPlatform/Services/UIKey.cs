using System.Text.RegularExpressions;
using Engine;
using Engine.Input;

namespace InstructionsPlatform.Services;

[Flags]
public enum UIKeyModifierFlags
{
    UIKeyModifierAlphaShift = 1 << 16, UIKeyModifierShift = 1 << 17, UIKeyModifierControl = 1 << 18,
    UIKeyModifierAlternate = 1 << 19, UIKeyModifierCommand = 1 << 20, UIKeyModifierNumericPad = 1 << 21,
}

/// <summary>A key press on an external keyboard.</summary>
/// <param name="Characters">The typed text; may be empty.</param>
public sealed partial record UIKey(Key KeyCode, UIKeyModifierFlags ModifierFlags, string Characters)
{
    private const UIKeyModifierFlags AllModifiers = (UIKeyModifierFlags)(0b111111 << 16);

    /// <summary>
    /// Parses usage code, modifier mask and characters, as in "4/131072/A". Returns an empty key press for invalid input.
    /// </summary>
    public static UIKey ParseKeyInput(string text)
    {
        if (Form().Match(text) is { Success: true, Groups: var parts } && ushort.TryParse(parts[1].ValueSpan, out var usage)
            && int.TryParse(parts[2].ValueSpan, out var mask))
            return new((Key)usage, (UIKeyModifierFlags)mask & AllModifiers, parts[3].Value);
        EngineLog.Warning("Unsupported input of a keyboard"); // the text is not logged: it may be part of a password
        return new(Key.None, default, "");
    }

    [GeneratedRegex(@"([0-9]+)/([0-9]+)/(.*)")]
    private static partial Regex Form();
}
