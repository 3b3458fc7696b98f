using System.Globalization;
using App.AccountService;
using App.Atlases;
using App.Data;
using App.Sets;
using App.UI.Navigation;
using Engine.Devices;
using Engine.Injection;
using Engine.Time;
using Engine.Web;
using Foundation.Logging;
using ServiceSdk.Access;

namespace App.Videos;

public sealed class DownloadManagementSystem : IDownloadManagementSystem, IInitialize
{
    public const string UnknownFileSizeText = "?";

    /// <summary>In seconds. A download fails if no data has arrived for <see cref="LongestSilence"/>.</summary>
    private const float SizeTimeout = 3, LongestSilence = 30;

    private readonly IMoskLogger logger = new MoskLogger<DownloadManagementSystem>();
    // names that differ only in case share a file
    private readonly Dictionary<string, Download> downloads = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, string> sizes = [];
    private readonly ContentIndex contents;
    private readonly IConnectionTestUtility connectionTestUtility;
    private readonly IConfigurationManagerFacade? configuration;
    private readonly OSTRELProvider? accessKeys;
    private readonly INavigationModel navigationModel;
    private readonly DownloadPopups popups;

    /// <summary>The sets whose downloads wait until the connection has been checked.</summary>
    private readonly HashSet<string> waiting = [];
    private VideoFolder folder = null!;

    public DownloadManagementSystem(INavigationController navigationController, INavigationModel navigationModel,
        IConnectionTestUtility connectionTestUtility,
        AtlasManagementSystem atlasManagementSystem, ContentIndex contents, IConfigurationManagerFacade? configuration = null,
        OSTRELProvider? accessKeys = null)
    {
        (this.contents, this.connectionTestUtility, this.configuration) = (contents, connectionTestUtility, configuration);
        (this.accessKeys, this.navigationModel) = (accessKeys, navigationModel);
        popups = new(navigationController, navigationModel, atlasManagementSystem);
    }

    public event Action<string>? OnDownloadStarted;
    public event Action<string, float>? OnDownloadProgress;
    public event Action<DownloadEndedEventArgs>? OnDownloadEnded;
    public event Action<string>? OnDownloadRemoved;
    public event Action? OnVideoCollectionRemoved;

    public void Initialize() => folder = new();

    public string GetDirectLink(string name)
    {
        var baseUrl = configuration?.GetCustomApplicationValue("videopath", out var value) == true ? $"{value}" : "";
        return baseUrl + VideoFolder.FileOf(name);
    }

    public string GetVideoPath(string name) => IsDownloaded(name) ? folder.PersistentPath(name)! : "";
    public bool IsDownloaded(string name) => !IsInActiveDownloads(name) && folder.Has(name);
    public bool IsInActiveDownloads(string name) =>
        downloads.TryGetValue(name, out var download) && download is { IsAborted: false, IsRenewal: false };
    public IReadOnlyList<string> GetDownloaded(IEnumerable<string> names) => [.. names.Where(IsDownloaded)];
    public int GetDownloadedCount(IEnumerable<string>? names) => names?.Count(IsDownloaded) ?? 0;

    public VideoContentData GetVideoContentData(string contentIdentifier) => new(contentIdentifier, VideoCollection(contentIdentifier));

    public IReadOnlyList<string> VideoCollection(string contentIdentifier)
    {
        if (contents.FindFirst(contentIdentifier) is not { } content) return [];
        IEnumerable<MoskContentData> parts = content.IsCollectibleBundle ? contents.CollectiblesOf(contentIdentifier).Values : [content];
        return
        [
            .. parts.SelectMany(part => part.TrainingData.Lessons).SelectMany(lesson => lesson.Exercises)
                .Where(exercise => exercise.ExerciseType == ExerciseType.Video).Select(exercise => exercise.ExerciseAddress ?? ""),
        ];
    }

