namespace RenderingCore.Passes;

public enum RenderPassType
{
    Opaque,
    AmbientOcclusion,
    Transparent,
    Final,
    Tonemapping,
    Upscaling,
    GhostingGeometry,
    GhostingTransparent,
    GhostingAmbientOcclusion,
    GhostingBlend,
    Shadows,
    Bloom,
    SilhouetteGeometry,
}

/// <summary>One step on the way to a camera's picture. Each kind of camera has passes of its own, for as long as the pipeline lives.</summary>
public interface IRenderPass
{
    /// <summary>Draws, and returns the pictures that later passes go on with.</summary>
    TransientRenderPassData AddRenderPass(CameraFrame frame);
    RenderPassType GetPassType();
    bool IsEnabledAndSupported(CameraFrame frame);

    /// <summary>A keyword that all shaders see while the pass is enabled; empty for none.</summary>
    string GetPassShaderKeywordToggle() => "";
}
