using System.Numerics;
using Engine;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using ModelToolkit.Model;
using ModelToolkit.Rendering;
using RenderingCore.Quality;
using RenderingCore.Settings;

namespace RenderingCore.Cameras;

/// <summary>
/// Tells the pipeline how to draw the camera on the same object. Subclasses specify which bricks are ghosts, outlined or transparent at the
/// moment.
/// </summary>
public partial class ZRPCamera : Component
{
    /// <summary>Whether transparent bricks are drawn, regardless of the scene's setting.</summary>
    public enum TransparentOverride { EnableTransparency, DisableTransparency, NoOverride }

    [Designed] private Light? mainLight;
    private ZRPCameraRenderMode renderMode;
    private (Vector3 Position, Quaternion Rotation) lightPlace = (Vector3.Zero, Quaternion.Identity);
    private bool drewDefaultUnlit;
    private SettingsLook look;

    [field: Designed] public ZRPCameraType CameraType { get; set => look.Set(ref field, value); }

    /// <summary>Whether the background is the texture (or, without one, the soft light behind the model) and not a plain colour.</summary>
    [field: Designed] public bool ClearWithTexture { get; set => look.Set(ref field, value); }
    [field: Designed] public AnyTexture? BackgroundTexture { get; set => look.Set(ref field, value); }
    [field: Designed] public float TextureOverlayRatio { get; set => look.Set(ref field, value); } = 1;
    [field: Designed] public bool ClearDepthBeforeDefaultAndNonOverlay { get; set => look.Set(ref field, value); }
    [field: Designed] public bool RenderDefaultUnlit { get; set => look.Set(ref field, value); }
    [field: Designed] public bool RenderNonOverlayUI { get; set => look.Set(ref field, value); }
    [field: Designed] public bool RenderOnlyStandardShader { get; set => look.Set(ref field, value); }
    [field: Designed] public bool EnableOutline { get; set => look.Set(ref field, value); }

    /// <summary>The strength of shadows; at 0 there are none.</summary>
    [field: Designed] public float ShadowStrength { get; set => look.Set(ref field, value); }

    /// <summary>How much the model looks like a drawing without light and shadow; 0 for not at all, 1 for completely.</summary>
    [field: Designed] public float Flatness { get; set => look.Set(ref field, value); }
    [field: Designed] public float EmissiveStrength { get; set => look.Set(ref field, value); }
    [field: Designed] public bool EnableFinalBlur { get; set => look.Set(ref field, value); }
    [field: Designed] public float FinalBlurSize { get; set => look.Set(ref field, value); } = 16;
    [field: Designed] public float BloomTreshold { get; set => look.Set(ref field, value); } = 0.5f;
    [field: Designed] public float BloomTresholdKnee { get; set => look.Set(ref field, value); } = 0.25f;
    [field: Designed] public float BloomBlurFactor { get; set => look.Set(ref field, value); } = 2;

    /// <summary>The strength of the glow; at 0 there is none.</summary>
    [field: Designed] public float BloomIntensity { get; set => look.Set(ref field, value); } = 2;
    [field: Designed] public float SilhouetteAlpha { get; set => look.Set(ref field, value); } = RenderConstants.DEFAULT_SILHOUETTE_ALPHA;
    [field: Designed] public Color SilhouetteColor { get; set => look.Set(ref field, value); } = new(1, 0, 1);
    [field: Designed] public float GhostAlpha { get; set => look.Set(ref field, value); } = RenderConstants.DEFAULT_GHOST_ALPHA;
    [field: Designed] public Color GhostTintColor { get; set => look.Set(ref field, value); } = Color.White;

    /// <summary>Whether only the lights on the camera's object and below it affect the picture.</summary>
    [field: Designed] public bool HandleOnlyChildLights { get; set => look.Set(ref field, value); }

    public bool HasOutlinedElements { get; set; }

    /// <summary>Whether the ghosts are bricks that fade in or out.</summary>
    public bool AreGhostsFading { get; set => look.Set(ref field, value); }
    public bool IsDebugVisualizationEnabled { get; set => look.Set(ref field, value); }
    public int? OpaqueMaskOverride { get; set => look.Set(ref field, value); }
    public int? TransparentMaskOverride { get; set => look.Set(ref field, value); }
    public TransparentOverride ShouldRenderTransparentOverride { get; set => look.Set(ref field, value); } = TransparentOverride.NoOverride;

    public ZRPCameraRenderingSettings rendering { get; } = new();
    public ZRPCameraTonemappingSettings tonemapping { get; } = new();
    public ZRPCameraUpscalingSettings upscaling { get; } = new();

    /// <summary>
    /// Stands for all settings on which the picture depends: while it stays the same, only what the camera sees can change the picture.
    /// </summary>
    public int Look => HashCode.Combine(look.Value, rendering.Look, tonemapping.Look, upscaling.Look, LocalCamera.Background,
        LocalCamera.Clear, LocalCamera.Mask, LocalCamera.Viewport);

    /// <summary>The main light. It belongs to the camera and turns with it, except after <see cref="DeparentMainLight"/>.</summary>
    public Light? MainLight { get => mainLight; set => mainLight = value; }

    public Camera LocalCamera => field is { IsGone: false }
        ? field
        : field = Get<Camera>() ?? throw new InvalidOperationException($"{this} stands beside no camera.");

