using RenderingCore.FrameData;
using RenderingCore.Settings;

namespace RenderingCore.Passes;

/// <summary>One step in drawing a camera's picture. Each type of camera has its own passes, which exist as long as the pipeline.</summary>
public interface IRenderPass
{
    /// <summary>Draws the pass, and returns the targets that later passes use.</summary>
    TransientRenderPassData AddRenderPass(CameraFrame frame);
    RenderPassType GetPassType();
    bool IsEnabledAndSupported(CameraFrame frame);

    /// <summary>A keyword that is defined in all shaders while the pass is enabled; empty for none.</summary>
    string GetPassShaderKeywordToggle() => "";
}
