using Engine.ThreeD;
using Engine.Time;
using Foundation.Logging;
using RenderingCore.Cameras;
using RenderingCore.FrameData;
using RenderingCore.Lighting;
using RenderingCore.Passes;
using RenderingCore.Quality;
using RenderingCore.Settings;

namespace RenderingCore;

/// <summary>
/// Draws models of bricks. Each camera with a <see cref="ZRPCamera"/> on its object is drawn with the passes of its type. The picture of
/// the step's camera is kept: when its view stops moving, the picture becomes finer, and is then only shown again.
/// </summary>
public sealed class ZekoRenderPipeline : Pipeline, IDisposable
{
    private const float LongestPicture = 0.1f;

    private readonly ZekoRenderPipelineAsset asset;
    private readonly QualityManager quality;
    private readonly MotionPace pace = new();
    private readonly Dictionary<ZRPCameraType, List<IRenderPass>?> passes = [];
    private readonly HashSet<string> strangers = [];
    private readonly CameraFrame frame = new();
    private PersistentRenderData? persistent;
    private (long Frame, double Time) last;
    private bool isMoving;
    private int jittered;

    public ZekoRenderPipeline(ZekoRenderPipelineAsset asset)
    {
        this.asset = asset;
        QualityManager.AutoQualityEnabled = asset.Settings.AutomaticQualityAdjustments;
        QualityManager.ForceUltraInEditor = asset.Settings.ForceUltraQualityInEditor;
        quality = new();
    }

    /// <summary>Called after each pass, to measure its time.</summary>
    public Action<RenderPassType>? PassEnded { get; set; }

    public override void Draw(IReadOnlyList<Camera> cameras)
    {
        var before = last;
        last = (Clock.Frame, Clock.RealNow);
        var hasNewTier = quality.Update();
        var (isGenerated, wasMoving) = (true, isMoving);
        for (var i = 0; i < cameras.Count; i++)
            if (Draw(cameras[i], hasNewTier) is { } isNew) isGenerated = isNew;
        // Frames are drawn only when something has changed, so the time between two frames counts only if they follow directly.
        if (last.Frame != before.Frame + 1) return;
        var time = (float)(last.Time - before.Time);
        quality.MonitorFrameTime(time, isGenerated);
        if (wasMoving && !isMoving) pace.Rest();
        else if (wasMoving && !frame.Effects.AreFading) pace.Watch(time);
    }

    public void Dispose()
    {
        if (Current == this) Current = null;
        persistent?.Dispose();
        frame.Dispose();
    }

    /// <summary>Draws a camera. Returns whether a new picture was drawn, or null if the camera is not drawn at all.</summary>
    private bool? Draw(Camera camera, bool hasNewTier)
    {
        if (GetCameraRenderPasses(camera, out var zrpCamera) is not { Count: > 0 } list) return null;
        var settings = asset.Settings;
        if (hasNewTier) zrpCamera.RenderMode = ZRPCameraRenderMode.Generate;

        var isMain = zrpCamera.CameraType is ZRPCameraType.MainSceneCameraDP or ZRPCameraType.SimpleBypassCamera;
        var isStill = isMain && zrpCamera.StillFrames > 0;
        if (isMain)
        {
            isMoving = !isStill;
            QualityManager.MovingTier = (SrpGraphicsTier)Math.Max((int)QualityManager.GraphicsTier, (int)pace.Tier);
        }
        var tier = isStill ? SrpGraphicsTier.Ultra : isMain ? QualityManager.MovingTier : QualityManager.GraphicsTier;
        var resolution = ResolutionOf(zrpCamera, tier, isStill, isMain ? pace.Scale : 1);
        if (!isMain)
        {
            frame.Begin(zrpCamera, settings, null, resolution, tier);
            DrawAnew(list);
            return true;
        }

        persistent ??= new();
        persistent.CreateOrUpdate(resolution);
        if (!isStill && zrpCamera.RenderMode == ZRPCameraRenderMode.Generate || persistent.View != (zrpCamera, zrpCamera.Changes))
            persistent.Forget();
        persistent.View = (zrpCamera, zrpCamera.Changes);
        frame.Begin(zrpCamera, settings, persistent, resolution, tier);
        var wanted = Math.Min(zrpCamera.StillFrames, PipelineSettings.PicturesOfStillView);
        if (persistent.Kept is not null && (isStill ? persistent.GatheredPictures >= wanted : !zrpCamera.ShouldCacheCurrentResults))
        {
            frame.IsReused = true;
            zrpCamera.SetViewport();
            list[^1].AddRenderPass(frame);
            return false;
        }
        if (!isStill) frame.Effects.Move(tier, Clock.IsHandDriven ? EffectStrengths.FadeTime : MathF.Min(Clock.RealDelta, LongestPicture));
        if (!isStill && UpscalingPass.LooksBack(frame)) frame.ShiftBy(CameraFrame.Spread(++jittered % UpscalingPass.PhasesOf(frame)));
        do
        {
            if (isStill) frame.TakeSample(persistent.GatheredPictures);
            DrawAnew(list);
        }
        // In a hand-driven run the screen is drawn only once, at the end. All pictures that would exist by then are drawn now.
        while (Clock.IsHandDriven && persistent.GatheredPictures < wanted);
        zrpCamera.IsUnfinished = persistent.GatheredPictures < wanted;
        return true;
    }

