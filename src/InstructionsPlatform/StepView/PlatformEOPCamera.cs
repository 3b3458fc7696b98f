using Engine.ThreeD;
using ModelToolkit.Rendering;
using RenderingCore;
using RenderingCore.Cameras;
using RenderingCore.Passes;

namespace InstructionsPlatform.StepView;

/// <summary>Draws parts for lists into pictures, and only when it is asked to.</summary>
public sealed class PlatformEOPCamera : ZRPCamera
{
    private static readonly int layers = Layers.Mask(RenderConstants.EOP_OPAQUE_LAYER, RenderConstants.EOP_TRANSPARENT_LAYER);

    private bool hasTransparentBrick = true;

    public override bool ShouldRenderTransparent() => hasTransparentBrick;
    public override int GetLayerMaskOverride(PipelineSettings pipelineSettings, RenderPassType passType) => layers;
    public override bool SupportsResolutionReduction() => false;

    /// <param name="target">The same as before if there is none.</param>
    public void ImmediateRender(RenderTarget? target, bool hasTransparentBrick)
    {
        this.hasTransparentBrick = hasTransparentBrick;
        CameraType = hasTransparentBrick ? ZRPCameraType.EOPCamera : ZRPCameraType.EOPCameraSimple;
        if (target is not null) LocalCamera.Target = target;
        LocalCamera.DrawNow();
    }

    protected override void Enabled() => LocalCamera.On = false;
}
