using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using ModelToolkit.Rendering;

namespace RenderingCore.Cameras;

/// <summary>What lies behind the things in a snapshot. The overlay's colour is only carried.</summary>
public sealed record BackgroundData(Texture? backgroundTexture = null, Color backgroundColor = default)
{
    public Color overlayColor { get; init; } = Color.White;
}

/// <summary>From where a snapshot is taken. <see cref="None"/> and <see cref="CreatePerfectFitRT"/> leave the camera where it is.</summary>
public enum SnapshotFitMode { None, BestFitToExistingRT, CreatePerfectFitRT, FollowReferenceCamera, Custom }

/// <summary>How one picture is taken by a camera that otherwise does something else.</summary>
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

    /// <summary>The part of the picture around the fitted object that stays free.</summary>
    public float PaddingRatio { get; set; }
    public bool EnableOutline { get; set; }
    public bool RenderNonOverlayUI { get; set; } = true;
    public bool EnableFinalBlur { get; set; }
    public ZRPCameraType CameraTypeOverride { get; set; } = ZRPCameraType.SnapshotCamera;
    public Camera? RefCamera { get; set; } = referenceCamera;
    public bool? OverrideOrtographic { get; set; }
    public Action<Camera>? CustomCameraTransformProvider { get; set; }

    /// <summary>Called once, when the camera stands where the next picture is taken from.</summary>
    public Action<Camera>? OnPositioned { get; set; }
    public ZRPCamera.TransparentOverride EnableTransparentRendering { get; set; }
    public bool ShouldRenderShadows { get; set; }

    /// <summary>Around what is seen, where that is not the model: one side of it is a little brighter than the other.</summary>
    public Bounds? Model { get; set; }

    /// <summary>The part of the picture in which anything will be seen, for whoever knows: the rest costs no time.</summary>
    public ScreenPart Part { get; set; } = ScreenPart.Whole;

    /// <summary>On what the picture will lie. See-through bricks with nothing behind them take its colour; without one they stay see-through.</summary>
    public Color Ground { get; set; }
    public float LightAngle { get; set; } = RenderConstants.PERSPECTIVE_MAIN_LIGHT_ROTATION;

    public virtual IReadOnlyList<ZRPCameraType>? SupportedCameraTypes => null;
    public bool HasCullingOverrides => OpaqueLayers != NoMask || TransparentLayers != NoMask;

    public virtual void OnApply() { }
    public virtual void OnRevert() { }
}
