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
    private SettingsLook look;

    public int Look => look.Value;
    public float renderScale { get; set => look.Set(ref field, value); } = 1;
}

public sealed class ZRPCameraTonemappingSettings
{
    private SettingsLook look;

    public int Look => look.Value;
    public TonemappingMode mode { get; set => look.Set(ref field, value); }
}

public sealed class ZRPCameraUpscalingSettings
{
    private SettingsLook look;

    public int Look => look.Value;
    public UpscalingMode mode { get; set => look.Set(ref field, value); } = UpscalingMode.None;
    public UpscalingQuality quality { get; set => look.Set(ref field, value); } = UpscalingQuality.Balanced;
    public UpscalingImageScalingMode imageScalingMode { get; set => look.Set(ref field, value); } = UpscalingImageScalingMode.Bilinear;
    public bool fsrOverrideSharpness { get; set => look.Set(ref field, value); }
    public float fsrOverrideSharpnessValue { get; set => look.Set(ref field, value); } = 0.97f;
}
