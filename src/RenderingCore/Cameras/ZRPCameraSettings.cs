namespace RenderingCore.Cameras;

/// <summary>Chooses the passes by which a camera is drawn.</summary>
public enum ZRPCameraType
{
    /// <summary>The step's camera: the only one that keeps its picture.</summary>
    MainSceneCameraDP,
    MainSceneCameraSimple,
    EOPCamera,
    SnapshotCamera,
    /// <summary>The step's camera while it shows ordinary things too, such as a bag that opens.</summary>
    SimpleBypassCamera,
    EOPCameraSimple,
}

/// <summary>Whether a camera draws anew or shows its last picture again.</summary>
public enum ZRPCameraRenderMode { Generate, Reuse }

public enum TonemappingMode { None, ACES, Filmic, Lottes, Reinhard, Reinhard2, Uchimura, Uncharted2, Unreal }

/// <summary>How a picture that was drawn small is made large.</summary>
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
