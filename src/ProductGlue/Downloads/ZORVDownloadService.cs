using Engine.Objects;
using Engine.Time;
using Foundation.Logging;
using InstructionsPlatform.Experience;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Loading.Content;
using ModelToolkit.Assets;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using ModelToolkit.Storage;
using ModelToolkit.Utilities;

namespace ProductGlue.Downloads;

/// <summary>
/// Downloads whole sets one after the other, so that they can be built offline later. It remembers the requested sets, but after
/// a restart it downloads nothing until it is asked again.
/// </summary>
/// <param name="keys">The key service, shared by the whole program.</param>
/// <param name="locale">Returns the builder's language in the form "en-us"; a set's story is downloaded in it.</param>
public sealed class ZORVDownloadService(ServiceBackend environment, IZorvOstrelService keys, Func<string> locale) : IDisposable
{
    private const string SKU_DOWNLOADS_KEY = "SKU_DOWNLOADS";
    private const int MostAttempts = 10;

    private readonly CacheManager cacheManager = new();
    private readonly Queue<SkuDownload> queue = new();
    private readonly List<SkuDownload> downloads = PrefsSerializer.Load<List<SkuDownload?>>(SKU_DOWNLOADS_KEY)?.OfType<SkuDownload>()
        .ToList() ?? [];
    private CancellationTokenSource stopping = new();
    private SkuDownload? active;

    /// <summary>Adds a set to the queue. The download starts in the next frame, or when earlier ones have ended.</summary>
    public SkuDownload Download(string sku)
    {
        var download = new SkuDownload { Sku = sku };
        downloads.RemoveAll(one => one.Sku == sku);
        downloads.Add(download);
        Save();
        Enqueue(download);
        return download;
    }

    /// <summary>Stops the running download; waiting ones go on.</summary>
    public void StopDownloads()
    {
        var stopped = active;
        if (stopped is not null) stopped.State = SkuDownloadState.Paused;
        Save();
        Cancel();
        stopped?.Complete(DownloadResult.Stopped);
    }

    public bool HasUnfinishedDownloads() => GetUnfinishedDownloads().Count > 0;
    public List<SkuDownload> GetUnfinishedDownloads() => downloads.FindAll(static one => one.State != SkuDownloadState.Complete);

    public List<SkuDownload> RestartDownloads()
    {
        var unfinished = GetUnfinishedDownloads();
        foreach (var download in unfinished)
        {
            download.State = SkuDownloadState.Downloading;
            Enqueue(download);
        }
        Save();
        return unfinished;
    }

    /// <summary>Removes a set. If it is still being downloaded or waits, only the request is dropped.</summary>
    public void Remove(string sku)
    {
        if (active?.Sku == sku) (active.State, active) = (SkuDownloadState.Complete, null);
        else if (queue.Any(one => one.Sku == sku))
        {
            var others = queue.Where(one => one.Sku != sku).ToArray();
            queue.Clear();
            foreach (var other in others) queue.Enqueue(other);
        }
        else cacheManager.Remove(sku);
        downloads.RemoveAll(one => one.Sku == sku);
        Save();
        StartNextDownload();
    }

    public void RemoveAll()
    {
        queue.Clear();
        active = null;
        Cancel();
        downloads.Clear();
        Save();
        cacheManager.ClearCache();
    }

    public bool IsSkuDownloaded(string sku) => downloads.Any(one => one.Sku == sku && one.State == SkuDownloadState.Complete);

    /// <summary>In bytes, without files that other sets need too.</summary>
    public float GetSizeOnDisk(string sku) => cacheManager.CacheSize(sku);

    public IReadOnlyList<SkuDownload> GetDownloads() => downloads;

    public void Dispose()
    {
        queue.Clear();
        stopping.Cancel();
    }

    private void Enqueue(SkuDownload download)
    {
        queue.Enqueue(download);
        StartNextDownload();
    }

    private void StartNextDownload()
    {
        if (active is null && queue.TryDequeue(out active)) Run(active, stopping.Token).Unawaited();
    }

    private async Task Run(SkuDownload download, CancellationToken token)
    {
        await Frames.Next(); // lets the caller subscribe to the events first
        var (state, result) = (SkuDownloadState.Complete, DownloadResult.Success);
        try { await FetchDespiteVisits(download, token); }
        catch (OperationCanceledException)
        {
            state = SkuDownloadState.Paused;
            result = await NetworkUtils.HasInternetConnection() ? DownloadResult.ErrorGeneric : DownloadResult.ErrorNoInternet;
        }
        catch (Exception error)
        {
            ZEKOLogger.LogError(ZORVPlatformLogCategories.Loaders, $"Error downloading sku: {download.Sku} - {error}");
            (state, result) = (SkuDownloadState.Error, DownloadResult.ErrorGeneric);
        }
        download.State = state;
        Save();
        if (active == download) active = null;
        if (active is null) DataDiskCache.DownloadPreferences = null;
        download.Complete(result);
        StartNextDownload();
    }

    /// <summary>
    /// Begins again if a set was left while it loaded, which stops everything that is being loaded. What has arrived is on the disk.
    /// </summary>
    private async Task FetchDespiteVisits(SkuDownload download, CancellationToken token)
    {
        for (var attempt = 1; ; attempt++)
        {
            try
            {
                await Fetch(download, token);
                return;
            }
            catch (Exception error) when (attempt < MostAttempts && !token.IsCancellationRequested
                && error is OperationCanceledException or RequestOperatorException { FailedEntities.Count: 0 })
            {
                await Frames.Next();
            }
        }
    }

    private async Task Fetch(SkuDownload download, CancellationToken token)
    {
        var settings = new ZorvAppSettings { CachePreferences = CacheManager.Preferences };
        DataDiskCache.CachePreferences = DataDiskCache.DownloadPreferences = settings.CachePreferences;
        using var manager = new BiLoadManager(new(new() { ServiceEnvironment = environment, Locale = locale() }, settings), keys);
        var set = await (await manager.GetSkuLoader(new(download.Sku), token)).Load(null, token);
        foreach (var subModel in set.SkuInfo.SubModels)
        {
            var loader = set.GetSubBuildLoader(subModel);
            foreach (var instruction in subModel.BuildingExperience.BuildingInstructions)
                await loader.Load(instruction.RootSubBuild, instruction.VisibilityRanges, download.Progress, token);
            await set.GetLooseBricks(subModel, token);
        }
        await set.LoadStoryPictures(token);
        // While a set is open, its bricks stay in memory; they are released when the instructions close.
        if (!Scenes.IsLoaded(BaseZorvManager.ExperienceScene)) await AssetCache.ClearCache(unloadAllDraftResources: true);
    }

    private void Cancel()
    {
        var old = stopping;
        stopping = new();
        old.Cancel();
    }

    private void Save() => PrefsSerializer.Save(SKU_DOWNLOADS_KEY, downloads);
}
