using Engine.Storage;
using ModelToolkit.Assets;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;

namespace InstructionsPlatform.Loading.Content;

/// <summary>
/// Where one piece of content lies, for each way of loading it. Loaded in a way that it does not name, it fails. Names of
/// files come out of documents: what leads out of their folder is never read.
/// </summary>
internal sealed record ContentPlace
{
    public string? Web { get; init; }
    public (string Key, string? Value)[] Queries { get; init; } = [];

    /// <summary>The address whose access key is sent along; that of the content itself if none is named.</summary>
    public string? KeyFor { get; init; }

    /// <summary>Below the packaged files.</summary>
    public string? Streaming { get; init; }

    /// <summary>Below the folder for offline files among the program's data.</summary>
    public string? File { get; init; }

    /// <summary>The name of a packaged resource.</summary>
    public string? Resource { get; init; }

    /// <summary>Kept in the disk cache even where other content is not.</summary>
    public bool IsKept { get; init; }

    /// <summary>None for no method, and for a resource that there is not.</summary>
    public Asset? Load<TLoader>(LoadMethod method, IZorvOstrelService keys) where TLoader : BaseProvider, new()
    {
        var loader = new TLoader();
        var asset = method switch
        {
            LoadMethod.WEB => loader.LoadWebAsset(Request(loader, keys)),
            LoadMethod.STREAMING_ASSETS => loader.LoadStreamingFileAsset(At(Streaming is null ? null : BaseProvider.FindStreaming(Streaming))),
            LoadMethod.FILESYSTEM => loader.LoadFileAsset(At(File is null ? null : Folders.Inside(Path.Combine(Folders.Data, "OfflineFiles"), File))),
            LoadMethod.RESOURCES => loader.LoadResourceAsset(At(Resource)),
            _ => null,
        };
        return asset?.WithSaveToDisk(IsKept);
    }

    private static AssetArgs At(string? path) => new() { FullUrl = path ?? "" };

    private AssetArgs Request(BaseProvider loader, IZorvOstrelService keys)
    {
        var args = At(Web);
        args.QueriesTuple = [.. Queries];
        args.PreferredResponseType = loader switch { JsonLoader => ResponseRequest.JSON, XmlLoader => ResponseRequest.XML, _ => ResponseRequest.NONE };
        args.AddAccessKey(keys, KeyFor ?? args.FullUrl);
        return args;
    }
}
