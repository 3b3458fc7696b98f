using InstructionsPlatform.Bricks;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.Snapshots;

/// <summary>Settings for pictures of a view, a step, a sub-build or a group of bricks. Copy and change them with <c>with</c>.</summary>
public sealed record SnapshotSettings
{
    public static SnapshotSettings Default { get; } = new();

    /// <summary>The box to show. By default it is that of the bricks, or one that the view's camera defines.</summary>
    public Fitting? Fitting { get; init; }
    public bool RecalculateFitting { get; init; } = true;
    public FittingType? FittingType { get; init; }

    /// <summary>Whether the model fills the picture. There is no room for rotating it then.</summary>
    public bool IsFilled { get; init; }

    /// <summary>Whether the background is transparent instead of that of the camera.</summary>
    public bool ClearBackground { get; init; }
    public bool RenderNonOverlayUI { get; init; } = true;

    /// <summary>The explosions of the view that are applied in the picture.</summary>
    public ExplosionMask? OverrideExplosionMask { get; init; }

    /// <summary>The size of the texture that is created if the caller passes none.</summary>
    public (int Width, int Height)? OverrideTextureSize { get; init; }
    public ScalingSettings? RecalculateFittingScalingOptions { get; init; }
    public bool RenderArrows { get; init; }
    public StepCameraData? OverrideStepCameraData { get; init; }

    /// <summary>Draws small models smaller than large ones.</summary>
    /// <param name="ScaleDownThreshold">Models below this size, in scene units, are scaled down.</param>
    /// <param name="MinimumScale">The smallest scale, from 0 to 1.</param>
    public sealed record ScalingSettings(float ScaleDownThreshold, float MinimumScale);
}