    public void GetDownloadSize(string contentIdentifier, Action<string> callback)
    {
        if (sizes.TryGetValue(contentIdentifier, out var known)) callback(known);
        else GetDownloadSize(GetVideoContentData(contentIdentifier), callback);
    }

    public void GetDownloadSize(VideoContentData videoContentData, Action<string> callback) =>
        Measure(videoContentData, callback).Unawaited();

    public int TotalVideoCount() => folder.Count();
    public double TotalVideosMegaBytes(IReadOnlyCollection<string>? names = null) =>
        DataUtility.ConvertBytesToMegaBytes(folder.Bytes(names));

    public async Task DownloadVideoCollection(string contentIdentifier, Action? callback)
    {
        var page = Page.InFront(navigationModel);
        if (await HasConnection(contentIdentifier, page, callback))
            VerifyConnectionAndDownload(GetVideoContentData(contentIdentifier), page, callback, later: callback);
    }

    public async Task DownloadVideoCollectionWithPopup(IReadOnlyList<string> videoCollection, string contentIdentifier,
        UiScreenType returnScreenType,
        Action? confirmAction, bool onlyCollection)
    {
        var page = Page.InFront(navigationModel) with { Screen = returnScreenType };
        if (!await HasConnection(contentIdentifier, page, null)) return;
        var wanted = new VideoContentData(contentIdentifier, videoCollection);
        if (onlyCollection) GetDownloadSize(wanted, size => Ask(videoCollection.Count, size));
        else GetDownloadSize(contentIdentifier, size => Ask(VideoCollection(contentIdentifier).Count, size));

        void Ask(int count, string size) => popups.Confirm(page, count, size,
            () => VerifyConnectionAndDownload(wanted, page, confirmAction, later: null));
    }

    public async Task RenewVideo(string name)
    {
        if (!Device.HasNetwork || connectionTestUtility.IsMobileConnection() || !IsDownloaded(name)) return;
        if (await SizeOf(name) is { } size && IsDownloaded(name) && size != folder.Bytes([name]))
            await GetRequest(name, isRenewal: true);
    }

    public void RemoveVideoCollection(IReadOnlyCollection<string> names)
    {
        foreach (var name in names)
        {
            if (downloads.TryGetValue(name, out var download)) download.Abort();
            if (folder.Delete(name)) OnDownloadRemoved.Call(name);
        }
        OnVideoCollectionRemoved?.Invoke();
    }

    public void DeleteAllVideos()
    {
        foreach (var download in downloads.Values) download.Abort();
        folder.DeleteAll();
    }

    /// <summary>
    /// Notifies the user if there is no connection. A request for the same set that arrives during the check is a second tap, and ignored.
    /// </summary>
    private async Task<bool> HasConnection(string contentIdentifier, Page page, Action? understood)
    {
        if (!waiting.Add(contentIdentifier)) return false;
        try
        {
            if (await connectionTestUtility.CheckConnection()) return true;
            logger.Verbose("Should Display No Connection Popup.");
            await popups.NoConnection(page, understood);
            return false;
        }
        finally { waiting.Remove(contentIdentifier); }
    }

    private void VerifyConnectionAndDownload(VideoContentData wanted, Page page, Action? begun, Action? later)
    {
        // The user is only asked before mobile data is used, and only if there is something to load.
        if (!connectionTestUtility.IsMobileConnection() || wanted.VideoCollection.Count == 0) Begin();
        else GetDownloadSize(wanted, size => popups.UseMobileData(page, wanted.VideoCollection.Count, size, Begin, later).Unawaited());

        void Begin()
        {
            foreach (var name in wanted.VideoCollection) GetRequest(name).Unawaited();
            begun?.Invoke();
        }
    }

    private async Task Measure(VideoContentData data, Action<string> callback)
    {
        if (data.VideoCollection.Count == 0) return;
        var all = await Task.WhenAll(data.VideoCollection.Select(SizeOf));
        var size = all.Contains(null)
            ? UnknownFileSizeText
            : DataUtility.ConvertBytesToMegaBytes(all.Sum()!.Value).ToString(CultureInfo.InvariantCulture);
        if (size != UnknownFileSizeText && data.VideoCollection.SequenceEqual(VideoCollection(data.SkuIdentifier)))
            sizes[data.SkuIdentifier] = size;
        callback(size);
    }

