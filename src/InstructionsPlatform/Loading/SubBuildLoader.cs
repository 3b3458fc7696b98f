using Foundation.Logging;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using InstructionsLibrary.Reading;
using InstructionsPlatform.Sets;
using ModelToolkit.Queries;

namespace InstructionsPlatform.Loading;

/// <summary>A loaded path, from which a timeline is built.</summary>
/// <param name="BagMapping">The bag of each loaded brick, or null.</param>
/// <param name="Choices">The options for continuing the story after the path.</param>
public sealed record SubBuildAssetsAccessor(
    SubBuildDraft SubBuildDraft, IReadOnlyList<VisibilityRange> VisibilityRanges, IReadOnlyDictionary<Brick, Bag?> BagMapping,
    QbxfVersion BiQbxfVersion, StoryChoices? Choices, bool DisableBags)
{
    public bool IsOldVersion => BiQbxfVersion is { Major: < 6, Minor: < 6 };
    public bool HasPreferredFitting => BiQbxfVersion is { Major: 6, Minor: >= 1 } or { Major: > 6 };
}

/// <summary>Loads the bricks of a sub-model's paths.</summary>
public sealed class SubBuildLoader(SubModelInfo subModel, string skuId, GlobalDataAccessor globalData, BiLoadManagerOptions loading)
{
    /// <summary>The name that stands for the whole sub-model.</summary>
    public const string MODULAR_PATH_NAME = "modularPath";

    private BuildingExperience Experience => subModel.BuildingExperience;

    /// <inheritdoc cref="Load(SubBuild?, IReadOnlyList{VisibilityRange}, IProgress{float}?, CancellationToken)"/>
    public Task<SubBuildAssetsAccessor> LoadRootSubBuild(IProgress<float>? progress, CancellationToken cancellationToken) =>
        Load(subModel.BuildingInstruction?.RootSubBuild, subModel.BuildingInstruction?.VisibilityRanges ?? [], progress, cancellationToken);

    /// <inheritdoc cref="Load(SubBuild?, IReadOnlyList{VisibilityRange}, IProgress{float}?, CancellationToken)"/>
    /// <param name="pathName">The name of a path, or <see cref="MODULAR_PATH_NAME"/>.</param>
    public Task<SubBuildAssetsAccessor> LoadSubBuild(string pathName, IProgress<float>? progress, CancellationToken cancellationToken)
    {
        var subBuild = Find(subModel, pathName);
        var instruction = Experience.BuildingInstructions.Find(one => one.RootSubBuild == subBuild) ?? subModel.BuildingInstruction;
        return Load(subBuild, instruction?.VisibilityRanges ?? [], progress, cancellationToken);
    }

    /// <summary>
    /// Finds the sub-build of a path: in a file with a graph the root of its instruction, otherwise a sub-build of the first
    /// step.
    /// </summary>
    public static SubBuild? Find(SubModelInfo subModel, string pathName)
    {
        var root = subModel.BuildingInstruction?.RootSubBuild;
        if (pathName == MODULAR_PATH_NAME) return root;
        return PathParser.IsGraphValid(subModel)
            ? subModel.BuildingExperience.BuildingInstructions.Find(one => one.RootSubBuild.Name == pathName)?.RootSubBuild
            : root is { Steps.Count: > 0 } ? root.GetTopLevelSubBuild(pathName) : null;
    }

    /// <param name="progress">Reports changes, and 1 at the end.</param>
    /// <exception cref="PlatformLoadingException">The path does not exist.</exception>
    /// <exception cref="ModelToolkit.Assets.RequestOperatorException">A required part of the path could not be loaded.</exception>
    public async Task<SubBuildAssetsAccessor> Load(
        SubBuild? subBuild, IReadOnlyList<VisibilityRange> visibilityRanges, IProgress<float>? progress,
        CancellationToken cancellationToken)
    {
        if (subBuild is null)
        {
            ZEKOLogger.LogWarning(ZORVPlatformLogCategories.Loaders, "Problem loading steps for path");
            throw new PlatformLoadingException("SkuFailedPopup");
        }
        var draft = new SubBuildDraft(globalData.ZorvAssetProvider, subBuild, subModel.Paths.Find(path => path.Name == subBuild.Name));
        if (loading.EnableConflictingElements) draft.AddConflictingBricks(GetConflictingBricksForPath(subBuild));
        await draft.Load(Experience.GetBags(), $"{skuId}_{subModel.VxId}_", subModel.Revision, progress, cancellationToken);
        progress?.Report(1);
        var story = subModel.EnrichmentData;
        return new(draft, visibilityRanges, Experience.GetBrickBagMapping(draft.BricksMap.Keys), subModel.QbxfVersion,
            story?.StoryChoices.FirstOrDefault(), loading.DisableBags ?? story?.DisableBags ?? false);
    }

    /// <summary>Returns the look-alikes in the whole model for the path's bricks, without duplicates.</summary>
    private IEnumerable<Brick> GetConflictingBricksForPath(SubBuild subBuild)
    {
        if (globalData.AdditionalBrickData?.ConflictingElements.Current is not { } lookAlikes) return [];
        var byDesign = new Dictionary<string, Brick>();
        foreach (var brick in subModel.BuildingInstruction?.RootSubBuild.GetBricks() ?? []) byDesign.TryAdd(DesignOf(brick), brick);
        return subBuild.GetBricks().Select(DesignOf).Distinct()
            .SelectMany(design => lookAlikes.GetConflictingBricks(design) ?? [])
            .Select(lookAlike => byDesign.GetValueOrDefault(lookAlike.Id)).OfType<Brick>().Distinct();
    }

    private static string DesignOf(Brick brick) => brick.Design.Id.ToString(System.Globalization.CultureInfo.InvariantCulture);
}
