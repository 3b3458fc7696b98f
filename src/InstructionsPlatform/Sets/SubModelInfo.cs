using System.Text;
using Engine.Time;
using Foundation.Logging;
using InstructionsLibrary;
using InstructionsLibrary.Instructions;
using InstructionsLibrary.Reading;
using InstructionsPlatform.Utilities;
using ModelToolkit.Assets;

namespace InstructionsPlatform.Sets;

/// <summary>Forces or suppresses the animation of bricks flying into place; by default the sub-model's document decides.</summary>
public enum AnimationsLoadingOverride { NONE, FORCE_ANIMATIONS, DISABLE_ANIMATIONS }

/// <summary>The kind of picture that is shown for the model.</summary>
public enum ImageMode { Static, Dynamic }

/// <summary>
/// One of a set's building instructions. Its documents are read on first use and kept. Documents that were added by hand may be
/// missing or invalid, and are null then; the instruction file is required.
/// </summary>
public sealed class SubModelInfo : IDisposable
{
    private BuildingExperience? buildingExperience;
    private MiscDataSubmodel? miscData;
    private EnrichmentDataModel? enrichmentData;
    private QbxfVersion qbxfVersion;

    /// <summary>The unique id of the sub-model; letter case does not matter.</summary>
    public string VxId { get; set; } = "";
    public string Name { get; set; } = "";

    /// <summary>The position in the recipe, from 0.</summary>
    public int Index { get; set; }
    public string Revision { get; set; } = "";
    public string LastModifiedDate { get; set; } = "";
    public string Maturity { get; set; } = "";
    public string TargetPlatform { get; set; } = "";
    public List<PathData> Paths { get; set; } = [];

    public string QbxfUrl { get; set; } = "";
    public string? CoverUrl { get; set; }
    public string? StyledThemeUrl { get; set; }

    /// <summary>Whether the story belongs to the whole portfolio, which has its own address.</summary>
    public bool HasFullPortfolioEnrichment { get; set; }
    public string? FullPortfolioEnrichmentUrl { get; set; }

    /// <summary>The address of the film about the whole model.</summary>
    public string? AssemblyPathVideoUrl { get; set; }
    public string? AssemblyPathVideoCoverUrl { get; set; }
    public TextureAsset? AssemblyPathVideoCoverAsset { get; set; }

    public ImageMode ModelImageMode { get; set; }

    /// <summary>The kind of picture in the choice of paths.</summary>
    public ImageMode CYPImageMode { get; set; }
    public AnimationsLoadingOverride AnimationsLoadingOverride { get; set; }

    public XmlAsset? QbxfAsset { get; set; }
    public JsonAsset? ManifestAsset { get; set; }
    public JsonAsset? MiscDataAsset { get; set; }
    public JsonAsset? EnrichmentAsset { get; set; }
    public JsonAsset? StyledThemeAsset { get; set; }

    /// <inheritdoc cref="DeserializeBuildingExperience"/>
    public BuildingExperience BuildingExperience
    {
        get
        {
            if (buildingExperience is null) DeserializeBuildingExperience();
            return buildingExperience!;
        }
    }

    /// <summary>The version of the instruction file.</summary>
    public QbxfVersion QbxfVersion
    {
        get
        {
            _ = BuildingExperience;
            return qbxfVersion;
        }
    }

    public BuildingInstruction? BuildingInstruction => BuildingExperience.BuildingInstructions.FirstOrDefault();
    public MiscDataSubmodel? MiscData => miscData ??= Read(MiscDataAsset, nameof(MiscData), ReadMiscData);
    public EnrichmentDataModel? EnrichmentData =>
        enrichmentData ??= Read(EnrichmentAsset, nameof(EnrichmentData), static text => ContentJson.Read<EnrichmentDataModel>(text));

    /// <summary>Whether the sub-model ends with a film. It is known only after the documents have been read.</summary>
    public bool IsEoahEnabled => enrichmentData?.EndOnAHigh is { Enabled: true };

    /// <summary>Returns the closing instruction of the sub-model, or null.</summary>
    public BINode? GetEOAHBINode() => PathParser.IsGraphValid(this) ? BuildingExperience.Graph!.GetEOAHBINode() : null;

    /// <summary>Returns the step and the view that close the sub-model.</summary>
    public (Step? Step, EndOnHighView? View) GetEOAHViewAndStepInfo() =>
        PathParser.IsGraphValid(this) ? BuildingExperience.Graph!.GetEOAHViewAndStepInfo() : default;

