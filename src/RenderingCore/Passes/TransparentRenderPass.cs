using Engine.ThreeD;
using ModelToolkit.Rendering;
using ModelToolkit.Shaders;
using RenderingCore.Cameras;
using RenderingCore.FrameData;
using RenderingCore.Settings;
using RenderingCore.Shaders;

namespace RenderingCore.Passes;

/// <summary>
/// Draws transparent bricks in the right order, even if they intersect: the nearest faces first, then those behind them, then a third
/// layer; deeper ones are hardly visible. In the simple mode it draws brick after brick, which is enough for most models.
/// </summary>
public class TransparentRenderPass : IRenderPass
{
    private static readonly (string Color, string Depth, string Name)[] layers =
        [("DPColor0", "DPDepth0", "_Layer0"), ("DPColor1", "DPDepth1", "_Layer1"), ("DPColor2", "DPDepth2", "_Layer2")];

    private static readonly int ghosts = Layers.Mask(RenderConstants.GHOST_TRANSPARENT_LAYER),
        allGhosts = Layers.Mask(RenderConstants.GHOST_LAYER, RenderConstants.GHOST_TRANSPARENT_LAYER),
        simple = Layers.Mask(RenderConstants.SIMPLE_TRANSPARENT_LAYER);

    private readonly Material blend = new(ScreenShaders.PeelingBlend);

    public virtual RenderPassType GetPassType() => RenderPassType.Transparent;

    public virtual bool IsEnabledAndSupported(CameraFrame frame) =>
        frame.ZrpCamera.ShouldRenderTransparent() || frame.ZrpCamera.CameraType == ZRPCameraType.EOPCamera;

    public TransientRenderPassData AddRenderPass(CameraFrame frame)
    {
        var (camera, results) = (frame.ZrpCamera, frame.Results);
        var isGhost = GetPassType() == RenderPassType.GhostingTransparent;
        var mask = (camera.TransparentMaskOverride
            ?? (isGhost ? ghosts : camera.GetLayerMaskOverride(frame.Settings, GetPassType()) & ~allGhosts)) & ~simple;
        if (camera.ShouldFlushTransparentResults()) camera.FlushTransparentResults(); // no result of an earlier frame is ever shown
        if (!frame.Finds(DrawFilter.SeeThrough(BrickShaders.FirstLayer, mask))) return default;

        var (depth, part) = (results.ResultDepthBuffer!, frame.Found.GrownBy(frame.Pixels(1)));
        if (!isGhost && results.ResultAuxiliaryBuffer is { } marks)
        {
            Painter.Into(marks, depth);
            frame.Draw(DrawFilter.SeeThrough(BrickShaders.SeeThroughMark, mask));
        }
        if (frame.Settings.TransparencyRenderingMode == TransparencyRenderingMode.Simple)
        {
            Painter.Into(results.ResultColorBuffer, depth);
            frame.Draw(DrawFilter.SeeThrough(BrickShaders.SeeThrough, mask));
        }
        else
        {
            blend.Set("_Ghosts", isGhost ? 1 : 0);
            Peel(frame, mask, part);
        }
        // Ghosts must not shine through the transparent bricks in front of them.
        if (!isGhost && !camera.IsCurrentlyGhosting()) return default;
        Painter.Into(null, depth);
        frame.Draw(DrawFilter.SeeThrough(BrickShaders.Shadow, mask));
        return default;
    }

    private void Peel(CameraFrame frame, int mask, ScreenPart part)
    {
        var shine = frame.Take("DPReflections");
        blend.Set("_R0Tex", shine);
        Material.Global.Set("_OpaqueDepth", frame.Results.ResultDepthBuffer);
        for (var i = 0; i < layers.Length; i++)
        {
            var (color, depth) = (frame.Take(layers[i].Color), frame.Take(layers[i].Depth, TargetKind.Depth));
            Painter.Into(color, depth, i == 0 ? shine : null);
            Painter.Within(part.Low, part.High);
            Painter.Clear(null); // where a layer has no depth, its colour is never read
            frame.Draw(DrawFilter.SeeThrough(i == 0 ? BrickShaders.FirstLayer : BrickShaders.NextLayer, mask));
            Material.Global.Set("_PrevDepthTex", depth);
            blend.Set(layers[i].Name + "Tex", color);
            blend.Set(layers[i].Name + "Depth", depth);
        }
        blend.Set("_Ground", frame.ZrpCamera.PictureGround);
        // The depth of the first layer shows where there are transparent bricks.
        Painter.Into(frame.Results.ResultColorBuffer, frame.Take(layers[0].Depth, TargetKind.Depth));
        part.Refine(blend, frame.Results.ResultColorBuffer!);
    }
}

/// <summary>The same pass for transparent ghosts.</summary>
public sealed class GhostTransparentRenderPass : TransparentRenderPass
{
    public override RenderPassType GetPassType() => RenderPassType.GhostingTransparent;
    public override bool IsEnabledAndSupported(CameraFrame frame) => frame.Persistent is not null && frame.ZrpCamera.IsCurrentlyGhosting();
}
