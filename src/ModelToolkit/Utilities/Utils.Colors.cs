/*
 * Brings a colour to a wanted grey value by raising its channels to one common power. Targets near
 * 0 or 1 and colours without hue are answered directly; others go through a bisection that weighs
 * each try with GreyScale.
 */
using System.Numerics;
using Engine.Maths;

namespace ModelToolkit.Utilities;

public static partial class Utils
{
    private const float SameTone = 1e-5f;

    public static float GreyScale(float r, float g, float b) => 0.21f * r + 0.72f * g + 0.07f * b;

    /// <summary>Darkens or lightens a colour, keeping its hue, until its grey value is the absorbance.</summary>
    public static Color AdjustForAbsorbance(Color c, float absorbance)
    {
        if (MathF.Abs(absorbance) < SameTone) return new(0, 0, 0, c.A);
        if (MathF.Abs(absorbance - 1) < SameTone) return new(1, 1, 1, c.A);
        // The grey weights add up to 1, so equal channels have exactly their own value as grey.
        if (MathF.Abs(c.R - c.G) < SameTone && MathF.Abs(c.R - c.B) < SameTone) return new(absorbance, absorbance, absorbance, c.A);

        // Away from 0 and 1, whose powers never change.
        var tone = c.AsVector * 0.98f + new Vector4(0.01f);
        Color Power(float exponent) =>
            new(MathF.Pow(tone.X, exponent), MathF.Pow(tone.Y, exponent), MathF.Pow(tone.Z, exponent), tone.W);

        var (low, high, exponent) = (0f, 1000f, 1f);
        for (var tries = 0; tries < 100; tries++)
        {
            var result = Power(exponent);
            var grey = GreyScale(result.R, result.G, result.B);
            if (MathF.Abs(grey - absorbance) < SameTone) break;
            // Channels below 1 darken as the exponent grows, so a result that is too dark lowers
            // the upper bound: 1 is followed by 0.5.
            if (grey < absorbance) high = exponent;
            else low = exponent;
            exponent = (low + high) / 2;
        }
        return Power(exponent);
    }
}
