using Foundation.Logging;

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
        RenderPassType.Final => new FinalRenderPass(),
        _ => throw new NotImplementedException($"Unable to create render pass {type}"),
    };
}
