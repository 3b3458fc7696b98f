using System.Numerics;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;

namespace InstructionsPlatform.Moments;

/// <summary>What flies when something is done, and how it looks.</summary>
public abstract record ConfettiOptions
{
    /// <summary>None leaves the colours that it has.</summary>
    public Gradient? ConfettiGradient { get; init; }

    /// <summary>In points, from where it usually begins.</summary>
    public Vector2 PositionOffset { get; init; }
    public float Scale { get; init; } = 1;

    /// <summary>It goes on until it is hidden.</summary>
    public bool Loop { get; init; }
}

public enum BrickConfettiSize { SMALL, BIG }

/// <summary>Small bricks: a burst in the middle, or from both lower corners.</summary>
public sealed record BrickConfettiOptions(BrickConfettiSize Size) : ConfettiOptions;

/// <summary>Paper that is thrown up.</summary>
public sealed record RegularConfettiOptions : ConfettiOptions;

/// <summary>Paper that falls from above.</summary>
public sealed record RainConfettiOptions : ConfettiOptions;

/// <summary>Particles of the caller's own.</summary>
/// <param name="ParticleTemplate">It is copied.</param>
public sealed record CustomConfettiOptions(SceneObject ParticleTemplate) : ConfettiOptions;

public static class GradientExtensions
{
    private static readonly Color lightGray = Color.Hex("E5E5E5"), darkGray = Color.Hex("BFBFBF");

    /// <summary>Each colour has the same part of the line.</summary>
    public static Gradient GenerateGradientFromColorArray(params IReadOnlyList<Color> colors) =>
        new([.. colors.Select((color, i) => new Gradient.Key((i + 1f) / colors.Count, color))]) { IsStepped = true };

    /// <summary>A theme's two colours, with some grey between.</summary>
    public static Gradient ForPaper(Color primary, Color secondary) =>
        new(new(0.2f, lightGray), new(0.5f, primary), new(0.7f, darkGray), new(1, secondary)) { IsStepped = true };
}
