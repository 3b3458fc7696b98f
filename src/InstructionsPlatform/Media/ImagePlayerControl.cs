using Engine.Content;
using Engine.Pictures;
using Engine.Storage;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Utilities;
using ModelToolkit.Assets;
using ModelToolkit.Storage;

namespace InstructionsPlatform.Media;

internal sealed class ImagePlayerAgent()
    : Agent<IImagePlayerControl>(static made => new ImagePlayerControl(made.Presentation<ImagePlayerPresentation>(), new(), made.Parent));

public sealed class ImagePlayerControl : Control<ImagePlayerPresentation, Abstraction>, IImagePlayerControl
{
    private TextureAsset? picture;

    public ImagePlayerControl(ImagePlayerPresentation presentation, Abstraction abstraction, IMediator parent)
        : base(presentation, abstraction, parent) => presentation.HideImmediate();

    public void Show(ImagePlayerConfiguration configuration)
    {
        Unload();
        if (configuration.Content is null && !string.IsNullOrEmpty(configuration.ContentPath))
            picture = CachedPicture.Load(configuration.ContentPath);
        Presentation.Set(configuration.Content ?? picture?.Texture);
        Presentation.SetName(configuration.ShowName ? configuration.ContentName ?? "" : "");
        Presentation.ShowImmediate();
    }

    public void Hide()
    {
        Presentation.HideImmediate();
        Unload();
    }

    protected override void OnDispose() => Unload();

    private void Unload()
    {
        picture?.UnloadResources();
        picture = null;
    }
}

internal static class CachedPicture
{
    /// <summary>
    /// Loads the picture from the disk cache or, if it is not one of the web, from the packaged files. Returns null if there is none,
    /// because no picture is better than a broken one. The caller must unload the asset.
    /// </summary>
    public static TextureAsset? Load(string address)
    {
        var asset = new TextureAsset(new() { FullUrl = address });
        if (asset.GetTextureCheckCache() is { Name: not DataDiskCache.MissingPicture }) return asset;
        if (address.HasUrlPrefix()) return null;
        var path = Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.IsFile ? uri.LocalPath : address;
        var file = Folders.Inside(Folders.Packaged, path) is { } inside && File.Exists(inside)
            ? inside
            : Packaged.File(Path.GetFileName(path));
        if (file is null || Texture.FromFile(File.ReadAllBytes(file)) is not { } texture) return null;
        asset.ForceTexture(texture);
        return asset;
    }
}
