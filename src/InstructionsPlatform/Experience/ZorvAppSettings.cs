using InstructionsPlatform.Sets;
using ModelToolkit.Storage;

namespace InstructionsPlatform.Experience;

/// <summary>What the host wants of one launch of the instructions.</summary>
public class ZorvAppSettings
{
    public bool UseBrickRevisioning { get; set; } = true;
    public bool ConfigsFromResources { get; set; }
    public bool EnableNPS { get; set; } = true;
    public bool EnableConflictingElements { get; set; } = true;

    /// <summary>Tells the name of a picture that is shown.</summary>
    public bool KeshInfoEnabled { get; set; }

    /// <summary>Unset, each sub-model's story decides.</summary>
    public bool? DisableBags { get; set; }
    public string StylingUrl { get; set; } = "";
    public CachePreferences CachePreferences { get; set; } = new();
    public AnimationsLoadingOverride AnimationsLoadingOverride { get; set; }
}
