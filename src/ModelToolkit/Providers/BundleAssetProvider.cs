/*
 * Makes the asset object for one bundle out of the web, the packaged files or the data folder.
 * BundleAssetProvider.GetAsset picks the route, fills an AssetArgs and hands it to the inherited
 * loaders, which all end in Make. Only the data folder route opens the bundle here; the other two
 * give an asset without one. The name of T chooses the endpoint and the folder, except for a
 * video, whose id is already the address or path.
 */
using Engine.Content;
using Engine.Storage;
using Foundation.Logging;
using ModelToolkit.Assets;
using ModelToolkit.Ostrel;
using ModelToolkit.Utilities;

namespace ModelToolkit.Providers;

/// <summary>Files are opened at once; what comes by request is loaded later.</summary>
public class BundleLoader<T> : BaseProvider where T : BundleAsset
{
    private const string Extension = ".assetbundle";

    public override Asset? LoadFileAsset(AssetArgs args) => Make(args, CreateFileSystemBundle(args.FullUrl));

    public override Asset? LoadResourceAsset(AssetArgs args)
    {
        ZEKOLogger.LogError<PlatformNotSupportedException>("ModelSDK.AssetFactory",
            "Cannot load asset bundles using the resource folder on mobile. Place the bundles in StreamingAssets instead");
        return null;
    }

    public override Asset? LoadWebAsset(AssetArgs args) => Make(args, null);

    public override Asset? LoadStreamingFileAsset(AssetArgs args)
    {
        // Added last, so callers give the path without it: a name 12_3 becomes 12_3.assetbundle.
        args.FullUrl += Extension;
        return LoadWebAsset(args);
    }

    /// <summary>
    /// The compiler cannot check this call: every T needs a public constructor that takes an
    /// AssetArgs and a Bundle that may be null, or it throws MissingMethodException at run time.
    /// </summary>
    private static Asset Make(AssetArgs args, Bundle? bundle) => (Asset)Activator.CreateInstance(typeof(T), args, bundle)!;
}

/// <summary>Which bundle is wanted: its id, then its revision.</summary>
public sealed record BundleAssetProviderOptions(
    IZorvOstrelService ZorvOstrelService, (string Id, string Revision) Description, ICacheManifest? Manifest, BaseEndpoints Endpoints,
    bool UseRevisions)
    : BaseProviderOptions(ZorvOstrelService);

public sealed class BundleAssetProvider<T>(BundleAssetProviderOptions options) : BundleLoader<T> where T : BundleAsset
{
    private static readonly bool isVideo = typeof(T) == typeof(VideoAsset);

    /// <summary>
    /// Stricter than the base, which gives null for an unknown method: NONE, RESOURCES and a video
    /// from the file system throw here.
    /// </summary>
    public override Asset? GetAsset(LoadMethod loadMethod) => loadMethod switch
    {
        LoadMethod.WEB => LoadFromWeb(),
        LoadMethod.STREAMING_ASSETS => LoadFromStreamingAssets(),
        LoadMethod.FILESYSTEM when !isVideo => LoadFromFileSystem(),
        _ => throw new NotSupportedException($"{typeof(T).Name} cannot be loaded by {loadMethod}."),
    };

    /// <summary>
    /// Id "12" at revision "3" gives "12_3", the name in both the packaged files and the data
    /// folder.
    /// </summary>
    private string FileName => $"{options.Description.Id}_{options.Description.Revision}";

    private Asset? LoadFromWeb()
    {
        var (id, revision) = options.Description;
        var address = Endpoint();
        var args = new AssetArgs
        {
            // A video's id is its whole address. Others come out of documents and must stay one name.
            FullUrl = Utils.UrlCombine(address, isVideo ? id : Uri.EscapeDataString(id)),
            ID = id,
            Revision = options.UseRevisions ? revision : "",
            Manifest = options.Manifest,
            PreferredResponseType = ResponseRequest.OCTETSTREAM,
        };
        // Set after the initializer because it reads args.Revision. Without UseRevisions the key
        // stays in the query with an empty value.
        args.Queries = new() { ["Revision"] = args.Revision, ["Platform"] = ZEKOApplication.PlatformTag };
        args.AddAccessKey(options.ZorvOstrelService, address);
        return LoadWebAsset(args);
    }

    private Asset? LoadFromStreamingAssets() => LoadStreamingFileAsset(new()
    {
        FullUrl = StreamingPath(isVideo
            ? options.Description.Id
            : Path.Combine("AssetBundles", Folder(), ZEKOApplication.PlatformTag, FileName)),
        ID = options.Description.Id,
        Revision = options.Description.Revision,
    });

    /// <summary>
    /// A name that leads out of the folder becomes an empty path. That counts as a missing file: a
    /// warning is logged and the asset is still made, with a null bundle.
    /// </summary>
    private Asset? LoadFromFileSystem() => LoadFileAsset(new()
    {
        FullUrl = Folders.Inside(Path.Combine(Folders.Data, "BrickData", typeof(T).Name), FileName + ".assetbundle") ?? "",
        ID = options.Description.Id,
        Revision = options.Description.Revision,
    });

    /// <summary>
    /// Compares the exact type name, so a class derived from one of these falls through to Refuse.
    /// </summary>
    private string Endpoint() => typeof(T).Name switch
    {
        nameof(BrickGeometryAsset) => options.Endpoints.GeometryEndpoint,
        nameof(CompoundDecorationAsset) => options.Endpoints.DecorationEndpoint,
        nameof(StickerSheetAsset) => options.Endpoints.StickerEndpoint,
        nameof(VideoAsset) => "",
        _ => Refuse(),
    };

    /// <summary>
    /// The folder is not always the type's name: CompoundDecorationAsset lies in DecorationAsset.
    /// Videos need no case, as their id is used as the whole path.
    /// </summary>
    private static string Folder() => typeof(T).Name switch
    {
        nameof(BrickGeometryAsset) => "BrickGeometryAsset",
        nameof(CompoundDecorationAsset) => "DecorationAsset",
        nameof(StickerSheetAsset) => "StickerSheetAsset",
        _ => Refuse(),
    };

    private static string Refuse()
    {
        ZEKOLogger.LogError<NotSupportedException>("ModelSDK.Providers",
            $"Base Asset Provider does not support assets of type '{typeof(T).FullName}'");
        return "";
    }
}
