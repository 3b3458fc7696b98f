using InstructionsPlatform.Sets;
using ModelToolkit.Providers;
using ModelToolkit.Settings;

namespace InstructionsPlatform.Loading;

/// <summary>The set that a launch shows, the user, and the source of the content.</summary>
public sealed record LoadArgs
{
    public string SkuId { get; set; } = "";

    /// <summary>Together with <see cref="Revision"/>, selects one revision of one sub-model instead of the whole set.</summary>
    public string SubmodelVXID { get; set; } = "";
    public string Revision { get; set; } = "";
    public string FranchiseOverride { get; set; } = "";

    /// <summary>The user whose progress is stored.</summary>
    public string ZekoUserGuid { get; set; } = $"{Guid.Empty}";
    public bool Continue { get; set; }

    /// <summary>Whether no progress is read or stored.</summary>
    public bool IgnoreProgress { get; set; }
    public bool NoGlimt { get; set; }
    public LoadMethod ConfigLoadMethod { get; set; } = LoadMethod.WEB;

    /// <summary>The load method for all content of a set.</summary>
    public LoadMethod ModelLoadMethod { get; set; } = LoadMethod.WEB;

    /// <summary>The load method for bricks.</summary>
    public LoadMethod ResourcesLoadMethod { get; set; } = LoadMethod.WEB;
    public ServiceBackend ServiceEnvironment { get; set; } = ServiceBackend.PRODUCTION;
    public WebBackend WebEnvironment { get; set; } = WebBackend.LIVE;

    /// <summary>The language in the form "en-us".</summary>
    public string Locale { get; set; } = "en-us";

    public string GetLanguage() => Locale.Length > 2 ? Locale[..2] : Locale;
}

/// <summary>How one launch loads its content: the sources, the user's language, and the optional parts.</summary>
public sealed record BiLoadManagerOptions
{
    public BiLoadManagerOptions() { }

    public BiLoadManagerOptions(LoadArgs args, ZorvAppSettings settings)
    {
        (ServiceEnvironment, WebEnvironment) = (args.ServiceEnvironment, args.WebEnvironment);
        (ConfigLoadMethod, ModelLoadMethod, ResourcesLoadMethod) = (args.ConfigLoadMethod, args.ModelLoadMethod, args.ResourcesLoadMethod);
        (Locale, Language) = (args.Locale, args.GetLanguage());
        (UseBrickRevisioning, ConfigsFromResources) = (settings.UseBrickRevisioning, settings.ConfigsFromResources);
        EnableConflictingElements = settings.EnableConflictingElements;
        EnableNPS = settings.EnableNPS;
        KeshInfoEnabled = settings.KeshInfoEnabled;
        DisableBags = settings.DisableBags;
        StylingUrl = settings.StylingUrl;
        AnimationsLoadingOverride = settings.AnimationsLoadingOverride;
        SaveToDisk = settings.CachePreferences.SaveToCache;
    }

    public ServiceBackend ServiceEnvironment { get; init; }
    public WebBackend WebEnvironment { get; init; }
    public LoadMethod ConfigLoadMethod { get; init; }
    public LoadMethod ModelLoadMethod { get; init; }
    public LoadMethod ResourcesLoadMethod { get; init; }
    public string Locale { get; init; } = "en-us";
    public string Language { get; init; } = "en";

    /// <summary>Whether bricks are requested in the revisions that the instructions name.</summary>
    public bool UseBrickRevisioning { get; init; }

    /// <summary>Whether the configuration is read from the packaged resources, whatever its load method is.</summary>
    public bool ConfigsFromResources { get; init; }

    /// <summary>Whether stories are read from the packaged resources, while all else comes as its load method says.</summary>
    public bool LoadEnrichmentFromResources { get; init; }

    /// <summary>Whether look-alikes of the bricks are loaded with a path.</summary>
    public bool EnableConflictingElements { get; init; }
    public bool EnableNPS { get; init; }
    public bool KeshInfoEnabled { get; init; }

    /// <summary>If it is not set, the story of each sub-model decides.</summary>
    public bool? DisableBags { get; init; }

    /// <summary>The address of a theme that replaces those of all sub-models.</summary>
    public string StylingUrl { get; init; } = "";
    public AnimationsLoadingOverride AnimationsLoadingOverride { get; init; }

    /// <summary>Whether downloaded content is stored for offline use.</summary>
    public bool SaveToDisk { get; init; }
}
