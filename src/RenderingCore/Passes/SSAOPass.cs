using System.Numerics;
using Engine.ThreeD;
using RenderingCore.FrameData;
using RenderingCore.Quality;
using RenderingCore.Settings;
using RenderingCore.Shaders;

namespace RenderingCore.Passes;

/// <summary>Darkens corners and the contact areas of bricks (ambient occlusion).</summary>
public class SSAOPass : IRenderPass
{
    private const float LeastStrength = 0.001f;

    private readonly Material occlusion = new(ScreenShaders.Occlusion), blur = new(ScreenShaders.OcclusionBlur),
        apply = new(ScreenShaders.OcclusionApply);

    public virtual RenderPassType GetPassType() => RenderPassType.AmbientOcclusion;

    public virtual bool IsEnabledAndSupported(CameraFrame frame) =>
        frame.StrengthOf(SrpGraphicsTier.Medium) > 0 && ParametersFor(frame).Strength > LeastStrength
            && (frame.Persistent is null || !frame.Camera.IsOrthographic);

    public TransientRenderPassData AddRenderPass(CameraFrame frame)
    {
        var (camera, settings, results) = (frame.Camera, ParametersFor(frame), frame.Results);
        // In centimetres at the model's distance: the height of the picture, and one unit of stored depth.
        var (height, depth) = (2 / frame.Projection.M22, camera.Far - camera.Near);
        if (!camera.IsOrthographic)
        {
            var away = MathF.Max(Vector3.Dot(frame.Model.Center - camera.Place.Position, camera.Place.Forward), camera.Near);
            (height, depth) = (height * away, depth * away * away / (camera.Far * camera.Near));
        }

        occlusion.Set("_DepthTex", results.ResultDepthBuffer);
        occlusion.Set("_Reach", new Vector4(settings.Radius / height, depth, frame.Sample ?? 0, height));
        // Empty areas have no corners. Each step leaves a margin for the next one.
        var (part, pixel) = (frame.Drawn, frame.Pixels(1));
        var dark = frame.Take("InitialAO", divisor: 2);
        Painter.Into(dark);
        part.GrownBy(pixel * 8).Cover(occlusion);
        var smooth = frame.Take("BlurTarget", divisor: 2);
        Painter.Into(smooth);
        part.GrownBy(pixel * 4).Cover(blur, dark);

        apply.Set("_SSAOTex", smooth);
        apply.Set("_SSAOFactor", settings.Strength * frame.StrengthOf(SrpGraphicsTier.Medium));
        Painter.Into(results.ResultColorBuffer, results.ResultDepthBuffer);
        part.Refine(apply, results.ResultColorBuffer!);
        return default;
    }

    private static SSAOParameters ParametersFor(CameraFrame frame) =>
        frame.Camera.IsOrthographic ? frame.Settings.SSAOParametersOfParts : frame.Settings.SSAOParameters;
}

/// <summary>
/// Ambient occlusion for ghosts. They are so faint that it is left out in a moving picture, unless they are bricks that fade in or out.
/// </summary>
public sealed class GhostSSAOPass : SSAOPass
{
    public override RenderPassType GetPassType() => RenderPassType.GhostingAmbientOcclusion;

    public override bool IsEnabledAndSupported(CameraFrame frame) =>
        frame.Persistent is not null && (frame.Sample is not null || frame.ZrpCamera.AreGhostsFading)
            && frame.ZrpCamera.IsCurrentlyGhosting()
            && !frame.ZrpCamera.IsCurrentlySilhouetting() && base.IsEnabledAndSupported(frame);
}
