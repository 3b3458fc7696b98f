using Foundation.Logging;

namespace ModelToolkit.Settings;

/// <summary>Switches of the program.</summary>
public sealed class AppConfig
{
    public bool forceOfflineSkuAssets { get; set; }
    public bool interruptProgressOnFail { get; set; } = true;
    public bool useBrickRevisioning { get; set; } = true;
    public bool standaloneMode { get; set; } = true;
    public bool hasChoosePath { get; set; } = true;

    /// <summary>Megabytes; 0 takes the device's.</summary>
    public int overrideMemorySize { get; set; }
    public ZEKOLogger.LogCategory logTarget { get; set; } = ZEKOLogger.LogCategory.Info;
}
