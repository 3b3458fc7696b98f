using Engine;

namespace ModelToolkit.Rendering;

/// <summary>The layers on which a model and all around it are drawn. Their order decides their numbers.</summary>
public static class RenderConstants
{
    public static readonly RenderingLayer DEFAULT_LAYER = "Default";
    public static readonly RenderingLayer DEFAULT_TRANSPARENT_LAYER = "DefaultTransparent";
    public static readonly RenderingLayer DEFAULT_DP_LAYER = "DefaultDepthPeeling";
    public static readonly RenderingLayer BACKGROUND_LAYER = "Opaque";
    public static readonly RenderingLayer OPAQUE_LAYER = "Opaque";
    public static readonly RenderingLayer TRANSPARENT_LAYER = "TransparentBrick";
    public static readonly RenderingLayer SIMPLE_TRANSPARENT_LAYER = "TransparentSimple";
    public static readonly RenderingLayer STICKER_OPAQUE_LAYER = "StickerOpaque";
    public static readonly RenderingLayer STICKER_OPAQUE_SELECTION_LAYER = "StickerSelectedBrick0";
    public static readonly RenderingLayer GHOST_LAYER = "GhostBrick";
    public static readonly RenderingLayer ARROW_LAYER = "Arrows";
    public static readonly RenderingLayer LINE_LAYER = "Lines";
    public static readonly RenderingLayer OPAQUE_SELECTION_LAYER = "SelectedBrickO";
    public static readonly RenderingLayer TRANSPARENT_SELECTION_LAYER = "SelectedBrickT";
    public static readonly RenderingLayer EOP_UI_LAYER = "EopBakedUI";
    public static readonly RenderingLayer EOP_LAYER = "Eop";
    public static readonly RenderingLayer EOP_OPAQUE_LAYER = "Eop";
    public static readonly RenderingLayer EOP_TRANSPARENT_LAYER = "EopTransparent";
    public static readonly RenderingLayer ONBOARDING_LAYER = "OnboardingBkg";
    public static readonly RenderingLayer ONBOARDING_UI_LAYER = "Onboarding";
    public static readonly RenderingLayer SPECIAL_LAYER = "Special";
    public static readonly RenderingLayer SHADOW_BASE_LAYER = "ShadowBase";
    public static readonly RenderingLayer EOP_BACKGROUND_LAYER = "EopBkg";
    public static readonly RenderingLayer GHOST_TRANSPARENT_LAYER = "GhostTransparent";
    public static readonly RenderingLayer SNAPSHOT_LAYER = "Snapshot";
    public static readonly RenderingLayer SNAPSHOT_TRANSPARENT_LAYER = "SnapshotTransparent";
    public static readonly RenderingLayer INVISIBLE_LAYER = "INVISIBLE";
    public static readonly RenderingLayer SILHOUETTE_LAYER = "SilhouetteBrick";
    public static readonly RenderingLayer TOP_LINE_LAYER = "LinesNoDepth";
    public static readonly RenderingLayer TOP_BILLBOARD_LAYER = "BillboardNoDepth";
    public static readonly RenderingLayer UI_PARTICLE_LAYER = "UIParticleLayer";
    public static readonly RenderingLayer DEBUG_LAYER = "Debug";

    /// <summary>Degrees from which the main light falls.</summary>
    public const float PERSPECTIVE_MAIN_LIGHT_ROTATION = 30, ORTHOGRAPHIC_MAIN_LIGHT_ROTATION = 65;

    public const float DEFAULT_GHOST_ALPHA = 0.25f, DEFAULT_SILHOUETTE_ALPHA = 0.25f;

    [OutlivesRun("layers keep their numbers as long as the program runs")]
    private static RenderingLayers? _renderingLayers;

    /// <summary>Gives all layers their numbers, once for the whole run.</summary>
    public static void PrepareLayers()
    {
        if (_renderingLayers is not null) return;
        var layers = _renderingLayers = new();
        layers.Init();
        RenderingLayer.ForEachLayer(layer => layers.AddLayer(layer.name));
        layers.PrepareLayers();
        RenderingLayer.ForEachLayer(layer => layer.mask = layers.GetLayer(layer.name));
    }

    public static List<string> GetSupportedLayers()
    {
        PrepareLayers();
        return _renderingLayers!.GetSupportedLayers();
    }

    /// <summary>Of a layer that was made after the numbers were given out.</summary>
    internal static int NumberOf(string name) => _renderingLayers!.GetLayer(name);
}

/// <summary>Settings of the whole drawing.</summary>
public static class CoreRenderConfig
{
    static CoreRenderConfig() => StaticState.Cleared += static () => EnforceLandscapeRenderTargets = true;

    public static bool EnforceLandscapeRenderTargets { get; set; } = true;
}
