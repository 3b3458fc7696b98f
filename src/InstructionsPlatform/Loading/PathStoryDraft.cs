using InstructionsPlatform.Loading.Content;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Utilities;
using ModelToolkit.Assets;
using ModelToolkit.Providers;

namespace InstructionsPlatform.Loading;

/// <summary>
/// Downloads the pictures and themes of a path's story. Afterwards each item refers to its picture by the key in the disk cache.
/// Content that cannot be loaded is left out.
/// </summary>
internal sealed class PathStoryDraft(StoryData story, string setId, ZorvAssetProvider provider)
{
    public async Task Load(CancellationToken cancellationToken)
    {
        var (pictures, themes) = (new List<Asset>(), new List<(JsonAsset Asset, StoryItemData Item)>());
        foreach (var item in story.Story)
        {
            if (item.StylingUrl != "" && provider.StyledThemeAsset(item.StylingUrl) is JsonAsset theme) themes.Add((theme, item));
            if (item is ImageMediaData image) image.Cover = Ask(image.Cover);
            if (item is VideoMediaData video) video.Cover = Ask(video.Cover);
            foreach (var button in item.Augmentations.OfType<StoryItemAugmentationPopup>().SelectMany(static popup => popup.Buttons))
                if (button.BackgroundImageReference is { Url: { } address } background) background.Url = Ask(address);
        }
        Asset[] wanted = [.. pictures, .. themes.Select(static theme => theme.Asset)];
        foreach (var asset in wanted) asset.Optional = true;
        await Downloads.Load(wanted, null, cancellationToken);

        foreach (var (asset, item) in themes)
            if (asset.IsComplete() && asset.JsonText is { } json) item.FranchiseData = FranchiseData.FromJson(json);
        foreach (var asset in wanted) asset.UnloadResources(); // the pictures stay in the disk cache
        await LoadBackgrounds(themes.Select(static theme => theme.Item.FranchiseData?.BackgroundTexture?.ImageUrl), cancellationToken);

        string Ask(string address)
        {
            if (address == "" || provider.StoryAsset(address, setId,
                address.HasUrlPrefix() ? LoadMethod.WEB : provider.RecipesMethod) is not { } picture) return address;
            pictures.Add(picture);
            return picture.Args.FullUrl;
        }
    }

    private Task LoadBackgrounds(IEnumerable<string?> addresses, CancellationToken cancellationToken)
    {
        Asset[] backgrounds = [.. addresses.Where(static address => !string.IsNullOrEmpty(address))
            .Select(address => provider.FranchiseTextureAsset(address!)).OfType<Asset>()];
        foreach (var background in backgrounds) background.Optional = true;
        return Downloads.Load(backgrounds, null, cancellationToken);
    }
}
