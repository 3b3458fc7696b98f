using Engine.Storage;
using Foundation.Logging;
using InstructionsPlatform.Loading.Content;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Utilities;
using ModelToolkit.Assets;
using ModelToolkit.Drafts;
using ModelToolkit.Queries;

namespace InstructionsPlatform.Loading;

/// <summary>A loaded set, which also gives access to all further content of it.</summary>
public sealed class SkuAssetAccessor(SkuInfo skuInfo, GlobalDataAccessor globalData, BiLoadManagerOptions loading)
{
    public SkuInfo SkuInfo => skuInfo;
    public ZorvAssetProvider AssetProvider => globalData.ZorvAssetProvider;
    public DependencyGraph? DependencyGraph => skuInfo.DependencyGraph;

    private IEnumerable<EnrichmentDataModel> Stories =>
        skuInfo.SubModels.Select(static one => one.EnrichmentData).OfType<EnrichmentDataModel>();

    public SubBuildLoader GetSubBuildLoader(SubModelInfo subModel) => new(subModel, skuInfo.Id, globalData, loading);

    /// <summary>Returns the loader for the sub-model with this id, or for the first one if there is none.</summary>
    public SubBuildLoader GetSubBuildLoader(string subModelId) => GetSubBuildLoader(
        skuInfo.SubModels.FirstOrDefault(one => one.VxId.Equals(subModelId, StringComparison.OrdinalIgnoreCase))
            ?? skuInfo.SubModels.First());

    /// <summary>Loads the bricks that are not in any bag.</summary>
    public async Task<List<BrickInfo>> GetLooseBricks(SubModelInfo subModel, CancellationToken cancellationToken)
    {
        List<BrickInfo> loose = [.. subModel.BuildingExperience.Bags.Loose.Bricks.Where(static brick => !brick.IsStickerBrick())
            .Select(brick => new BrickInfo(brick, new(AssetProvider, brick)))];
        await Downloads.Load([.. loose.Select(static info => info.Draft)], null, cancellationToken);
        return loose;
    }

    /// <summary>Returns null if the service has no data about the product.</summary>
    public async Task<BackendProductData?> GetProductData(CancellationToken cancellationToken)
    {
        var asset = AssetProvider.GetProductDataAsset(skuInfo.Id);
        return await Try("product Data", asset, cancellationToken) ? ContentJson.Read<BackendProductData>(asset?.JsonText) : null;
    }

    /// <summary>Loads the picture on the set's box. Returns null if that fails.</summary>
    /// <exception cref="InvalidOperationException">There are no data about the product.</exception>
    public async Task<TextureAsset?> GetBoxImage(int width, CancellationToken cancellationToken)
    {
        var product = await GetProductData(cancellationToken)
            ?? throw new InvalidOperationException($"Failed to get product data for box image for sku: {skuInfo.Id}");
        var image = AssetProvider.BoxImageTextureAsset(product.BoxImageUrl ?? "", skuInfo.Id, width);
        return await Try("box image", image, cancellationToken) ? image as TextureAsset : null;
    }

    // The pictures are loaded only to be in the disk cache later. A picture that fails does not prevent building.

    public Task SavePathCovers(IEnumerable<SubModelInfo> subModels, IProgress<float>? progress, CancellationToken cancellationToken)
    {
        var covers = subModels.SelectMany(one =>
            one.Paths.Select(path => AssetProvider.TextureCoverAsset(one.Name, path.Name, path.CoverUrl ?? "", skuInfo.Id)));
        return Save(covers.Where(IsNew), progress, cancellationToken);
    }

    public Task SaveSubModelCovers(IEnumerable<SubModelInfo> subModels, IProgress<float>? progress,
        CancellationToken cancellationToken) => Save(
        subModels.Where(static one => !string.IsNullOrEmpty(one.CoverUrl))
            .Select(one => AssetProvider.TextureSubModelCoverAsset(one.Name, one.CoverUrl!, skuInfo.Id)),
        progress, cancellationToken);

    public Task SaveAllSubModelCovers(IProgress<float>? progress, CancellationToken cancellationToken) =>
        SaveSubModelCovers(skuInfo.SubModels, progress, cancellationToken);