    private void DrawAnew(List<IRenderPass> list)
    {
        if (frame.ZrpCamera.HandleOnlyChildLights) LightingUtils.SetupCameraLights(frame.ZrpCamera);
        else LightingUtils.SetupRealtimeLighting();
        ViewLight.Set(frame);
        for (var i = 0; i < list.Count; i++)
        {
            var (pass, keyword) = (list[i], list[i].GetPassShaderKeywordToggle());
            var isEnabled = pass.IsEnabledAndSupported(frame);
            if (keyword.Length > 0) Material.GlobalKeywords[keyword] = isEnabled;
            if (!isEnabled) continue;
            frame.ZrpCamera.SetViewport();
            Painter.See(frame.View, frame.Projection);
            frame.Add(pass.AddRenderPass(frame));
            PassEnded?.Invoke(pass.GetPassType());
        }
        if (list[^1].GetPassType() != RenderPassType.Final) frame.ShowResult();
    }

    /// <summary>
    /// Returns the size at which a camera is drawn. A still view on the screen and a target of the camera's own get the full resolution.
    /// </summary>
    private static (int Width, int Height) ResolutionOf(ZRPCamera zrpCamera, SrpGraphicsTier tier, bool isStill, float movingScale)
    {
        var camera = zrpCamera.LocalCamera;
        var factor = zrpCamera.SupportsResolutionReduction() ? QualityManager.GetResolutionFactorForTier(tier) : 1;
        var scale = camera.Target is null && !isStill
            ? MathF.Min(factor, UpscalingUtility.GetRenderScaleForCamera(zrpCamera)) * movingScale
            : 1;
        return (Scaled(camera.PixelSize.X), Scaled(camera.PixelSize.Y));

        int Scaled(float pixels) => Math.Max((int)Math.Round((double)(pixels * scale)), 1);
    }

    private List<IRenderPass>? GetCameraRenderPasses(Camera camera, out ZRPCamera zrpCamera)
    {
        zrpCamera = camera.Get<ZRPCamera>()!;
        if (zrpCamera is null)
        {
            // Canvases are drawn without a pipeline: a camera that is there only for them misses nothing.
            if (camera.Mask != Layers.Mask(Layers.Ui) && strangers.Add(camera.Name))
                ZEKOLogger.LogWarning("RenderingCore", $"No ZRPCamera found on camera {camera.Name}");
            return null;
        }
        if (passes.TryGetValue(zrpCamera.CameraType, out var known)) return known;
        var type = zrpCamera.CameraType;
        return passes[type] = RenderPassUtils.CreateRenderPassList(Of(type) ?? Of(ZRPCameraType.MainSceneCameraDP));

        ConfigurableRenderPassList? Of(ZRPCameraType wanted) =>
            asset.Settings.RenderPassCameraConfigurations.FirstOrDefault(one => one.CameraType == wanted);
    }
}
