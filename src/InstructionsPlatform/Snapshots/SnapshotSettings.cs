using InstructionsPlatform.Explosions;
using InstructionsPlatform.StepCameras;

namespace InstructionsPlatform.Snapshots;

/// <summary>What a picture of a view, a step, a sub-build or a group of bricks shows. Change it with <c>with</c>.</summary>
public sealed record SnapshotSettings
{
    public static SnapshotSettings Default { get; } = new();

    /// <summary>The box to show; else the bricks' own, or one that the view's camera knows.</summary>
    public Fitting? Fitting { get; init; }
    public bool RecalculateFitting { get; init; } = true;
    public FittingType? FittingType { get; init; }

    /// <summary>Fills the picture, which then has no room for whoever turns what it shows.</summary>
    public bool IsFilled { get; init; }

    /// <summary>Nothing behind the bricks, instead of the camera's background.</summary>
    public bool ClearBackground { get; init; }
    public bool RenderNonOverlayUI { get; init; } = true;

    /// <summary>Shows the view's parts taken apart, as far as this says.</summary>
    public ExplosionMask? OverrideExplosionMask { get; init; }

    /// <summary>Of the texture that is made when none is given.</summary>
    public (int Width, int Height)? OverrideTextureSize { get; init; }
    public ScalingSettings? RecalculateFittingScalingOptions { get; init; }
    public bool RenderArrows { get; init; }
    public StepCameraData? OverrideStepCameraData { get; init; }

    /// <summary>Draws what is small in the scene small in its picture, too.</summary>
    /// <param name="ScaleDownThreshold">From here on downwards, in units of the scene.</param>
    /// <param name="MinimumScale">From 0 to 1.</param>
    public sealed record ScalingSettings(float ScaleDownThreshold, float MinimumScale);
}
