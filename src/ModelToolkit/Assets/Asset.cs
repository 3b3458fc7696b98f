using System.Collections;
using System.Globalization;
using System.Text;
using Engine;
using Engine.Time;
using Engine.Web;
using Foundation.Logging;
using ModelToolkit.Storage;

namespace ModelToolkit.Assets;

/// <summary>
/// One resource from the disk cache, the web or a file. It asks the cache first, tries again what may succeed, and keeps
/// what it has downloaded.
/// </summary>
public abstract class Asset : Entity
{
    private protected const string LogName = "ModelSDK.Asset";

    private int run;

    static Asset() => StaticState.Cleared += static () =>
    {
        AuthRequired = false;
        Tracking = null;
        ContentChecker = null;
        DefaultTimeoutInterval = 40;
        RetryCount = 3;
    };

    protected Asset() => Args = new();

    protected Asset(AssetArgs args)
    {
        Args = args;
        if (args.Timeout == 0) args.Timeout = DefaultTimeoutInterval;
    }

    /// <summary>Set when a service has refused a request.</summary>
    public static bool AuthRequired { get; set; }
    public static ITracking? Tracking { get; set; }
    public static IContentChecker? ContentChecker { get; set; }

    /// <summary>Seconds.</summary>
    public static float DefaultTimeoutInterval { get; set; } = 40;
    public static int RetryCount { get; set; } = 3;

    /// <summary>Failed attempts so far; they are never forgotten.</summary>
    public int RetryAttempts { get; private set; }
    public AssetArgs Args { get; }

    /// <summary>Printed in failure reports, if set.</summary>
    public string? DebugCallStack { get; set; }
    public WebCall? WebRequest { get; protected set; }
    public long responseCode { get; private set; }

    /// <summary>Whether the asset cannot be loaded and fails at once.</summary>
    public bool MarkedInvalid { get; protected set; }

    /// <summary>The address of the last request with its queries, which is also the key in the cache.</summary>
    public string OriginalURL { get; private set; } = "";

    /// <summary>Whether the disk cache held data when the request was made.</summary>
    public bool HasCachedData { get; private protected set; }

    /// <summary>Whether the cached copy was unusable, so that this loading asks the web.</summary>
    private protected bool MistrustsCache { get; private set; }

    /// <summary>Whether a cached copy is read by a request of its own, as sounds are.</summary>
    protected virtual bool ReadsCacheByRequest => false;
    protected virtual bool CanUpload => false;

    /// <summary>Sets <see cref="WebRequest"/>.</summary>
    protected abstract void CreateRequest(string url);

    /// <summary>Takes over what was prepared, or reads the cached copy; false when that does not contain the expected content.</summary>
    protected abstract bool OnFinishedSuccessful();

    protected abstract byte[]? GetPostData();

    /// <summary>Reads a downloaded answer beside the main thread, which it would otherwise block.</summary>
    protected virtual void PrepareContent(byte[] answer) { }

    /// <summary>Bundles have a cache of their own.</summary>
    public virtual bool IsCacheHandledByBundleCache() => false;

    public Asset WithSaveToDisk(bool saveToCache)
    {
        Args.SaveToDisk |= saveToCache;
        return this;
    }

    public override float Progress() => EntityStatus switch
    {
        EntityStatus.Complete => 1,
        EntityStatus.Progress when WebRequest is { } request =>
            Args.OperationType == HTTPMethod.GET ? request.Progress : request.UploadProgress,
        _ => 0,
    };

    public override void HandleFailedLoad() => ZEKOLogger.LogWarning(LogName, "Couldn't download asset");

    public virtual string GetHumanifiedName() => "UnknownType";

    public override IEnumerator Process(EntityResultHandler? resultCallback)
    {
        // Stopped and started again within a frame, it has two routines; only the latest one counts.
        var mine = ++run;
        if (MarkedInvalid)
        {
            EntityStatus = EntityStatus.FailedData;
            FailAsset(resultCallback);
            yield break;
        }

        MistrustsCache = false;
        EntityStatus = EntityStatus.Progress;
        while (EntityStatus != EntityStatus.Complete)
        {
            if (!TryConstruct(resultCallback)) yield break;
            if (EntityStatus == EntityStatus.Complete)
            {
                if (OnFinishedSuccessful()) break;
                ForgetCachedCopy();
                EntityStatus = MayAskWeb ? EntityStatus.Progress : EntityStatus.FailedData;
                if (MayAskWeb) continue;
                FailAsset(resultCallback);
                yield break;
            }
            if (Args.AddAuthentication) yield break; // the answer comes through RESTHelper
            if (EntityStatus == EntityStatus.MissingCacheData || WebRequest is not { } request)
            {
                EntityStatus = EntityStatus.FailedData;
                FailAsset(resultCallback);
                yield break;
            }

            _ = request.Send();
            while (!request.IsDone && EntityStatus == EntityStatus.Progress && run == mine) yield return null;
            if (EntityStatus != EntityStatus.Progress || run != mine)
            {
                request.Abort();
                yield break;
            }
            responseCode = request.Status;
            if (request.Result == WebResult.Success)
            {
                var preparing = Prepare(request.Bytes);
                while (!preparing.IsCompleted) yield return null;
                if (EntityStatus != EntityStatus.Progress || run != mine) yield break;
            }
            EntityStatus = Judge(request);
            if (EntityStatus == EntityStatus.Progress) continue;
            if (EntityStatus == EntityStatus.Complete) break;
            FailAsset(resultCallback);
            yield break;
        }

        while (RequestOperator.Instance.GetAssetLock(Args.ID) > 0)
        {
            yield return null;
            if (run != mine) yield break;
        }
        RequestOperator.Instance.IncAssetLock(Args.ID);
        Finish(EntityStatus, resultCallback);
        RequestOperator.Instance.DecAssetLock(Args.ID);
    }

