using Engine.ThreeD;
using ModelToolkit.Rendering;
using RenderingCore.Cameras;
using RenderingCore.Settings;

namespace InstructionsPlatform.StepView;

/// <summary>Draws pictures of parts for lists. It draws only on request.</summary>
public sealed class PlatformEOPCamera : ZRPCamera
{
    private static readonly int layers = Layers.Mask(RenderConstants.EOP_OPAQUE_LAYER, RenderConstants.EOP_TRANSPARENT_LAYER);

    private bool hasTransparentBrick = true;

    public override bool ShouldRenderTransparent() => hasTransparentBrick;
    public override int GetLayerMaskOverride(PipelineSettings pipelineSettings, RenderPassType passType) => layers;
    public override bool SupportsResolutionReduction() => false;

    /// <param name="target">The target; null keeps the previous one.</param>
    public void ImmediateRender(RenderTarget? target, bool hasTransparentBrick)
    {
        this.hasTransparentBrick = hasTransparentBrick;
        CameraType = hasTransparentBrick ? ZRPCameraType.EOPCamera : ZRPCameraType.EOPCameraSimple;
        if (target is not null) LocalCamera.Target = target;
        LocalCamera.DrawNow();
    }

    protected override void Enabled() => LocalCamera.On = false;
}