    /// <summary>Stores the covers of the films and the pictures of the themes in the disk cache.</summary>
    public async Task SaveAdditionalTextures(IProgress<float>? progress, CancellationToken cancellationToken)
    {
        foreach (var subModel in skuInfo.SubModels)
        {
            foreach (var path in subModel.Paths)
                path.VideoCoverAsset = AssetProvider.PathVideoTextureCoverAsset(subModel.VxId, path.Name, path.VideoCoverUrl,
                    skuInfo.Id) as TextureAsset;
            if (!string.IsNullOrEmpty(subModel.AssemblyPathVideoCoverUrl))
                subModel.AssemblyPathVideoCoverAsset = AssetProvider.PathVideoTextureAsset(subModel.VxId,
                    subModel.AssemblyPathVideoCoverUrl, skuInfo.Id) as TextureAsset;
        }
        await Save(skuInfo.SubModels.SelectMany(static one => one.Paths).Select(static path => path.VideoCoverAsset), progress,
            cancellationToken);
        await Save(skuInfo.SubModels.Select(static one => one.AssemblyPathVideoCoverAsset), progress, cancellationToken);
        var themes = skuInfo.SubModels.Select(static one => one.StyledThemeAsset?.JsonText)
            .Where(static text => !string.IsNullOrEmpty(text)).Select(static text => FranchiseData.FromJson(text!));
        await Save(themes.SelectMany(PicturesOf).Distinct().Select(AssetProvider.FranchiseTextureAsset), progress, cancellationToken);
    }

    /// <summary>Loads all that the stories show from web addresses. What cannot be loaded is left out.</summary>
    public Task LoadStoryPictures(CancellationToken cancellationToken) =>
        Task.WhenAll(LoadStoryData(cancellationToken), DownloadChoiceMomentAssets(null, cancellationToken));

    /// <summary>Stores those pictures of the choices in the disk cache that are at web addresses; the others are packaged.</summary>
    public Task DownloadChoiceMomentAssets(IProgress<float>? progress, CancellationToken cancellationToken)
    {
        var addresses = Stories.SelectMany(static story => story.StoryChoices)
            .SelectMany(static choice => choice.Choices.Select(static one => one.ImageUrl).Prepend(choice.BackgroundImageUrl))
            .OfType<string>().Where(static address => address.HasUrlPrefix());
        return Downloads.Store(addresses.Select(AssetProvider.ChoiceTextureAsset), progress, cancellationToken);
    }

    /// <summary>Loads the backgrounds and the music of the stories, with the names that the stories use for them.</summary>
    public async Task<List<(string Name, Asset Asset)>> LoadEnrichmentAssets(IProgress<float>? progress,
        CancellationToken cancellationToken)
    {
        var found = new List<(string Name, Asset Asset)>();
        foreach (var configuration in Stories.Select(static story => story.Configuration).OfType<EnrichmentConfiguration>())
        {
            if (configuration.ColorTheme?.CypBackgroundImageName is { Length: > 0 } picture)
                Add(picture, AssetProvider.SkuTextureAsset(picture, skuInfo.Id));
            if (configuration.AmbientMusic is { Length: > 0 } music) Add(music, AssetProvider.AudioAsset(music));
        }
        await Downloads.Load([.. found.Select(static one => one.Asset)], progress, cancellationToken);
        return found;

        void Add(string name, Asset? asset)
        {
            if (asset is not null) found.Add((name, asset.WithSaveToDisk(true)));
        }
    }

    /// <summary>Stores those pictures of all stories in the disk cache that are at web addresses, and loads the stories' themes.</summary>
    public Task LoadStoryData(CancellationToken cancellationToken) => Task.WhenAll(Stories.SelectMany(static story => story.Paths)
        .Select(path => new PathStoryDraft(path, skuInfo.Id, AssetProvider).Load(cancellationToken)));

    private static IEnumerable<string> PicturesOf(FranchiseData theme) =>
        new[] { theme.CypBackgroundTexture, theme.HoymBackgroundTexture, theme.BackgroundTexture, theme.SliderHandleTexture,
            theme.ProgressBarTexture }
            .Select(static picture => picture?.ImageUrl).OfType<string>().Where(static address => address != "");

    private static bool IsNew(Asset? asset) =>
        asset is TextureAsset picture
            && (picture.Args.FullUrl.StartsWith(Folders.Packaged, StringComparison.Ordinal) || picture.GetTextureCheckCache() is null);

    private static Task Save(IEnumerable<Asset?> pictures, IProgress<float>? progress, CancellationToken cancellationToken)
    {
        Asset[] wanted = [.. pictures.OfType<Asset>()];
        foreach (var picture in wanted) picture.WithSaveToDisk(true).Optional = true;
        return Downloads.Load(wanted, progress, cancellationToken);
    }

    private async Task<bool> Try(string what, Asset? asset, CancellationToken cancellationToken)
    {
        try
        {
            await Downloads.Load(asset, cancellationToken);
            return asset is not null && asset.IsComplete();
        }
        catch (OperationCanceledException) { return false; }
        catch (Exception error)
        {
            ZEKOLogger.LogWarning(ZORVPlatformLogCategories.AssetAccessor, $"Failed to download {what} {skuInfo.Id}: {error.Message}");
            return false;
        }
    }
}
