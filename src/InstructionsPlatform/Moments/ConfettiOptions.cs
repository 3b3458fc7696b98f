using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace InstructionsPlatform.Moments;

/// <summary>The kind of confetti and its look.</summary>
public abstract record ConfettiOptions
{
    /// <summary>If it is null, the template's colours are kept.</summary>
    public Gradient? ConfettiGradient { get; init; }

    /// <summary>The offset from the usual start, in points.</summary>
    public Vector2 PositionOffset { get; init; }
    public float Scale { get; init; } = 1;

    /// <summary>Whether the confetti continues until it is hidden.</summary>
    public bool Loop { get; init; }
}

public enum BrickConfettiSize { SMALL, BIG }

/// <summary>Small bricks that fly from the middle, or from both lower corners.</summary>
public sealed record BrickConfettiOptions(BrickConfettiSize Size) : ConfettiOptions;

/// <summary>Paper confetti that is thrown upwards.</summary>
public sealed record RegularConfettiOptions : ConfettiOptions;

/// <summary>Paper confetti that falls from above.</summary>
public sealed record RainConfettiOptions : ConfettiOptions;

/// <summary>Confetti made of the caller's own particles.</summary>
/// <param name="ParticleTemplate">The object that is copied.</param>
public sealed record CustomConfettiOptions(SceneObject ParticleTemplate) : ConfettiOptions;

public static class GradientExtensions
{
    private static readonly Color lightGray = Color.Hex("E5E5E5"), darkGray = Color.Hex("BFBFBF");

    /// <summary>Creates a gradient in which each colour has the same share.</summary>
    public static Gradient GenerateGradientFromColorArray(params IReadOnlyList<Color> colors) =>
        new([.. colors.Select((color, i) => new Gradient.Key((i + 1f) / colors.Count, color))]) { IsStepped = true };

    /// <summary>Creates a gradient of a theme's two colours, with some grey between them.</summary>
    public static Gradient ForPaper(Color primary, Color secondary) =>
        new(new(0.2f, lightGray), new(0.5f, primary), new(0.7f, darkGray), new(1, secondary)) { IsStepped = true };
}
