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
/// layer; deeper ones are hardly visible.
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
        frame.Settings.TransparencyRenderingMode == TransparencyRenderingMode.DepthPeeling
            && (frame.ZrpCamera.ShouldRenderTransparent() || frame.ZrpCamera.CameraType == ZRPCameraType.EOPCamera);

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
        Peel(frame, mask, part, depth);
        // Ghosts must not shine through the transparent bricks in front of them.
        if (isGhost || camera.IsCurrentlyGhosting())
        {
            Painter.Into(null, depth);
            frame.Draw(DrawFilter.SeeThrough(BrickShaders.Shadow, mask));
        }

        blend.Set("_Ghosts", isGhost ? 1 : 0);
        blend.Set("_Ground", camera.PictureGround);
        // The depth of the first layer shows where there are transparent bricks.
        Painter.Into(results.ResultColorBuffer, frame.Take(layers[0].Depth, TargetKind.Depth));
        part.Refine(blend, results.ResultColorBuffer!);
        return default;
    }

    private void Peel(CameraFrame frame, int mask, ScreenPart part, RenderTarget solid)
    {
        var shine = frame.Take("DPReflections");
        blend.Set("_R0Tex", shine);
        Material.Global.Set("_OpaqueDepth", solid);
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
    }
}

/// <summary>The same pass for transparent ghosts.</summary>
public sealed class GhostTransparentRenderPass : TransparentRenderPass
{
    public override RenderPassType GetPassType() => RenderPassType.GhostingTransparent;
    public override bool IsEnabledAndSupported(CameraFrame frame) => frame.Persistent is not null && frame.ZrpCamera.IsCurrentlyGhosting();
}
