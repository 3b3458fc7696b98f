namespace RenderingCore.Settings;

/// <summary>Selects the passes with which a camera is drawn.</summary>
public enum ZRPCameraType
{
    /// <summary>The step's camera: the only one whose picture is kept.</summary>
    MainSceneCameraDP,
    MainSceneCameraSimple,
    EOPCamera,
    SnapshotCamera,
    /// <summary>The step's camera while it also shows ordinary objects, such as a bag that opens.</summary>
    SimpleBypassCamera,
    EOPCameraSimple,
}

/// <summary>Whether a camera draws a new picture or shows its last one again.</summary>
public enum ZRPCameraRenderMode { Generate, Reuse }

public enum TonemappingMode { None, ACES, Filmic, Lottes, Reinhard, Reinhard2, Uchimura, Uncharted2, Unreal }

/// <summary>The method for enlarging a picture that was drawn at a reduced size.</summary>
public enum UpscalingMode { None = 1, ImageScaling, FSR, FSR2 }
public enum UpscalingQuality { UltraQuality, Quality, Balanced, Performance, UltraPerformance }
public enum UpscalingImageScalingMode { Nearest, Bilinear, Lanczos }

public sealed class ZRPCameraRenderingSettings
{
    public float renderScale { get; set; } = 1;
}

public sealed class ZRPCameraTonemappingSettings
{
    public TonemappingMode mode { get; set; }
}

public sealed class ZRPCameraUpscalingSettings
{
    public UpscalingMode mode { get; set; } = UpscalingMode.None;
    public UpscalingQuality quality { get; set; } = UpscalingQuality.Balanced;
    public UpscalingImageScalingMode imageScalingMode { get; set; } = UpscalingImageScalingMode.Bilinear;
    public bool fsrOverrideSharpness { get; set; }
    public float fsrOverrideSharpnessValue { get; set; } = 0.97f;
}