    /// <summary>Releases the answer's bytes, and ends the request first if asked.</summary>
    public void DisposeRequest(bool abort)
    {
        if (abort) WebRequest?.Abort();
        if (Args.DisposeOnFinish) WebRequest?.Release();
    }

    /// <summary>Makes the request, or finds that the cache makes it needless.</summary>
    protected void ConstructOp()
    {
        WebRequest = null;
        if (!Uri.TryCreate(Args.FullUrl, UriKind.Absolute, out var uri))
        {
            ZEKOLogger.LogWarning(LogName, $"Could not construct URI for URL '{Args.FullUrl}'");
            return;
        }
        var address = AddressOf(uri);
        if (Args.AddAuthentication)
        {
            if (this is not TextAsset document)
                ZEKOLogger.LogError<NotSupportedException>(LogName, "We don't support authenticated upload/download of non-text assets");
            else RESTHelper.WrapSendRESTRequest(address, document.Text, this);
            return;
        }

        OriginalURL = address;
        var method = DataDiskCache.CachePreferences.DataAccessMethod;
        // Data to be sent must reach the server, even if an answer from the same address is cached.
        HasCachedData = Args.OperationType == HTTPMethod.GET && !MistrustsCache && DataDiskCache.Instance.Exists(OriginalURL);
        if (!IsCacheHandledByBundleCache())
        {
            if (!HasCachedData && method == DataAccessMethod.CacheOnly)
            {
                EntityStatus = EntityStatus.MissingCacheData;
                return;
            }
            if (HasCachedData && !ReadsCacheByRequest)
            {
                EntityStatus = EntityStatus.Complete;
                return;
            }
        }

        CreateRequest(address);
        if (WebRequest is not { } request) return;
        var format = Args.PreferredResponseType == ResponseRequest.OCTETSTREAM
            ? "octet-stream"
            : Args.PreferredResponseType.ToString().ToLowerInvariant();
        request.Headers.Add(("Accept", "application/" + format));
        foreach (var (name, value) in Args.CustomHeaders ?? [])
            if (!string.IsNullOrEmpty(value)) request.Headers.Add((name, value));
        if (Args.HeadersForRedirect is { } headersFor)
            request.HeadersFor = to => to.Authority == uri.Authority
                ? []
                : headersFor(to.AbsoluteUri).Select(header => (header.Key, header.Value));
        if (Args.OperationType == HTTPMethod.POST)
        {
            if (!CanUpload) ZEKOLogger.LogError<NotSupportedException>(LogName, $"We don't support upload of '{GetType().FullName}' types");
            request.Body = GetPostData();
        }
        request.TimeOut = Math.Truncate(Args.Timeout);
    }

    /// <summary>The key of the asset in the cache, whether or not it has been asked for.</summary>
    private protected string CacheKey => Uri.TryCreate(Args.FullUrl, UriKind.Absolute, out var uri) ? AddressOf(uri) : Args.FullUrl;

    private string AddressOf(Uri uri) => AddQueries(uri.AbsoluteUri.TrimEnd('/'));

    /// <summary>Adds the queries that have a value. Only what would change the request's meaning is escaped.</summary>
    protected string AddQueries(string url)
    {
        var address = new StringBuilder(url);
        var joint = url.Contains('?') ? '&' : '?';
        if (Args.SuppressResponseCode) Add("suppressResponseCodes", "true");
        foreach (var (key, value) in Args.AllQueries)
            if (!string.IsNullOrEmpty(value)) Add(key, value);
        return address.Replace("\r", "").Replace("\n", "").ToString();

        void Add(string key, string value)
        {
            address.Append(joint).Append(Escape(key)).Append('=').Append(Escape(value));
            joint = '&';
        }

        static string Escape(string text) =>
            string.Concat(text.Select(c =>
                c is '&' or '#' or '%' or '+' || char.IsWhiteSpace(c) ? Uri.EscapeDataString(c.ToString()) : c.ToString()));
    }

    /// <summary>Reports the failure, and calls back everything that waits for the asset.</summary>
    protected void FailAsset(EntityResultHandler? resultCallback)
    {
        if (!MarkedInvalid) Report();
        Finish(EntityStatus, resultCallback);
        DisposeRequest(abort: false);
    }

