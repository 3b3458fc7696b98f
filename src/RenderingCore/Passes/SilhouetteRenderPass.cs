using Engine.Maths;
using Engine.ThreeD;
using ModelToolkit.Rendering;
using ModelToolkit.Shaders;
using RenderingCore.FrameData;
using RenderingCore.Settings;
using RenderingCore.Shaders;

namespace RenderingCore.Passes;

/// <summary>
/// Shows some bricks as one flat shape, which shines faintly through everything in front of it; also blends in the ghosts, if there are
/// any.
/// </summary>
public sealed class SilhouetteRenderPass : IRenderPass
{
    private static readonly int silhouettes = Layers.Mask(RenderConstants.SILHOUETTE_LAYER);

    private readonly Material blend = new(ScreenShaders.SilhouetteBlend);

    public RenderPassType GetPassType() => RenderPassType.SilhouetteGeometry;
    public bool IsEnabledAndSupported(CameraFrame frame) => frame.Persistent is not null && frame.ZrpCamera.IsCurrentlySilhouetting();

    public TransientRenderPassData AddRenderPass(CameraFrame frame)
    {
        var (camera, isGhosting) = (frame.ZrpCamera, frame.ZrpCamera.IsCurrentlyGhosting());
        var (shape, depth) = (frame.Take("SilhouetteColor", TargetKind.Float), frame.Take("SilhouetteDepth", TargetKind.Depth));
        Painter.Into(shape, depth);
        Painter.Clear(Color.Clear);
        frame.Draw(new(BrickShaders.Silhouette, silhouettes));

        blend.Keywords["USE_GHOSTING"] = isGhosting;
        if (isGhosting) GhostBlendRenderPass.Set(blend, frame);
        blend.Set("_MainDepth", frame.Persistent!.DepthBuffer);
        blend.Set("_SilhouetteAlbedo", shape);
        blend.Set("_SilhouetteDepth", depth);
        blend.Set("_SilhouetteAlpha", camera.SilhouetteAlpha);
        blend.Set("_SilhouetteColor", camera.SilhouetteColor);
        var result = frame.IntoNew("SilhouetteResult");
        Painter.Cover(blend, isGhosting ? frame.Results.ResultAuxiliaryColorBuffer : frame.Results.ResultColorBuffer);
        return new() { ResultColorBuffer = result, ResultDepthBuffer = depth };
    }
}
