/*
 * Makes texture and sound assets from an AssetArgs whose FullUrl the caller has set. Textures from
 * a file or the resources are loaded at once and marked complete, while those from the web or the
 * streaming assets hold only their arguments.
 */
using Engine.Pictures;
using ModelToolkit.Assets;

namespace ModelToolkit.Providers;

public class TextureLoader : BaseProvider
{
    /// <summary>
    /// A missing file throws here, whereas the text loaders go on with a null text. Bytes that
    /// yield no texture throw too.
    /// </summary>
    public override Asset? LoadFileAsset(AssetArgs args) => Complete(args,
        Texture.FromFile(LoadFileBytes(args.FullUrl) ?? throw new FileNotFoundException(null, args.FullUrl))
        ?? throw new TypeLoadException("Couldn't load texture into image buffer"));
    public override Asset? LoadResourceAsset(AssetArgs args) => Complete(args, AssetCache.GetAddResource<Texture>(args.FullUrl));
    public override Asset? LoadWebAsset(AssetArgs args) => new TextureAsset(args);
    public override Asset? LoadStreamingFileAsset(AssetArgs args) => new TextureAsset(args);

    private static TextureAsset Complete(AssetArgs args, Texture? texture) => new(args, texture) { EntityStatus = EntityStatus.Complete };
}

/// <summary>Sounds come from the web only.</summary>
public class AudioLoader : BaseProvider
{
    /// <summary>
    /// GetAsset therefore throws for three of the methods, yet still gives null for NONE.
    /// </summary>
    public override Asset? LoadFileAsset(AssetArgs args) => throw new NotSupportedException();
    public override Asset? LoadResourceAsset(AssetArgs args) => throw new NotSupportedException();
    public override Asset? LoadWebAsset(AssetArgs args) => new AudioAsset(args);
    public override Asset? LoadStreamingFileAsset(AssetArgs args) => throw new NotSupportedException();
}