    /// <summary>Explains a 204 answer for this kind of asset; null when there is nothing special to say.</summary>
    private protected virtual string? NoContentMessage => null;

    private protected void RecordWrong(string message)
    {
        Tracking?.RecordWrongAssetError(GetType(), Args);
        ContentChecker?.RecordError(ContentErrorType.WrongAsset, message);
    }

    private async Task Prepare(byte[] answer)
    {
        using var work = RealWork.Begin();
        try { await Task.Run(() => PrepareContent(answer)); }
        catch (Exception error)
        {
            ZEKOLogger.LogWarning(LogName, $"The answer from {OriginalURL} is not what was asked for: {error.Message}");
        }
    }

    /// <summary>
    /// False when the request cannot be made at all. The error is logged, and the waiting callbacks are told of the failure.
    /// </summary>
    private bool TryConstruct(EntityResultHandler? resultCallback)
    {
        try
        {
            ConstructOp();
            return true;
        }
        catch (Exception error)
        {
            Engine.EngineLog.Error(error, this);
            EntityStatus = EntityStatus.FailedData;
            FailAsset(resultCallback);
            return false;
        }
    }

    private static bool MayAskWeb => DataDiskCache.CachePreferences.DataAccessMethod != DataAccessMethod.CacheOnly;

    /// <summary>Drops an unusable cached copy, so that the next attempt asks the web.</summary>
    private void ForgetCachedCopy()
    {
        DataDiskCache.Instance.Drop(OriginalURL);
        MistrustsCache = true;
    }

    /// <summary>The status that an ended request leads to; <see cref="EntityStatus.Progress"/> asks for another attempt.</summary>
    private EntityStatus Judge(WebCall request)
    {
        if (HasCachedData && (request.Result != WebResult.Success || !OnFinishedSuccessful()))
        {
            ForgetCachedCopy();
            return MayAskWeb ? EntityStatus.Progress : EntityStatus.FailedData;
        }
        if (HasCachedData) return EntityStatus.Complete;

        // Only bundles without which a model cannot be shown are worth a popup.
        var isMissed = Args.ID != "" && !Optional && IsCacheHandledByBundleCache();
        var who = $"{GetHumanifiedName()} with ID: '{Args.ID}' in revision: '{Args.Revision}'";
        if (request.Result == WebResult.ProtocolError || request.Status >= 400)
        {
            AuthRequired |= request.Status == 403;
            if (isMissed) ZEKOLogger.LogPopupAndWarningMessage(LogName, $"{who} could not be downloaded. Check connection");
            return EntityStatus.FailedNetwork;
        }
        if (request.Result == WebResult.Success && request.Status is 0 or 200 or 201 or 202)
        {
            if (!OnFinishedSuccessful()) return EntityStatus.FailedData;
            var isKept = Args.SaveToDisk && Args.OperationType == HTTPMethod.GET && !IsCacheHandledByBundleCache()
                && DataDiskCache.CachePreferences.DataAccessMethod != DataAccessMethod.DownloadOnly;
            if (isKept) DataDiskCache.Instance.SaveRawData(OriginalURL, request.Bytes);
            DisposeRequest(abort: false);
            return EntityStatus.Complete;
        }

        RetryAttempts++;
        if (RetryAttempts < RetryCount && !IsMissingFile(request.Address))
        {
            ZEKOLogger.LogWarning(LogName, $"Retry attempt: {RetryAttempts} for {Args.FullUrl}");
            Args.Timeout *= 2;
            return EntityStatus.Progress;
        }
        if (isMissed)
        {
            Tracking?.RecordMissingAssetError(GetType(), Args);
            ContentChecker?.RecordError(ContentErrorType.MissingAsset, $"{who} could not be found on service.");
            ZEKOLogger.LogPopupAndWarningMessage(LogName, $"{who} could not be found on service.");
        }
        return EntityStatus.FailedData;
    }

    private static bool IsMissingFile(string address) =>
        new Uri(address) is { IsFile: true, LocalPath: var path } && !File.Exists(path);

    private void Report()
    {
        const string none = "Not applicable";
        var report = new StringBuilder()
            .AppendLine($"Asset Failed: URL-> {Args.FullUrl}")
            .AppendLine($"Optional: {Optional}")
            .AppendLine("Parameters:");
        foreach (var (key, value) in Args.AllQueries)
            if (value is not null) report.AppendLine($"\t{key} : {value}");
        report
            .AppendLine($"Type-> {GetType().FullName}")
            .AppendLine($"WebRequestError-> {WebRequest?.Error ?? none}")
            .AppendLine($"HTTPCode-> {WebRequest?.Status.ToString(CultureInfo.InvariantCulture) ?? none}")
            .AppendLine($"timeout-> {WebRequest?.TimeOut.ToString(CultureInfo.InvariantCulture) ?? none}");
        if (Optional) ZEKOLogger.LogInfo(LogName, report.ToString());
        else ZEKOLogger.LogPopupAndWarningMessage(LogName,
            WebRequest?.Status == 204 && NoContentMessage is { } message ? message : report.ToString());
    }
}
