/*
 * Keeps the access tokens of the content services and finds the one that fits an address. The
 * constructor loads the stored keychains untested; RetrieveValidKeychain then tries the
 * environment's keychain with a real request and, if that fails, drops it and logs in through
 * IContentKeyRoot for another, which goes to memory and storage. GetAuthHeader and GetOstrelToken
 * read only memory, so they do not wait for a retrieval. A failed log-in ends in the log and an
 * absent keychain, so callers learn the outcome from GetLoadedKeychainForEnvironment or
 * TestValidToken.
 */
using System.Text.RegularExpressions;
using Engine.Time;
using Engine.Web;
using Foundation.Logging;
using ModelToolkit.Settings;

namespace ModelToolkit.Ostrel;

/// <summary>The access tokens of the content services: by host, one keychain for each environment.</summary>
public interface IZorvOstrelService
{
    IZorvOstrelService SetTimeout(int timeoutSeconds);

    /// <summary>The one header that every content request carries; a random identifier where no token fits.</summary>
    OrderedDictionary<string, string> GetAuthHeader(string? host, OrderedDictionary<string, string>? newOstrelKey,
        ServiceBackend environment);

    OrderedDictionary<string, string>? GetLoadedKeychainForEnvironment(ServiceBackend environment);
    void RemoveStoredKeychain(ServiceBackend environment, bool all);

    /// <summary>Ends when a keychain is in place or the attempt has failed.</summary>
    Task RetrieveValidKeychain(ServiceBackend environment, CancellationToken cancellationToken);
    string GetOstrelToken(string url, ServiceBackend environment);
    Task<bool> TestValidToken(ServiceBackend environment, CancellationToken cancellationToken);
}

public sealed class ZorvOstrelService : IZorvOstrelService
{
    private const string LogName = "ModelSDK.OSTREL";

    private readonly IContentKeyRoot root;
    private readonly Dictionary<ServiceBackend, OrderedDictionary<string, string>> _loadedKeychains = [];
    private int _timeoutInMilliseconds;

    /// <summary>The environment of the last retrieval; used where a caller names none.</summary>
    private ServiceBackend _currentEnvironment;

    public ZorvOstrelService(int timeoutSeconds, IContentKeyRoot root)
    {
        this.root = root;
        SetTimeout(timeoutSeconds);
        foreach (var environment in OstrelConstants.ServiceQueries.Keys)
            if (OstrelUtils.Load(environment) is { } keychain) _loadedKeychains[environment] = keychain;
    }

    public IZorvOstrelService SetTimeout(int timeoutSeconds)
    {
        _timeoutInMilliseconds = timeoutSeconds * 1000;
        return this;
    }

    /// <summary>
    /// Despite its name, host must be a full address with its scheme, since FindToken parses it as
    /// an absolute URI. A given newOstrelKey is used instead of the loaded keychain, not together
    /// with it.
    /// </summary>
    public OrderedDictionary<string, string> GetAuthHeader(string? host, OrderedDictionary<string, string>? newOstrelKey,
        ServiceBackend environment)
    {
        var token = FindToken(newOstrelKey ?? _loadedKeychains.GetValueOrDefault(Named(environment)), host);
        return new() { [OstrelConstants.OSTREL_HEADER_KEY] = token is "" ? Guid.NewGuid().ToString("D") : token };
    }

    /// <summary>
    /// Hands out a copy, so callers cannot change the loaded keychain. NONE is not replaced by the
    /// current environment here.
    /// </summary>
    public OrderedDictionary<string, string>? GetLoadedKeychainForEnvironment(ServiceBackend environment) =>
        _loadedKeychains.TryGetValue(environment, out var keychain) ? new(keychain) : null;

    public void RemoveStoredKeychain(ServiceBackend environment, bool all)
    {
        OstrelUtils.RemoveStoredKeychainFromPrefs(environment, all);
        if (all) _loadedKeychains.Clear();
        else _loadedKeychains.Remove(environment);
    }

    public string GetOstrelToken(string url, ServiceBackend environment) =>
        FindToken(_loadedKeychains.GetValueOrDefault(Named(environment)), url);

    public async Task<bool> TestValidToken(ServiceBackend environment, CancellationToken cancellationToken)
    {
        // Without a keychain the answer is false and no request is sent.
        if (!_loadedKeychains.ContainsKey(environment)) return false;
        var address = OstrelConstants.ServiceQueries[environment].TestAddress();
        return await QueryEndPoint(address, GetOstrelToken(address, environment), cancellationToken);
    }

    public async Task RetrieveValidKeychain(ServiceBackend environment, CancellationToken cancellationToken)
    {
        // Set before the first await, so that requests naming no environment use this one while
        // the retrieval still runs.
        _currentEnvironment = environment;
        try
        {
            if (await TestValidToken(environment, cancellationToken)) return;
            // Removed before the log-in, so if that fails no refused token stays in use and
            // headers fall back to random identifiers.
            RemoveStoredKeychain(environment, all: false);
            if (await LoadRemoteOstrelKeychain(cancellationToken) is { } keychain)
            {
                _loadedKeychains[environment] = keychain;
                OstrelUtils.Save(environment, keychain);
                ZEKOLogger.LogInfo("OSTREL", $"Loaded OSTREL keychain :{keychain}"); // its type: tokens stay out of the log
            }
            else ZEKOLogger.LogError("OSTREL", $"failed to load ostrel tokens for {environment}");
        }
        catch (OperationCanceledException) { ZEKOLogger.LogInfo(LogName, "OSTREL token GET was cancelled"); }
    }