    /// <summary>Returns the size in bytes; null if the server does not report it.</summary>
    private async Task<long?> SizeOf(string name)
    {
        var call = WebCall.Head(GetDirectLink(name));
        (call.TimeOut, call.HeadersFor) = (SizeTimeout, AccessTo);
        logger.Verbose($"Retrieving downloadable video size. Uri: {call.Address}.");
        await call.Send();
        if (call.Result == WebResult.Success
            && long.TryParse(call.AnswerHeaders.GetValueOrDefault("Content-Length"), NumberStyles.None, CultureInfo.InvariantCulture,
                out var bytes))
        {
            logger.Verbose(
                $"Retrieved downloadable video size. Uri: {call.Address}, size: {DataUtility.ConvertBytesToMegaBytes(bytes)}MB.");
            return bytes;
        }
        logger.Error($"Retrieving downloadable video size failed. Uri: {call.Address}, reason: {call.Error}.");
        return null;
    }

    /// <param name="isRenewal">Whether the video is there already. It can be watched meanwhile, and nobody hears of the download.</param>
    private async Task GetRequest(string name, bool isRenewal = false)
    {
        logger.Debug($"Downloading video. Filename: {name}.");
        if (folder.PersistentPath(name) is not { } file) return;
        // A download that was just aborted must release the file first.
        while (downloads.TryGetValue(name, out var other))
        {
            if (!other.IsAborted) return;
            await Frames.Next();
        }
        folder.MakeRoomFor(file);
        var call = WebCall.Get(GetDirectLink(name));
        (call.IntoFile, call.HeadersFor) = (file, AccessTo);
        var download = downloads[name] = new(call, isRenewal);
        if (!isRenewal) OnDownloadStarted.Call(name);
        var (bytes, heard) = (0L, Clock.RealNow);
        for (var sending = call.Send(); !sending.IsCompleted; await Frames.Next())
        {
            if (call.BytesReceived != bytes) (bytes, heard) = (call.BytesReceived, Clock.RealNow);
            // The loss of the network is not reported as an error, so it must be checked here.
            if (!Device.HasNetwork || Clock.RealNow - heard > LongestSilence) call.Abort();
            TellProgress();
        }

        downloads.Remove(name);
        TellProgress();
        if (download.IsAborted) folder.Delete(name); // the file may have been completed before the abort
        else if (!isRenewal) OnDownloadEnded.Call(DownloadEndedEventArgs.FromWebRequest(name, call));
        if (call.Result == WebResult.Success && !download.IsAborted)
        {
            logger.Debug($"Video downloaded. Filename: {name}.");
            return;
        }
        logger.Error($"Downloading video failed. Filename: {name}, reason: {call.Error}.");
        if (!isRenewal) OnDownloadRemoved.Call(name);

        void TellProgress()
        {
            if (!download.IsAborted && !isRenewal) Guard.Run(() => OnDownloadProgress?.Invoke(name, call.Progress));
        }
    }

    /// <summary>Returns the access key for a host, so that each host in a chain of redirects only gets its own key.</summary>
    private IEnumerable<(string, string)> AccessTo(Uri address) =>
        accessKeys?.GetAuthenticationToken(address) is { Name.Length: > 0 } key ? [key] : [];

    private sealed class Download(WebCall call, bool isRenewal)
    {
        public bool IsRenewal => isRenewal;
        public bool IsAborted { get; private set; }

        public void Abort()
        {
            IsAborted = true;
            call.Abort();
        }
    }
}

internal sealed class DownloadManagementSystemInstaller : Installer
{
    public override void InstallBindings() => Bind<DownloadManagementSystem>().ToInterfaces();
}