    /// <inheritdoc cref="DeserializeBuildingExperience"/>
    public void DeserializeAllData()
    {
        _ = EnrichmentData;
        _ = MiscData;
        _ = BuildingExperience;
    }

    /// <exception cref="VersionException">The instruction file is too new or too old.</exception>
    /// <exception cref="FormatException">The instruction file cannot be read.</exception>
    public void DeserializeBuildingExperience()
    {
        try { Keep(ReadInstructions()); }
        catch (Exception error)
        {
            Explain(error);
            throw;
        }
    }

    /// <summary>Reads the instruction file in the background, because it is by far the largest document.</summary>
    /// <inheritdoc cref="DeserializeBuildingExperience"/>
    public async Task DeserializeBuildingExperienceAsync()
    {
        using var work = RealWork.Begin();
        try { Keep(await Task.Run(ReadInstructions)); }
        catch (Exception error)
        {
            Explain(error);
            throw;
        }
    }

    /// <summary>Applies the films that a story for the whole portfolio defines.</summary>
    public void HandleFullPortfolioEnrichments()
    {
        if (!HasFullPortfolioEnrichment || enrichmentData is not { } story) return;
        if (IsEoahEnabled)
        {
            AssemblyPathVideoUrl = story.EndOnAHigh!.VideoUrl;
            AssemblyPathVideoCoverUrl = story.EndOnAHigh.VideoCoverImage;
        }
        foreach (var path in Paths)
            if (story.Paths.SingleOrDefault(one => one.Name == path.Name)?.EndOnAHighVideo is { } video)
                (path.VideoUrlHls, path.VideoCoverUrl) = (video.Url, video.CoverImage);
    }

    public bool HasBricksAnimationsData() =>
        MiscData is { } data && StepsOf(data).Any(static step => step.BrickAnimationData is { Count: > 0 });

    public void Dispose()
    {
        foreach (var asset in new Asset?[] { QbxfAsset, ManifestAsset, EnrichmentAsset, MiscDataAsset, StyledThemeAsset })
            asset?.UnloadResources();
        QbxfAsset = null;
        ManifestAsset = null;
        EnrichmentAsset = null;
        MiscDataAsset = null;
        StyledThemeAsset = null;
        (buildingExperience, miscData, enrichmentData) = (null, null, null);
    }

    private (BuildingExperience, QbxfVersion) ReadInstructions()
    {
        using var file = new MemoryStream(Encoding.UTF8.GetBytes(QbxfAsset?.XmlText ?? ""));
        return (BuildingExperienceFactory.Create(file, out var version), new(version.Major, version.Minor));
    }

    private void Keep((BuildingExperience, QbxfVersion) read) => (buildingExperience, qbxfVersion) = read;

    private void Explain(Exception error) => ZEKOLogger.LogPopupAndWarningMessage(ModelSDKLogCategories.Generic,
        error is VersionException ? "QBXF version is not supported!" : $"Error parsing the QBXF for submodel '{Name}'\r\n{error.Message}");

    private MiscDataSubmodel ReadMiscData(string text)
    {
        var data = MiscDataSubmodel.Read(text, () => BuildingInstruction?.PersistentId);
        var isWanted = AnimationsLoadingOverride == AnimationsLoadingOverride.FORCE_ANIMATIONS
            || AnimationsLoadingOverride == AnimationsLoadingOverride.NONE && data.ShouldAnimateBricks;
        if (!isWanted)
            foreach (var step in StepsOf(data)) (step.BrickAnimationData, step.ShouldIgnoreStep) = (null, false);
        return data;
    }

    private static IEnumerable<MiscDataStep> StepsOf(MiscDataSubmodel data) =>
        data.BuildingInstructions.SelectMany(static instruction => instruction.Paths).SelectMany(static path => path.Steps);

    /// <summary>Returns null if the document is missing or cannot be read.</summary>
    private T? Read<T>(JsonAsset? asset, string what, Func<string, T?> read) where T : class
    {
        if (asset?.JsonText is not { } text || asset.IsFailed())
        {
            ZEKOLogger.LogDebug(ZORVPlatformLogCategories.SubModelInfo, $"{what} [Failed] - VXID: {VxId}, Json: {{{asset?.JsonText}}}");
            return null;
        }
        try
        {
            var data = read(text);
            ZEKOLogger.LogDebug(ZORVPlatformLogCategories.SubModelInfo, $"{what} [Successful] - VXID: {VxId}, Json: {{{text}}}");
            return data;
        }
        catch (Exception error)
        {
            ZEKOLogger.LogWarning(ZORVPlatformLogCategories.SubModelInfo, $"{what} JSON is invalid : {error}");
            return null;
        }
    }
}
