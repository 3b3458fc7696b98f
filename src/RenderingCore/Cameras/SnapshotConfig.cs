using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using ModelToolkit.Rendering;
using RenderingCore.Settings;

namespace RenderingCore.Cameras;

/// <summary>The background of a snapshot. The overlay's colour is stored but has no effect.</summary>
public sealed record BackgroundData(Texture? backgroundTexture = null, Color backgroundColor = default)
{
    public Color overlayColor { get; init; } = Color.White;
}

/// <summary>
/// The position of the camera for a snapshot. <see cref="None"/> and <see cref="CreatePerfectFitRT"/> leave the camera where it is.
/// </summary>
public enum SnapshotFitMode { None, BestFitToExistingRT, CreatePerfectFitRT, FollowReferenceCamera, Custom }

/// <summary>The settings for one picture that is taken by a camera between its other frames.</summary>
public class SnapshotConfig(Camera? referenceCamera)
{
    public const int NoMask = -1;

    public RenderTarget? TargetTexture { get; set; }
    public (int Width, int Height) TargetTextureSize { get; set; }

    /// <summary>The part of the target to draw into: x, y, width, height from 0 to 1.</summary>
    public Vector4 TargetRect { get; set; } = new(0, 0, 1, 1);
    public BackgroundData? BackgroundData { get; set; }
    public int OpaqueLayers { get; set; } = NoMask;
    public int TransparentLayers { get; set; } = NoMask;
    public SnapshotFitMode FitMode { get; set; }
    public SceneObject? FitTarget { get; set; }

    /// <summary>The margin around the fitted object, relative to the picture.</summary>
    public float PaddingRatio { get; set; }
    public bool EnableOutline { get; set; }
    public bool RenderNonOverlayUI { get; set; } = true;
    public bool EnableFinalBlur { get; set; }
    public ZRPCameraType CameraTypeOverride { get; set; } = ZRPCameraType.SnapshotCamera;
    public Camera? RefCamera { get; set; } = referenceCamera;
    public bool? OverrideOrtographic { get; set; }
    public Action<Camera>? CustomCameraTransformProvider { get; set; }

    /// <summary>Called once, when the camera is in position for the next picture.</summary>
    public Action<Camera>? OnPositioned { get; set; }
    public ZRPCamera.TransparentOverride EnableTransparentRendering { get; set; }
    public bool ShouldRenderShadows { get; set; }

    /// <summary>
    /// The box around the visible objects if they are not the model; the lighting is a little brighter on one side of it.
    /// </summary>
    public Bounds? Model { get; set; }

    /// <summary>The part of the picture that is not empty, if the caller knows it: the rest then costs no time.</summary>
    public ScreenPart Part { get; set; } = ScreenPart.Whole;

    /// <summary>
    /// The colour on which the picture will be shown. Transparent bricks with nothing behind them take it; if it is not set, they stay
    /// transparent.
    /// </summary>
    public Color Ground { get; set; }
    public float LightAngle { get; set; } = RenderConstants.PERSPECTIVE_MAIN_LIGHT_ROTATION;

    public virtual IReadOnlyList<ZRPCameraType>? SupportedCameraTypes => null;
    public bool HasCullingOverrides => OpaqueLayers != NoMask || TransparentLayers != NoMask;

    public virtual void OnApply() { }
    public virtual void OnRevert() { }
}
