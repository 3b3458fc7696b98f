using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Tracking;
using ModelToolkit.Storage;

namespace InstructionsPlatform.Loading;

/// <summary>The host's settings for one launch of the instructions.</summary>
public class ZorvAppSettings
{
    public bool ConfigsFromResources { get; set; }
    public ScreenRefreshRate MaxRefreshRate { get; set; } = ScreenRefreshRate.Full;

    /// <summary>
    /// Whether the host's scenes stay loaded. Otherwise they are unloaded, and the one that was active is loaded again at the
    /// end.
    /// </summary>
    public bool LoadScenesAdditively { get; set; }
    public bool UnloadSceneOnExit { get; set; } = true;

    /// <summary>
    /// The time without a touch after which the device may sleep; if it is not set, the device stays awake during building.
    /// </summary>
    public TimeSpan? ScreenSleepTimeout { get; set; }
    public bool UseBrickRevisioning { get; set; } = true;
    public bool RestoreScreenOrientation { get; set; } = true;

    /// <summary>
    /// Whether the visit draws with a new pipeline. Otherwise it uses that of the host if it is a
    /// <see cref="RenderingCore.ZekoRenderPipeline"/>; no other could hide the bricks of later steps.
    /// </summary>
    public bool SetDefaultRenderPipelineAsset { get; set; } = true;
    public bool EnableNPS { get; set; } = true;
    public bool EnableConflictingElements { get; set; } = true;
    public bool EnableAlignmentElements { get; set; } = true;

    /// <summary>Whether the name of the shown picture is displayed.</summary>
    public bool KeshInfoEnabled { get; set; }

    /// <summary>If it is not set, the story of each sub-model decides.</summary>
    public bool? DisableBags { get; set; }
    public string StylingUrl { get; set; } = "";
    public CachePreferences CachePreferences { get; set; } = new();
    public AnimationsLoadingOverride AnimationsLoadingOverride { get; set; }

    /// <summary>The host's screen from which the instructions are opened.</summary>
    public TrackingScreen? ScreenState { get; set; } = new("Parent app", $"{Guid.NewGuid()}");

    /// <summary>The mildest lines that the instructions log.</summary>
    public ZEKOLogger.LogCategory LogLevel { get; set; } = ZEKOLogger.LogCategory.Error;

    /// <summary>Whether the tools for makers of instructions are available.</summary>
    public bool IsForDevelopers { get; set; }
}
