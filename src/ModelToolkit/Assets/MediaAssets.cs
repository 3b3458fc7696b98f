using Engine.Content;
using Engine.Media;
using Engine.Pictures;
using Engine.Storage;
using Engine.Web;
using ModelToolkit.Storage;

namespace ModelToolkit.Assets;

public sealed class TextureAsset(AssetArgs args, Texture? texture = null) : Asset(args)
{
    public enum UploadFormat { PNG, TGA }

    public Texture? Texture { get; private set; } = texture;
    protected override bool CanUpload => true;

    public void ForceTexture(Texture texture) => Texture = texture;

    public bool IsCached => DataDiskCache.Instance.Exists(CacheKey);

    public void LoadTextureFromCache() => Texture = DataDiskCache.Instance.LoadTexture(CacheKey);

    /// <summary>The picture, from the cache if it is only there.</summary>
    public Texture? GetTextureCheckCache()
    {
        if (Texture is null && IsCached) LoadTextureFromCache();
        return Texture;
    }

    public override void UnloadResources()
    {
        if (Texture is null) return;
        // The picture that stands in for missing ones is shared.
        if (Texture.Name != DataDiskCache.MissingPicture) Texture.Dispose();
        Texture = null;
        EntityStatus = EntityStatus.Init;
    }

    /// <summary>An uncompressed TGA picture without opacity.</summary>
    public byte[] EncodeToTGA()
    {
        const int head = 18;
        var pixels = Texture!.Pixels();
        var file = new byte[head + 3 * pixels.Length];
        file[2] = 2; // true colour
        BitConverter.TryWriteBytes(file.AsSpan(12), (ushort)Texture.Width);
        BitConverter.TryWriteBytes(file.AsSpan(14), (ushort)Texture.Height);
        file[16] = 24; // bits a pixel
        for (var i = 0; i < pixels.Length; i++)
            (file[head + 3 * i], file[head + 3 * i + 1], file[head + 3 * i + 2]) = (pixels[i].B, pixels[i].G, pixels[i].R);
        return file;
    }

    protected override void CreateRequest(string url) => WebRequest = WebCall.Get(url);

    protected override byte[]? GetPostData() => Texture?.ToPng();

    protected override void PrepareContent(byte[] answer) => Texture = Texture.FromFile(answer);

    protected override bool OnFinishedSuccessful()
    {
        if (HasCachedData) Texture = DataDiskCache.Instance.LoadRawBytes(OriginalURL) is { } file ? Texture.FromFile(file) : null;
        if (Texture is not null) return true;
        RecordWrong($"Can't load required data from TextureAsset with ID {Args.ID}");
        return false;
    }
}

public sealed class AudioAsset(AssetArgs args, Sound? clip = null) : Asset(args)
{
    public Sound? Clip { get; private set; } = clip;
    protected override bool ReadsCacheByRequest => true;

    public override void UnloadResources()
    {
        if (Clip is null) return;
        Clip.Dispose();
        Clip = null;
        EntityStatus = EntityStatus.Init;
    }

    protected override void CreateRequest(string url) =>
        WebRequest = WebCall.Get(HasCachedData ? new Uri(DataDiskCache.Instance.GetEntryFilePath(OriginalURL)).AbsoluteUri : url);

    protected override byte[]? GetPostData() => throw new NotSupportedException("Sounds cannot be uploaded.");

    protected override void PrepareContent(byte[] answer) => Clip = Sound.FromFile(answer, Path.GetFileNameWithoutExtension(Args.FullUrl));

    protected override bool OnFinishedSuccessful()
    {
        if (Clip is not null) return true;
        RecordWrong($"Can't load required data from AudioAsset with ID {Args.ID}");
        return false;
    }
}

/// <summary>A video that is packed into a bundle. Players take it from a file of its own.</summary>
public sealed class VideoAsset(AssetArgs args, Bundle? assetBundle) : BundleAsset(args, assetBundle)
{
    public const string VIDEO_ASSET_NAME = "ZEKO1080p_exported.mp4";

    /// <summary>The path of the video's file.</summary>
    public string? Clip { get; private set; }

    private protected override string LogCategory => "ModelSDK.VideoAsset";
    private protected override string CorruptedMessage => $"Video {Description} cannot be unpacked.";

    // It is kept as it comes, like documents, not by version.
    public override bool IsCacheHandledByBundleCache() => false;

    public override void UnloadResources()
    {
        Unload();
        if (Clip is null) return;
        File.Delete(Clip);
        Clip = null;
        EntityStatus = EntityStatus.Init;
    }

    protected override void CreateRequest(string url) => WebRequest = WebCall.Get(url);

    protected override bool OnFinishedSuccessful()
    {
        if (HasCachedData && DataDiskCache.Instance.LoadRawBytes(OriginalURL) is { } file) Bundle = Bundle.Open(file);
        return base.OnFinishedSuccessful();
    }

    private protected override string? TakeContents(Bundle bundle)
    {
        if (bundle.Get<byte[]>(VIDEO_ASSET_NAME) is not { } video) return $"Video {Description} has no {VIDEO_ASSET_NAME} in it.";
        Clip = Path.Combine(Folders.Passing, $"video-{Guid.NewGuid():N}.mp4");
        File.WriteAllBytes(Clip, video);
        return null;
    }
}
