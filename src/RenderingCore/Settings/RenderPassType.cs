/*
 * Identifies render passes; their running order comes from each camera type's list in
 * PipelineSettings, not from declaration order.
 */
namespace RenderingCore.Settings;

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
