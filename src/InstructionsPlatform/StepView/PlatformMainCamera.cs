using Engine;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;
using ModelToolkit.Rendering;
using RenderingCore.Cameras;
using RenderingCore.Lighting;
using RenderingCore.Settings;

namespace InstructionsPlatform.StepView;

/// <summary>
/// The step's camera for the rendering pipeline: it controls what is drawn, the ground below the model, and the special looks of
/// single bricks.
/// </summary>
public sealed partial class PlatformMainCamera : ZRPCamera
{
    /// <summary>The strength of the shadows that only give depth to the model, and of those below the finished model.</summary>
    public const float SoftShadows = 0.65f, FullShadows = 1;

    private const float NearestPlane = 0.8f;

    private static readonly int layers = Layers.Mask(
        RenderConstants.OPAQUE_LAYER, RenderConstants.OPAQUE_SELECTION_LAYER, RenderConstants.STICKER_OPAQUE_LAYER,
        RenderConstants.STICKER_OPAQUE_SELECTION_LAYER,
        RenderConstants.ARROW_LAYER, RenderConstants.LINE_LAYER, RenderConstants.TOP_LINE_LAYER, RenderConstants.TOP_BILLBOARD_LAYER,
        RenderConstants.TRANSPARENT_LAYER, RenderConstants.TRANSPARENT_SELECTION_LAYER,
        RenderConstants.GHOST_LAYER, RenderConstants.GHOST_TRANSPARENT_LAYER, RenderConstants.SIMPLE_TRANSPARENT_LAYER);

    private readonly List<SceneBrick> emissiveBricks = [], grayScaleBricks = [];
    private SceneObject? shadowPlane;

    public PlatformMainCamera()
    {
        ClearWithTexture = true;
        EnableOutline = true;
        ShadowStrength = SoftShadows;
        BloomIntensity = 0;
    }

    public override bool IsCurrentlyGhosting() => VisibilityManager.HasGhostedBricks && GhostAlpha > 0;
    public override bool IsCurrentlySilhouetting() => VisibilityManager.HasSilhouetteBricks && SilhouetteAlpha > 0;

    public override bool ShouldRenderTransparent() => ShouldRenderTransparentOverride switch
    {
        TransparentOverride.EnableTransparency => true,
        TransparentOverride.DisableTransparency => false,
        _ => VisibilityManager.HasTransparentBricks,
    };

    public override bool ShouldFlushTransparentResults() => VisibilityManager.NeedsTransparentClear;
    public override void FlushTransparentResults() => VisibilityManager.MarkAsCleared();
    public override int GetLayerMaskOverride(PipelineSettings pipelineSettings, RenderPassType passType) => layers;

    public override void ApplyEmission(IEnumerable<SceneBrick> bricks) =>
        Toggle(emissiveBricks, bricks, static brick => brick.ToggleEmission(true));
    public override void ApplyGrayscale(IEnumerable<SceneBrick> bricks) =>
        Toggle(grayScaleBricks, bricks, static brick => brick.ToggleGrayscale(true));
    public override void ResetEmission() => Reset(emissiveBricks, static brick => brick.ToggleEmission(false));
    public override void ResetGrayscale() => Reset(grayScaleBricks, static brick => brick.ToggleGrayscale(false));

    /// <summary>Shows how the camera was placed, if developers have switched that on.</summary>
    public void ProcessFittings(StepCameraData? data)
    {
        if (IsDebugVisualizationEnabled) Object.GetOrAdd<PlatformCameraDebugTools>().SetCameraData(data);
        else Get<PlatformCameraDebugTools>()?.SetCameraData(null);
    }

    public override Material? GetDebugVisualizationMaterial() => Get<PlatformCameraDebugTools>()?.GetDebugVisualizationMaterial();
    public override void SetupDebugVisualizationData() => Get<PlatformCameraDebugTools>()?.SetupPaddingVisualizationData();

    protected override void Enabled()
    {
        LocalCamera.Near = MathF.Max(LocalCamera.Near, NearestPlane);
        if (!shadowPlane.Exists()) shadowPlane = ShadowPlane.New();
    }

    protected override void Disabled()
    {
        if (shadowPlane.Exists()) shadowPlane.Destroy();
        shadowPlane = null;
    }

    protected override void EachFrame()
    {
        Pulse();
        if (shadowPlane.Exists()) shadowPlane.Active = !VisibilityManager.IsBagVisible; // a bag floats, so it has no shadow
    }

    private static void Toggle(List<SceneBrick> changed, IEnumerable<SceneBrick> bricks, Action<SceneBrick> toggle)
    {
        foreach (var brick in bricks)
        {
            changed.Add(brick);
            toggle(brick);
        }
    }

    private static void Reset(List<SceneBrick> changed, Action<SceneBrick> toggle)
    {
        foreach (var brick in changed)
            if (brick.Exists()) toggle(brick);
        changed.Clear();
    }
}