    /// <summary>
    /// Whether to draw or to show the kept picture. Each assignment counts: the second <see cref="ZRPCameraRenderMode.Reuse"/> in a row
    /// shows the kept picture.
    /// </summary>
    public ZRPCameraRenderMode RenderMode
    {
        get => renderMode;
        set => (PreviousRenderMode, renderMode) = (renderMode, value);
    }

    /// <summary>The box around the content of a snapshot, which replaces the model's.</summary>
    internal Bounds? LitModel { get; private set; }
    internal Color PictureGround { get; private set; }
    internal ScreenPart PicturePart { get; private set; } = ScreenPart.Whole;
    internal ZRPCameraRenderMode PreviousRenderMode { get; private set; }

    /// <summary>Whether this frame's picture is kept, to be shown again in later frames.</summary>
    public bool ShouldCacheCurrentResults => renderMode == ZRPCameraRenderMode.Reuse && PreviousRenderMode == ZRPCameraRenderMode.Generate;

    /// <summary>A counter that changes with each view, even if no picture was drawn between two changes.</summary>
    internal int Changes { get; private set; }

    /// <summary>
    /// Whether the last picture is coarser than it should be by now, because some of the pictures to be averaged were not drawn.
    /// </summary>
    internal bool IsUnfinished { get; set; }

    /// <summary>
    /// The number of frames in which nothing in the view has changed; 0 while it moves. The code that watches the view sets it in each
    /// frame. The picture of a still view becomes finer with every frame, until it is kept; while the number stays the same, so does the
    /// picture.
    /// </summary>
    public int StillFrames
    {
        get;
        set
        {
            field = value;
            if (value == 0) Changes++;
            if (value is > 0 and <= PipelineSettings.PicturesOfStillView + 1 || IsUnfinished) Redraw.Ask();
            IsUnfinished = false;
        }
    }

    /// <summary>
    /// The number of repetitions of the texture across the picture. It does not depend on the drawn resolution, or the texture would jump
    /// when the tier changes.
    /// </summary>
    public Vector2 BackgroundTextureScale
    {
        get
        {
            if (BackgroundTexture is not { } texture) return Vector2.One;
            var (width, height) = QualityManager.GetBaseScreenSize();
            return new(texture.WrapX == Wrap.Repeat ? (float)width / texture.Width : 1,
                texture.WrapY == Wrap.Repeat ? (float)height / texture.Height : 1);
        }
    }

    public virtual bool IsCurrentlyGhosting() => false;
    public virtual bool ShouldRenderTransparent() => ShouldRenderTransparentOverride != TransparentOverride.DisableTransparency;
    public virtual bool ShouldFlushTransparentResults() => false;
    public virtual void FlushTransparentResults() { }
    public virtual int GetLayerMaskOverride(PipelineSettings pipelineSettings, RenderPassType passType) =>
        pipelineSettings.GetLayerMaskOverride(passType);
    public virtual void PrepareOutline(IEnumerable<SceneBrick> sceneBricks) { }
    public virtual void ApplyOutline(IEnumerable<SceneBrick> singleBricks, IEnumerable<SceneBrick> groupedBricks) { }
    public virtual void SetEmissionValue(float emissionValue) => EmissiveStrength = emissionValue;
    public virtual void ResetEmission() { }
    public virtual void ApplyEmission(IEnumerable<SceneBrick> bricks) { }
    public virtual void ResetOutline() { }
    public virtual Color GetOutlineColor() => new(1, 0, 0);
    public virtual float GetOutlineThickness() => 1;
    public virtual void SetupDebugVisualizationData() { }
    public virtual bool SupportsResolutionReduction() => true;
    public virtual Material? GetDebugVisualizationMaterial() => null;
    public virtual bool IsCurrentlySilhouetting() => false;
    public virtual void ApplyGrayscale(IEnumerable<SceneBrick> bricks) { }
    public virtual void ResetGrayscale() { }

    /// <summary>Detaches the light from the camera, so that it stays where it is while the camera moves.</summary>
    public void DeparentMainLight()
    {
        if (!mainLight.Exists()) return;
        lightPlace = (mainLight.Place.LocalPosition, mainLight.Place.LocalRotation);
        mainLight.Object.MoveUnderInPlace(null);
    }

    public void ReparentMainLight()
    {
        if (!mainLight.Exists() || mainLight.Object.Parent is not null) return;
        mainLight.Object.MoveUnderInPlace(Object);
        (mainLight.Place.LocalPosition, mainLight.Place.LocalRotation) = lightPlace;
    }

    public void SetBypassRenderingState(bool enableBypass)
    {
        if (enableBypass && CameraType == ZRPCameraType.SimpleBypassCamera) return; // a second call would overwrite the saved setting
        if (enableBypass) (CameraType, drewDefaultUnlit, RenderDefaultUnlit) = (ZRPCameraType.SimpleBypassCamera, RenderDefaultUnlit, true);
        else (CameraType, RenderDefaultUnlit) = (ZRPCameraType.MainSceneCameraDP, drewDefaultUnlit);
    }

    /// <summary>Passes the part of the screen that the camera covers to all shaders.</summary>
    public void SetViewport()
    {
        var view = LocalCamera.Viewport;
        var low = Vector2.Clamp(new(view.X, view.Y), Vector2.Zero, Vector2.One);
        var high = Vector2.Clamp(new(view.X + view.Z, view.Y + view.W), Vector2.Zero, Vector2.One);
        Material.Global.Set("_Viewport", new Vector4(low, high.X - low.X, high.Y - low.Y));
    }

    protected override void Destroyed()
    {
        if (mainLight.Exists()) mainLight.Object.DestroyNow();
        mainLight = null;
    }
}
