using InstructionsPlatform.Services.Tracking;
using InstructionsPlatform.Sets;
using ModelToolkit.Storage;

namespace InstructionsPlatform.Experience;

/// <summary>What the host wants of one launch of the instructions.</summary>
public class ZorvAppSettings
{
    public bool ConfigsFromResources { get; set; }
    public ScreenRefreshRate MaxRefreshRate { get; set; } = ScreenRefreshRate.Full;

    /// <summary>The host's scenes stay where they are; otherwise they go, and the one that was active comes back at the end.</summary>
    public bool LoadScenesAdditively { get; set; }
    public bool UnloadSceneOnExit { get; set; } = true;

    /// <summary>The device does not fall asleep while somebody builds, unless this says after what time.</summary>
    public TimeSpan? ScreenSleepTimeout { get; set; }
    public bool UseBrickRevisioning { get; set; } = true;
    public bool RestoreScreenOrientation { get; set; } = true;
    public bool EnableNPS { get; set; } = true;
    public bool EnableConflictingElements { get; set; } = true;
    public bool EnableAlignmentElements { get; set; } = true;

    /// <summary>Tells the name of a picture that is shown.</summary>
    public bool KeshInfoEnabled { get; set; }

    /// <summary>Unset, each sub-model's story decides.</summary>
    public bool? DisableBags { get; set; }
    public string StylingUrl { get; set; } = "";
    public CachePreferences CachePreferences { get; set; } = new();
    public AnimationsLoadingOverride AnimationsLoadingOverride { get; set; }

    /// <summary>Of the host, from where the instructions are opened.</summary>
    public TrackingScreen? ScreenState { get; set; } = new("Parent app", $"{Guid.NewGuid()}");

    /// <summary>With tools for those who make instructions.</summary>
    public bool IsForDevelopers { get; set; }
}
