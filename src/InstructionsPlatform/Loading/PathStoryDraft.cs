using Foundation.Logging;
using InstructionsPlatform.Loading.Content;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Utilities;
using ModelToolkit.Assets;
using ModelToolkit.Providers;
using Newtonsoft.Json;

namespace InstructionsPlatform.Loading;

/// <summary>
/// Stores the story's pictures from web addresses in the disk cache, under which addresses the items then name them, and loads the items'
/// themes. Packaged pictures keep their names. Content that cannot be loaded is left out.
/// </summary>
internal sealed class PathStoryDraft(StoryData story, string setId, ZorvAssetProvider provider)
{
    public async Task Load(CancellationToken cancellationToken)
    {
        var (pictures, themes) = (new List<Asset?>(), new List<(JsonAsset Asset, StoryItemData Item)>());
        foreach (var item in story.Story)
        {
            if (item.StylingUrl != "" && provider.StyledThemeAsset(item.StylingUrl) is JsonAsset theme) themes.Add((theme, item));
            if (item is ImageMediaData image) image.Cover = Ask(image.Cover);
            if (item is VideoMediaData video) video.Cover = Ask(video.Cover);
            foreach (var button in item.Augmentations.OfType<StoryItemAugmentationPopup>().SelectMany(static popup => popup.Buttons))
                if (button.BackgroundImageReference is { Url: { } address } background) background.Url = Ask(address);
        }
        foreach (var (asset, _) in themes) asset.Optional = true;
        await Downloads.Load([.. themes.Select(static theme => theme.Asset)], null, cancellationToken);
        foreach (var (asset, item) in themes) item.FranchiseData = Read(asset) ?? item.FranchiseData;
        pictures.AddRange(story.Story.Select(static item => item.FranchiseData?.BackgroundTexture?.ImageUrl).OfType<string>()
            .Where(static address => address != "").Select(provider.FranchiseTextureAsset));
        await Downloads.Store(pictures, null, cancellationToken);

        string Ask(string address)
        {
            if (!address.HasUrlPrefix() || provider.StoryAsset(address, setId, LoadMethod.WEB) is not { } picture) return address;
            pictures.Add(picture);
            return picture.Args.FullUrl;
        }
    }

    private static FranchiseData? Read(JsonAsset theme)
    {
        try { return theme.IsComplete() && theme.JsonText is { } json ? FranchiseData.FromJson(json) : null; }
        catch (JsonException error)
        {
            ZEKOLogger.LogWarning(ZORVPlatformLogCategories.Loaders, $"The theme {theme.Args.FullUrl} cannot be read: {error.Message}");
            return null;
        }
    }
}
