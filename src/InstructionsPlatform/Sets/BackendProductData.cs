namespace InstructionsPlatform.Sets;

/// <summary>The data of a product as provided by the content service.</summary>
public sealed class BackendProductData
{
    public string? Id { get; set; }
    public string? Title { get; set; }
    public int BrickCount { get; set; }
    public string? Description { get; set; }

    /// <summary>Whether the data were added locally instead of coming from the service.</summary>
    public bool LocalInjected { get; set; }
    public bool IsSpecialProduct { get; set; }
    public string? BoxImageUrl { get; set; }
    public string? ModelImageUrl { get; set; }
    public string? PrimaryImageGrownupsUrl { get; set; }
    public string[] Images { get; set; } = [];
    public bool HasPdf { get; set; }
    public bool HasZorv { get; set; }
    public bool HasCobuild { get; set; }
    public bool HasMissions { get; set; }
    public CobuildSubModel[] CobuildSubModels { get; set; } = [];
    public bool IsRetired { get; set; }
    public bool IsNew { get; set; }
    public bool IsComingSoon { get; set; }
    public string Language { get; set; } = "en-us";
    public string? ThemeId { get; set; }
    public string? LaunchDate { get; set; }
    public bool IsHistoricalProduct { get; set; }
    public bool Has3DProductModel { get; set; }
    public ProductAgeSuitability? Suitability { get; set; }
    public int InstructionsVersion { get; set; }
    public BackendProductBI[] InstructionFiles { get; set; } = [];
    public CompanionApp[] Applications { get; set; } = [];
}

/// <summary>The recommended age in years.</summary>
public sealed record ProductAgeSuitability(string? Description, int From, int To);

/// <summary>One instruction file, which may be part of a series.</summary>
public sealed record BackendProductBI(
    string? Id, string? FileUrl, string? CoverUrl, string? Title, string? Type, int? SequenceNo, int? SequenceCount,
    BackendPdfImages? BundleResponse);

/// <summary>The pages of a printed instruction as pictures.</summary>
public sealed record BackendPdfImages(int PageCount, string? BundleLinkPattern);

public sealed record CompanionApp(
    string? IconImageUrl, string? BackgroundImageUrl, string? ShortDescription, string? LinkPlaystore, string? LinkApplestore,
    string? Description, string? Name);

/// <summary>A sub-model that several people can build together.</summary>
public sealed record CobuildSubModel(string? Id, int MaxBuilders, string? Revision);

/// <summary>The instruction files and apps of a product without its other data.</summary>
public sealed record BackendProductDetailsData(BackendProductDetailsBIData? BuildingInstructions, CompanionApp[]? Applications);

public sealed record BackendProductDetailsBIData(int InstructionsVersion, BackendProductBI[]? InstructionFiles);
