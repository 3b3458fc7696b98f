/*
 * Makes XML and JSON assets from the text at args.FullUrl, which derived providers set before they
 * call these loaders.
 */
using Engine.Content;
using ModelToolkit.Assets;

namespace ModelToolkit.Providers;

/// <summary>Files and packaged texts are complete at once; what comes by request is loaded later.</summary>
public class XmlLoader : BaseProvider
{
    /// <summary>
    /// A missing file still gives an asset, with a null text; a missing resource gives null instead
    /// of an asset.
    /// </summary>
    public override Asset? LoadFileAsset(AssetArgs args) => new XmlAsset(args, TextOf(LoadFileBytes(args.FullUrl)));
    public override Asset? LoadResourceAsset(AssetArgs args) =>
        Packaged.Load<string>(args.FullUrl) is { } text ? new XmlAsset(args, text) : null;
    public override Asset? LoadWebAsset(AssetArgs args) => new XmlAsset(args);
    public override Asset? LoadStreamingFileAsset(AssetArgs args) => new XmlAsset(args);
}

/// <summary>
/// Passes forceComplete wherever the text is read at once, which XmlLoader does not; the web and
/// streaming routes leave it out.
/// </summary>
public class JsonLoader : BaseProvider
{
    public override Asset? LoadFileAsset(AssetArgs args) => new JsonAsset(args, TextOf(LoadFileBytes(args.FullUrl)), forceComplete: true);
    public override Asset? LoadResourceAsset(AssetArgs args) =>
        Packaged.Load<string>(args.FullUrl) is { } text ? new JsonAsset(args, text, forceComplete: true) : null;
    public override Asset? LoadWebAsset(AssetArgs args) => new JsonAsset(args);
    public override Asset? LoadStreamingFileAsset(AssetArgs args) => new JsonAsset(args);
}
