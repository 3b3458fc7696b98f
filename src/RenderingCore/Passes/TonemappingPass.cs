using Engine.ThreeD;
using RenderingCore.FrameData;
using RenderingCore.Settings;
using RenderingCore.Shaders;

namespace RenderingCore.Passes;

/// <summary>Applies one of several well-known tone curves to a camera's picture.</summary>
public sealed class TonemappingPass : IRenderPass
{
    private readonly Dictionary<TonemappingMode, Material> curves = [];

    public RenderPassType GetPassType() => RenderPassType.Tonemapping;
    public bool IsEnabledAndSupported(CameraFrame frame) => ToneCurves.Of(frame.ZrpCamera.tonemapping.mode) is not null;

    public TransientRenderPassData AddRenderPass(CameraFrame frame)
    {
        var mode = frame.ZrpCamera.tonemapping.mode;
        if (!curves.TryGetValue(mode, out var curve)) curves[mode] = curve = new(ToneCurves.Of(mode)!);
        var result = frame.IntoNew("TonemappingResult");
        Painter.Cover(curve, frame.Results.ResultColorBuffer);
        return new() { ResultColorBuffer = result };
    }
}
