using Engine;
using Engine.Content;
using Engine.Pictures;
using Engine.Web;
using Foundation.Logging;
using ModelToolkit.Storage;

namespace ModelToolkit.Assets;

/// <summary>
/// Objects, pictures and texts that come in one file. The bundle cache keeps them by the version that the manifest names,
/// so that only what has changed is downloaded again.
/// </summary>
public abstract class BundleAsset : Asset
{
    private (string Name, string Hash)? cacheEntry;
    private Bundle? prepared;

    static BundleAsset() => GltfReader.Install();

    protected BundleAsset(AssetArgs args, Bundle? bundle) : base(args)
    {
        Bundle = bundle;
        if (bundle is not null) EntityStatus = EntityStatus.Complete;
    }

    public Bundle? Bundle { get; protected set; }

    /// <summary>Takes whichever version is cached, and never the web.</summary>
    public bool TryLoadLatestFromCache { get; set; }

    /// <summary>What the logs call this kind.</summary>
    private protected abstract string LogCategory { get; }
    private protected string Description => $"with ID: '{Args.ID}' in revision: '{Args.Revision}'";
    private protected abstract string CorruptedMessage { get; }

    public override bool IsCacheHandledByBundleCache() => true;

    /// <summary>Called at the end of the constructors: reads a bundle that is already open.</summary>
    private protected void TakeOpened()
    {
        if (Bundle is not null && !OnFinishedSuccessful()) EntityStatus = EntityStatus.FailedData;
    }

    /// <summary>Takes the needed contents out of the open bundle; returns what is wrong with it, or null.</summary>
    private protected abstract string? TakeContents(Bundle bundle);

    /// <summary>Reads contents that only some kinds of bundles have.</summary>
    private protected virtual void Prepare(Bundle bundle) { }

    protected override void CreateRequest(string url)
    {
        DataDiskCache.Instance.Ensure();
        cacheEntry = Args.Manifest?.GetCacheEntry(this);
        TryLoadLatestFromCache = DataDiskCache.CachePreferences.DataAccessMethod == DataAccessMethod.CacheOnly;
        var cache = BundleCache.Current;
        var (name, hash) = cacheEntry ?? (BundleManifest.NameOf(this), "");
        var file = MistrustsCache ? null
            : TryLoadLatestFromCache ? cache?.Newest(name)
            : cacheEntry is null ? null
            : cache?.Find(name, hash);
        if (file is not null)
        {
            HasCachedData = true;
            WebRequest = WebCall.Get(new Uri(file).AbsoluteUri);
        }
        else if (TryLoadLatestFromCache) EntityStatus = EntityStatus.MissingCacheData;
        else WebRequest = WebCall.Get(url);
    }

    protected override byte[]? GetPostData()
    {
        ZEKOLogger.LogError<NotSupportedException>("ModelSDK.BundleAsset", "Cannot upload asset bundles");
        return null;
    }

    /// <summary>Unpacks the bundle and reads those contents that take long.</summary>
    protected override void PrepareContent(byte[] answer)
    {
        prepared = Bundle.Open(answer);
        if (prepared is null) return;
        prepared.GetAll<GltfShape>();
        prepared.GetAll<Texture>();
        Prepare(prepared);
    }

    protected override bool OnFinishedSuccessful()
    {
        if (!ReadBundle()) return false;
        string? problem;
        try { problem = TakeContents(Bundle!); }
        catch (Exception error)
        {
            EngineLog.Error(error, this);
            problem = CorruptedMessage;
        }
        Unload();
        if (problem is null) return true;
        RecordWrong(problem);
        ZEKOLogger.LogPopupAndWarningMessage(LogCategory, problem);
        return false;
    }

    /// <summary>Opens what was downloaded, and keeps it for the next time.</summary>
    protected bool ReadBundle()
    {
        if (WebRequest is { } request)
        {
            (Bundle, prepared) = (prepared ?? Bundle.Open(request.Bytes), null);
            if (Bundle is not null && !HasCachedData && cacheEntry is var (name, hash))
                BundleCache.Current?.Store(name, hash, request.Bytes);
        }
        if (Bundle is not null) return true;
        var type = GetType().FullName;
        if (WebRequest is not null) RecordWrong($"Can't unpack {type} asset bundle for with ID {Args.ID}");
        ZEKOLogger.LogWarning("ModelSDK.BundleAsset", $"Can't unpack '{type}' asset bundle for with ID '{Args.ID}'");
        return false;
    }

    /// <summary>Closes the bundle; what was taken out stays.</summary>
    protected void Unload()
    {
        Bundle?.Close();
        Bundle = null;
    }
}
