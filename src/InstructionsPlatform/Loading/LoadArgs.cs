using InstructionsPlatform.Experience;
using InstructionsPlatform.Sets;
using ModelToolkit.Providers;

namespace InstructionsPlatform.Loading;

/// <summary>Which set a launch shows, for whom, and from where it is loaded.</summary>
public sealed record LoadArgs
{
    public string SkuId { get; set; } = "";

    /// <summary>With <see cref="Revision"/>: one revision of one sub-model in place of the whole set.</summary>
    public string SubmodelVXID { get; set; } = "";
    public string Revision { get; set; } = "";
    public string FranchiseOverride { get; set; } = "";

    /// <summary>Whose progress is kept.</summary>
    public string ZekoUserGuid { get; set; } = $"{Guid.Empty}";
    public bool Continue { get; set; }

    /// <summary>Nothing is kept.</summary>
    public bool IgnoreProgress { get; set; }
    public bool NoGlimt { get; set; }
    public LoadMethod ConfigLoadMethod { get; set; } = LoadMethod.WEB;

    /// <summary>Of all that belongs to one set.</summary>
    public LoadMethod ModelLoadMethod { get; set; } = LoadMethod.WEB;

    /// <summary>Of the bricks.</summary>
    public LoadMethod ResourcesLoadMethod { get; set; } = LoadMethod.WEB;
    public ServiceBackend ServiceEnvironment { get; set; } = ServiceBackend.PRODUCTION;
    public WebBackend WebEnvironment { get; set; } = WebBackend.LIVE;

    /// <summary>As "en-us".</summary>
    public string Locale { get; set; } = "en-us";

    public string GetLanguage() => Locale.Length > 2 ? Locale[..2] : Locale;
}

/// <summary>How one launch loads: where from, for whom, and what of it.</summary>
public sealed record BiLoadManagerOptions
{
    public BiLoadManagerOptions() { }

    public BiLoadManagerOptions(LoadArgs args, ZorvAppSettings settings)
    {
        (ServiceEnvironment, WebEnvironment) = (args.ServiceEnvironment, args.WebEnvironment);
        (ConfigLoadMethod, ModelLoadMethod, ResourcesLoadMethod) = (args.ConfigLoadMethod, args.ModelLoadMethod, args.ResourcesLoadMethod);
        (Locale, Language) = (args.Locale, args.GetLanguage());
        (UseBrickRevisioning, ConfigsFromResources) = (settings.UseBrickRevisioning, settings.ConfigsFromResources);
        (EnableConflictingElements, EnableNPS, KeshInfoEnabled) = (settings.EnableConflictingElements, settings.EnableNPS, settings.KeshInfoEnabled);
        (DisableBags, StylingUrl, AnimationsLoadingOverride) = (settings.DisableBags, settings.StylingUrl, settings.AnimationsLoadingOverride);
        SaveToDisk = settings.CachePreferences.SaveToCache;
    }

    public ServiceBackend ServiceEnvironment { get; init; }
    public WebBackend WebEnvironment { get; init; }
    public LoadMethod ConfigLoadMethod { get; init; }
    public LoadMethod ModelLoadMethod { get; init; }
    public LoadMethod ResourcesLoadMethod { get; init; }
    public string Locale { get; init; } = "en-us";
    public string Language { get; init; } = "en";

    /// <summary>Bricks are asked for in the revisions that the instructions name.</summary>
    public bool UseBrickRevisioning { get; init; }

    /// <summary>The configuration comes with the program, whatever its load method.</summary>
    public bool ConfigsFromResources { get; init; }

    /// <summary>Look-alikes are loaded with a path.</summary>
    public bool EnableConflictingElements { get; init; }
    public bool EnableNPS { get; init; }
    public bool KeshInfoEnabled { get; init; }

    /// <summary>Unset, each sub-model's story decides.</summary>
    public bool? DisableBags { get; init; }

    /// <summary>A theme in place of every sub-model's own.</summary>
    public string StylingUrl { get; init; } = "";
    public AnimationsLoadingOverride AnimationsLoadingOverride { get; init; }

    /// <summary>What is downloaded can be shown offline later.</summary>
    public bool SaveToDisk { get; init; }
}
