/*
 * Holds a colour as four floats and converts it to and from hexadecimal text and vectors, on which
 * blending and multiplication work, opacity included. Components aren't clamped when a colour is
 * made, only when it is written as text, so values above 1 survive arithmetic but not the text
 * form.
 */
using System.Globalization;
using System.Numerics;

namespace Engine.Maths;

/// <summary>A colour with opacity, each component from 0 to 1; its text form is RRGGBBAA.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Clear = new(0, 0, 0, 0);

    public Vector4 AsVector => new(R, G, B, A);

    public static Color From(Vector4 v) => new(v.X, v.Y, v.Z, v.W);

    /// <summary>Parses RRGGBB or RRGGBBAA, with or without "#".</summary>
    public static Color Hex(string text) =>
        TryHex(text, out var color) ? color : throw new FormatException($"\"{text}\" is no colour.");

    public static bool TryHex(ReadOnlySpan<char> text, out Color color)
    {
        color = default;
        if (text is ['#', .. var rest]) text = rest;
        if (text.Length is not (6 or 8)
            || !uint.TryParse(text, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value)) return false;
        // Appends full opacity, so that both lengths unpack alike: FF8000 becomes FF8000FF.
        if (text.Length == 6) value = value << 8 | 0xFF;
        color = new((value >> 24) / 255f, (value >> 16 & 0xFF) / 255f, (value >> 8 & 0xFF) / 255f, (value & 0xFF) / 255f);
        return true;
    }

    public Color WithOpacity(float opacity) => this with { A = opacity };

    public static Color Blend(Color a, Color b, float t) => From(Vector4.Lerp(a.AsVector, b.AsVector, Math.Clamp(t, 0, 1)));

    public static Color operator *(Color a, Color b) => From(a.AsVector * b.AsVector);

    public override string ToString() => $"{Byte(R):X2}{Byte(G):X2}{Byte(B):X2}{Byte(A):X2}";

    /// <summary>
    /// Clamping keeps the result within two hex digits: 1.5 gives 255, and 0.5 gives 127.5, rounded
    /// to 128, or 80 in hex.
    /// </summary>
    private static int Byte(float part) => (int)MathF.Round(Math.Clamp(part, 0, 1) * 255);
}
