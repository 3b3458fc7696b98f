using Engine.Content;
using Engine.Pictures;
using Engine.Storage;
using InstructionsPlatform.Agents;
using ModelToolkit.Assets;

namespace InstructionsPlatform.Media;

internal sealed class ImagePlayerAgent() : Agent<IImagePlayerControl>(static made => new ImagePlayerControl(made.Presentation<ImagePlayerPresentation>(), new(), made.Parent));

public sealed class ImagePlayerControl : Control<ImagePlayerPresentation, Abstraction>, IImagePlayerControl
{
    private TextureAsset? picture;

    public ImagePlayerControl(ImagePlayerPresentation presentation, Abstraction abstraction, IMediator parent) : base(presentation, abstraction, parent) => presentation.HideImmediate();

    public void Show(ImagePlayerConfiguration configuration)
    {
        Unload();
        if (configuration.Content is null && !string.IsNullOrEmpty(configuration.ContentPath)) picture = CachedPicture.Load(configuration.ContentPath);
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
    /// What the disk cache has under this address, or the packaged file of that name. None for a picture that is not there:
    /// a builder is better off without a broken one. Whoever shows it unloads it.
    /// </summary>
    public static TextureAsset? Load(string address)
    {
        var asset = new TextureAsset(new() { FullUrl = address });
        if (asset.GetTextureCheckCache() is not null) return asset;
        var path = Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.IsFile ? uri.LocalPath : address;
        var file = Folders.Inside(Folders.Packaged, path) is { } inside && File.Exists(inside) ? inside : Packaged.File(Path.GetFileName(path));
        if (file is null || Texture.FromFile(File.ReadAllBytes(file)) is not { } texture) return null;
        asset.ForceTexture(texture);
        return asset;
    }
}
