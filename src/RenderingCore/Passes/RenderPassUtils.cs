using Foundation.Logging;
using RenderingCore.Settings;

namespace RenderingCore.Passes;

public static class RenderPassUtils
{
    public static List<IRenderPass>? CreateRenderPassList(ConfigurableRenderPassList? passList)
    {
        if (passList is not null) return [.. passList.RenderPasses.Select(CreateRenderPass)];
        ZEKOLogger.LogError("RenderingCore", "No camera configuration found!");
        return null;
    }

    public static IRenderPass CreateRenderPass(RenderPassType type) => type switch
    {
        RenderPassType.Opaque => new OpaqueRenderPass(),
        RenderPassType.AmbientOcclusion => new SSAOPass(),
        RenderPassType.Transparent => new TransparentRenderPass(),
        RenderPassType.Final => new FinalRenderPass(),
        RenderPassType.Tonemapping => new TonemappingPass(),
        RenderPassType.Upscaling => new UpscalingPass(),
        RenderPassType.GhostingGeometry => new GhostingOpaqueRenderPass(),
        RenderPassType.GhostingTransparent => new GhostTransparentRenderPass(),
        RenderPassType.GhostingAmbientOcclusion => new GhostSSAOPass(),
        RenderPassType.GhostingBlend => new GhostBlendRenderPass(),
        RenderPassType.Shadows => new ShadowPass(),
        RenderPassType.Bloom => new BloomRenderPass(),
        RenderPassType.SilhouetteGeometry => new SilhouetteRenderPass(),
        _ => throw new NotImplementedException($"Unable to create render pass {type}"),
    };
}