    /// <summary>
    /// The token of the first key that names the address's host or a host below it. Tokens leave this machine only
    /// encrypted.
    /// </summary>
    private static string FindToken(OrderedDictionary<string, string>? keychain, string? address)
    {
        if (keychain is null || !Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.IdnHost is "") return "";
        // Plain http passes only for this machine itself; other schemes get no token.
        if (uri.Scheme != Uri.UriSchemeHttps && !uri.IsLoopback) return "";
        var host = Regex.Escape(uri.IdnHost.ToLowerInvariant());
        // A dot may stand before the host but not after it: for host b.c the keys b.c and a.b.c
        // match, while xb.c, x-b.c and b.c.d do not. The first match in the keychain's order wins;
        // with none, the default pair's null value becomes "".
        return keychain.FirstOrDefault(key => Regex.IsMatch(key.Key, $@"(?<![\w-]){host}(?![\w.-])")).Value ?? "";
    }

    private ServiceBackend Named(ServiceBackend environment) => environment == ServiceBackend.NONE ? _currentEnvironment : environment;

    /// <summary>Whether the service lets the token in.</summary>
    private async Task<bool> QueryEndPoint(string url, string token, CancellationToken cancellationToken)
    {
        cancellationToken.ThrowIfCancellationRequested();
        var call = WebCall.Get(url);
        call.TimeOut = _timeoutInMilliseconds / 1000;
        call.Headers.Add((OstrelConstants.OSTREL_HEADER_KEY, token is "" ? Guid.NewGuid().ToString("D") : token));
        // Cancelling aborts the request, which ends the wait for Send; leaving the block removes
        // the registration.
        await using (cancellationToken.Register(call.Abort)) await call.Send();
        // An aborted call must not count as a refused token, because RetrieveValidKeychain would
        // then delete the keychain.
        cancellationToken.ThrowIfCancellationRequested();
        return call.Result == WebResult.Success;
    }

    private async Task<OrderedDictionary<string, string>?> LoadRemoteOstrelKeychain(CancellationToken cancellationToken)
    {
        if (!root.IsInitialized) await ZekoRootInit(cancellationToken);
        // The provider is set up only at the first log-in; later ones reuse it.
        if (root.OSTRELProvider is null)
        {
            root.InitializeOSTREL();
            root.SetHTTPServiceOSTREL();
        }
        ZEKOLogger.LogDebug(LogName, "OstrelProviderLogin Start");
        var isIn = false;
        try { isIn = await OstrelProviderLogin(cancellationToken); }
        catch (Exception error) when (error is not OperationCanceledException) { ZEKOLogger.LogDebug(LogName, error.Message); }
        ZEKOLogger.LogDebug(LogName, "OstrelProviderLogin Exit");
        if (isIn && root.OSTRELProvider?.GetOSTRELKeys is { } keys) return new(keys);
        ZEKOLogger.LogWarning(LogName, "OSTREL login error");
        return null;
    }

    /// <summary>Runs the log-in with a time-out, because it may never answer.</summary>
    private async Task<bool> OstrelProviderLogin(CancellationToken cancellationToken)
    {
        cancellationToken.ThrowIfCancellationRequested();
        var result = new TaskCompletionSource<bool>();
        using var ended = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken);
        var timeOut = Frames.RealDelay(_timeoutInMilliseconds / 1000.0, ended.Token);
        // TrySetResult lets the callback come late or more than once without throwing.
        root.OSTRELProvider!.Login((success, _) => result.TrySetResult(success), fromSetup: false);
        await Task.WhenAny(result.Task, timeOut);
        cancellationToken.ThrowIfCancellationRequested();
        // Stops the delay when the log-in answered first. It comes after the check above, which
        // looks only at the caller's token.
        ended.Cancel();
        // With a time-out of 10 seconds and no answer by then, the delay ends the wait, the result
        // is still open and this gives false.
        return result.Task.IsCompleted && await result.Task;
    }

    private async Task ZekoRootInit(CancellationToken cancellationToken)
    {
        ZEKOLogger.LogDebug(LogName, "ZekoRootInit Start");
        var isDone = false;
        // Subscribed before Initialize, so that an event raised during that call is not missed.
        root.OnInitializeDone += Done;
        try
        {
            root.Initialize();
            // This wait has no time limit of its own, unlike the log-in; the token can end it.
            await Frames.Until(() => isDone && root.IsInitialized, cancellationToken);
        }
        finally { root.OnInitializeDone -= Done; }
        ZEKOLogger.LogDebug(LogName, "ZekoRootInit End");

        void Done()
        {
            ZEKOLogger.LogDebug(LogName, "ZekoRootInit Done Init");
            isDone = true;
        }
    }
}
