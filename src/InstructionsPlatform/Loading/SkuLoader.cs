using Foundation.Logging;
using InstructionsPlatform.Loading.Content;
using InstructionsPlatform.Sets;
using ModelToolkit.Assets;

namespace InstructionsPlatform.Loading;

/// <summary>Selects what to load: the whole set, some of its sub-models, or one revision of one sub-model.</summary>
public sealed record SkuLoaderOptions(string SkuId)
{
    public string SubmodelVXID { get; init; } = "";

    /// <summary>If it is not empty, only <see cref="SubmodelVXID"/> is loaded, in this revision.</summary>
    public string Revision { get; init; } = "";

    /// <summary>The sub-models to load, with their revisions; an empty list stands for all.</summary>
    public IReadOnlyList<(string ModelId, string Revision)> SubModelsFilter { get; init; } = [];
}

/// <summary>
/// Loads a set: first its recipe, then the documents that the recipe names. The loader owns the loaded assets and disposes them.
/// </summary>
public sealed class SkuLoader(SkuLoaderOptions options, GlobalDataAccessor globalData, BiLoadManagerOptions loading) : IDisposable
{
    private const int NoContent = 204;

    private readonly List<SkuInfo> loadedSkus = [];

    /// <param name="progress">Reports changes, and 1 at the end.</param>
    /// <exception cref="PlatformLoadingException">The set does not exist.</exception>
    /// <exception cref="RequestOperatorException">A required part of the set could not be loaded.</exception>
    /// <inheritdoc cref="SubModelInfo.DeserializeBuildingExperience"/>
    public async Task<SkuAssetAccessor> Load(IProgress<float>? progress, CancellationToken cancellationToken)
    {
        AssetSizeMonitor.Reset();
        var provider = globalData.ZorvAssetProvider;
        var draft = new SkuDraft(await LoadRecipe(provider, cancellationToken), options.SkuId, provider, loading);
        var skuInfo = new SkuInfo
        {
            Id = options.SkuId,
            SubModels = draft.SubModels,
            IsFourPlus = draft.IsYoungBuilder,
            Suitability = draft.Suitability,
            DependencyGraphAsset = draft.DependencyGraphAsset,
        };
        try
        {
            await Downloads.Load(draft.Assets, progress, cancellationToken);
            provider.Manifest?.ClearManifestMap();
            foreach (var subModel in draft.SubModels)
            {
                if (subModel.ManifestAsset is { } manifest) provider.Manifest?.LoadSessionAdditive(manifest);
                await subModel.DeserializeBuildingExperienceAsync();
                cancellationToken.ThrowIfCancellationRequested();
                Complete(subModel);
            }
            skuInfo.DeserializeAllData();
        }
        catch
        {
            skuInfo.Dispose();
            throw;
        }
        loadedSkus.Add(skuInfo);
        progress?.Report(1);
        return new(skuInfo, globalData, loading);
    }

    public void Dispose()
    {
        foreach (var skuInfo in loadedSkus) skuInfo.Dispose();
        loadedSkus.Clear();
    }

    private async Task<string?> LoadRecipe(ZorvAssetProvider provider, CancellationToken cancellationToken)
    {
        var recipe = options.Revision != "" ? provider.SpecificBIRecipeAsset(options.SkuId, options.SubmodelVXID, options.Revision)
            : options.SubModelsFilter.Count > 0 ? provider.BatchSpecificBIRecipeAsset(options.SkuId, options.SubModelsFilter)
            : provider.SkuRecipeAsset(options.SkuId);
        try { await Downloads.Load(recipe, cancellationToken); }
        catch (RequestOperatorException) when (recipe is { responseCode: NoContent })
        {
            ZEKOLogger.LogError(ZORVPlatformLogCategories.Loaders, "The SKU does not exist");
            throw PlatformLoadingException.SkuDoesNotExistException();
        }
        return (recipe as JsonAsset)?.JsonText;
    }

    /// <summary>Adds the data that only the instruction file contains.</summary>
    private static void Complete(SubModelInfo subModel)
    {
        foreach (var instruction in subModel.BuildingExperience.BuildingInstructions)
            instruction.RootSubBuild.PersistentId = instruction.PersistentId;
        PathParser.PopulatePaths(subModel);
        if (PathParser.IsGraphValid(subModel)) subModel.ModelImageMode = subModel.CYPImageMode = ImageMode.Dynamic;
    }
}
