using System.Numerics;
using Engine.ThreeD;
using Foundation.Logging;
using ModelToolkit.Rendering;

namespace RenderingCore.Settings;

public enum TransparencyRenderingMode { Simple, DepthPeeling }

/// <summary>The side length of the shadow map in pixels.</summary>
public enum ShadowAtlasSize { _256 = 256, _512 = 512, _1024 = 1024, _2048 = 2048, _4096 = 4096 }
public enum ShadowFilter { PCF2x2, PCF3x3, PCF5x5, PCF7x7 }

/// <summary>Lengths are in centimetres.</summary>
public sealed record SSAOParameters
{
    public float Strength { get; init; } = 0.8f;
    public float Radius { get; init; } = 0.5f;
}

/// <summary>
/// With several cascades, the shadows nearest to the viewer are finer. For a model that is seen as a whole, a single one is just as good
/// and faster.
/// </summary>
public sealed record ShadowParameters
{
    /// <summary>The distance from the viewer up to which shadows are visible, in centimetres: farther than any model is shown.</summary>
    public float MaxDistance { get; init; } = 1000;

    /// <summary>The last part of that distance, in which shadows fade out.</summary>
    public float DistanceFade { get; init; } = 0.1f;

    /// <summary>The outer part of a cascade, in which it blends into the next one.</summary>
    public float CascadeFade { get; init; } = 0.1f;
    public ShadowAtlasSize AtlasSize { get; init; } = ShadowAtlasSize._1024;
    public ShadowFilter Filter { get; init; } = ShadowFilter.PCF2x2;
    public int CascadeCount { get; init; } = 1;

    /// <summary>The ends of the first cascades, relative to the distance from the model's front to its back.</summary>
    public float CascadeRatio1 { get; init; } = 0.1f;
    public float CascadeRatio2 { get; init; } = 0.25f;
    public float CascadeRatio3 { get; init; } = 0.5f;
    public Vector3 CascadeRatios => new(CascadeRatio1, CascadeRatio2, CascadeRatio3);
}

/// <summary>The passes for one type of camera, in their order.</summary>
public sealed record ConfigurableRenderPassList(ZRPCameraType CameraType, params RenderPassType[] RenderPasses);

/// <summary>The layers that a pass draws, unless the camera overrides them.</summary>
public sealed record RenderPassMaskingSettings(RenderPassType Type, int LayerMask);

/// <summary>The settings that apply to everything that the pipeline draws.</summary>
public sealed record PipelineSettings
{
    /// <summary>The number of pictures that are averaged for a still view.</summary>
    public const int PicturesOfStillView = 16;

    // The layers of hidden bricks, and of content for other cameras.
    private static readonly int apart = Layers.Mask(RenderConstants.INVISIBLE_LAYER, RenderConstants.SILHOUETTE_LAYER,
        RenderConstants.EOP_LAYER,
        RenderConstants.EOP_TRANSPARENT_LAYER, RenderConstants.SNAPSHOT_LAYER, RenderConstants.SNAPSHOT_TRANSPARENT_LAYER, Layers.Ui);

    public bool AutomaticQualityAdjustments { get; init; } = true;
    public bool ForceUltraQualityInEditor { get; init; } = true;
    public bool RenderOnlyStandardShader { get; init; }
    public TransparencyRenderingMode TransparencyRenderingMode { get; init; } = TransparencyRenderingMode.DepthPeeling;
    public float GlobalSpecularPower { get; init; } = 1;
    public SSAOParameters SSAOParameters { get; init; } = new();

    /// <summary>
    /// The same for orthographic pictures. They show parts, whose only corners are those around their knobs.
    /// </summary>
    public SSAOParameters SSAOParametersOfParts { get; init; } = new() { Strength = 0.35f, Radius = 0.16f };
    public ShadowParameters ShadowParameters { get; init; } = new();

    public IReadOnlyList<RenderPassMaskingSettings> RenderPassSettings { get; init; } =
        [new(RenderPassType.Opaque, ~apart), new(RenderPassType.Transparent, ~apart)];

    /// <summary>The step's camera ends with the final pass, which alone can show the kept picture again.</summary>
    public IReadOnlyList<ConfigurableRenderPassList> RenderPassCameraConfigurations { get; init; } =
    [
        new(ZRPCameraType.MainSceneCameraDP, RenderPassType.Shadows, RenderPassType.Opaque, RenderPassType.AmbientOcclusion,
            RenderPassType.Transparent,
            RenderPassType.GhostingGeometry, RenderPassType.GhostingAmbientOcclusion, RenderPassType.GhostingTransparent,
            RenderPassType.GhostingBlend,
            RenderPassType.SilhouetteGeometry, RenderPassType.Bloom, RenderPassType.Tonemapping, RenderPassType.Upscaling,
            RenderPassType.Final),
        new(ZRPCameraType.MainSceneCameraSimple, RenderPassType.Opaque, RenderPassType.Transparent, RenderPassType.Final),
        new(ZRPCameraType.EOPCamera, RenderPassType.Opaque, RenderPassType.Transparent, RenderPassType.Final),
        new(ZRPCameraType.SnapshotCamera, RenderPassType.Opaque, RenderPassType.AmbientOcclusion, RenderPassType.Transparent,
            RenderPassType.Final),
        new(ZRPCameraType.SimpleBypassCamera, RenderPassType.Opaque, RenderPassType.Final),
        new(ZRPCameraType.EOPCameraSimple, RenderPassType.Opaque, RenderPassType.Final),
    ];

    /// <summary>Returns the layers of a pass; all layers if none are set for it.</summary>
    public int GetLayerMaskOverride(RenderPassType type)
    {
        foreach (var one in RenderPassSettings)
            if (one.Type == type) return one.LayerMask;
        return Layers.All;
    }

    /// <summary>Logs missing settings.</summary>
    public void OnValidate()
    {
        if (RenderPassSettings.Count == 0) ZEKOLogger.LogWarning("RenderingCore", "[ZRP] Render pass masking settings empty!");
        if (RenderPassCameraConfigurations.Count == 0)
            ZEKOLogger.LogError("RenderingCore", "[ZRP] Render pass camera configurations empty!");
        foreach (var type in Enum.GetValues<ZRPCameraType>())
            if (RenderPassCameraConfigurations.All(one => one.CameraType != type))
                ZEKOLogger.LogWarning("RenderingCore",
                    $"[ZRP] Camera type {type} is missing its configuration! It will use the MainSceneCameraDP config by default");
    }
}
