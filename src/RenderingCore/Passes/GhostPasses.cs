/*
 * Draws ghosts apart from the model and then blends them in. The first pass returns its own colour
 * and depth as the frame's results and moves the picture so far to the auxiliary colour buffer.
 * The second reads both pictures and both depths, and its output becomes the colour buffer again.
 * It therefore relies on the first pass's results having been merged.
 */
using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;
using ModelToolkit.Rendering;
using RenderingCore.FrameData;
using RenderingCore.Settings;
using RenderingCore.Shaders;

namespace RenderingCore.Passes;

/// <summary>Draws the ghosts, which are the bricks of later steps, into a separate picture.</summary>
public sealed class GhostingOpaqueRenderPass : OpaqueRenderPass
{
    private static readonly int ghosts = Layers.Mask(RenderConstants.GHOST_LAYER);

    public override RenderPassType GetPassType() => RenderPassType.GhostingGeometry;
    public override bool IsEnabledAndSupported(CameraFrame frame) => frame.Persistent is not null && frame.ZrpCamera.IsCurrentlyGhosting();

    public override TransientRenderPassData AddRenderPass(CameraFrame frame)
    {
        var (color, depth, global) = (frame.Take("GhostingColor"), frame.Take("GhostDepth", TargetKind.Depth), Material.Global);
        Painter.Into(color, depth);
        // A taken target still holds its earlier content, so it must be emptied before drawing.
        Painter.Clear(Color.Clear);
        global.Set("_ShadowParams", Vector4.Zero);
        global.Set("_Ghosts", 1);
        DrawBricks(frame, frame.ZrpCamera.OpaqueMaskOverride ?? ghosts);
        // The value is global and would otherwise also apply to bricks drawn later.
        global.Set("_Ghosts", 0);
        // The frame's colour buffer is read before this result is merged, so it is still the
        // picture without ghosts.
        return new() { ResultColorBuffer = color, ResultDepthBuffer = depth, ResultAuxiliaryColorBuffer = frame.Results.ResultColorBuffer };
    }
}

/// <summary>Blends the ghosts into the picture where nothing is in front of them.</summary>
public sealed class GhostBlendRenderPass : IRenderPass
{
    private readonly Material blend = new(ScreenShaders.GhostBlend);

    public RenderPassType GetPassType() => RenderPassType.GhostingBlend;

    /// <summary>
    /// While silhouetting, the ghosts are still drawn but not blended here, so the two pictures
    /// stay separate in the results.
    /// </summary>
    public bool IsEnabledAndSupported(CameraFrame frame) =>
        frame.Persistent is not null && frame.ZrpCamera.IsCurrentlyGhosting() && !frame.ZrpCamera.IsCurrentlySilhouetting();

    public TransientRenderPassData AddRenderPass(CameraFrame frame)
    {
        Set(blend, frame);
        var result = frame.IntoNew("GhostBlend");
        Painter.Cover(blend, frame.Results.ResultAuxiliaryColorBuffer);
        return new() { ResultColorBuffer = result };
    }

    /// <summary>
    /// Call it only while the frame's colour and depth results are those of the ghosts, and only
    /// with persistent data, whose depth buffer stands for the model.
    /// </summary>
    internal static void Set(Material blend, CameraFrame frame)
    {
        blend.Set("_MainDepth", frame.Persistent!.DepthBuffer);
        blend.Set("_GhostTex", frame.Results.ResultColorBuffer);
        blend.Set("_GhostDepth", frame.Results.ResultDepthBuffer);
        blend.Set("_GhostAlpha", frame.ZrpCamera.GhostAlpha);
        blend.Set("_GhostTint", frame.ZrpCamera.GhostTintColor);
    }
}
