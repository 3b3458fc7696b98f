using Engine.Storage;
using ModelToolkit.Assets;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;

namespace InstructionsPlatform.Loading.Content;

/// <summary>
/// The location of one piece of content for each load method. A load method without a location fails. File names come from
/// documents, so paths that lead out of their folder are never read.
/// </summary>
internal sealed record ContentPlace
{
    public string? Web { get; init; }
    public (string Key, string? Value)[] Queries { get; init; } = [];

    /// <summary>The address whose access key is sent; if it is null, that of the content itself.</summary>
    public string? KeyFor { get; init; }

    /// <summary>The path below the packaged files.</summary>
    public string? Streaming { get; init; }

    /// <summary>The path below the folder for offline files in the program's data.</summary>
    public string? File { get; init; }

    /// <summary>The name of a packaged resource.</summary>
    public string? Resource { get; init; }

    /// <summary>Whether the content is stored in the disk cache even if the cache is off for other content.</summary>
    public bool IsKept { get; init; }

    /// <summary>Returns null for the load method "none", and for a resource that does not exist.</summary>
    public Asset? Load<TLoader>(LoadMethod method, IZorvOstrelService keys) where TLoader : BaseProvider, new()
    {
        var loader = new TLoader();
        var asset = method switch
        {
            LoadMethod.WEB => loader.LoadWebAsset(Request(loader, keys)),
            LoadMethod.STREAMING_ASSETS =>
                loader.LoadStreamingFileAsset(At(Streaming is null ? null : BaseProvider.FindStreaming(Streaming))),
            LoadMethod.FILESYSTEM =>
                loader.LoadFileAsset(At(File is null ? null : Folders.Inside(Path.Combine(Folders.Data, "OfflineFiles"), File))),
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
        args.PreferredResponseType = loader switch
        {
            JsonLoader => ResponseRequest.JSON,
            XmlLoader => ResponseRequest.XML,
            _ => ResponseRequest.NONE
        };
        args.AddAccessKey(keys, KeyFor ?? args.FullUrl);
        return args;
    }
}
