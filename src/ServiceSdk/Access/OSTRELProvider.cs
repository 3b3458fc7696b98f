using Engine.Objects;
using ServiceSdk.Http;

namespace ServiceSdk.Access;

/// <summary>The access keys of protected hosts, available after a log-in. They live as long as the program.</summary>
public sealed class OSTRELProvider : Component
{
    internal const string Header = "X-ZEKO-EdgeAuth";

    private OstrelService _service = null!;

    /// <summary>Empty before a log-in.</summary>
    public IReadOnlyDictionary<string, string> GetOSTRELKeys => _service.Keys;

    /// <param name="http">Asked with each log-in: this may come before the account service.</param>
    internal void Initialize(Func<IHttpService> http) => _service = new(http);

    /// <summary>The header for that host; empty when there is no key for it.</summary>
    public (string Name, string Value) GetAuthenticationToken(Uri uri)
    {
        foreach (var (host, key) in _service.Keys)
            if (host.Equals(uri.IdnHost, StringComparison.OrdinalIgnoreCase)) return (Header, key);
        return ("", "");
    }

    /// <summary>
    /// Opens the log-in page in the browser. When the user comes back, the callback gets whether there are keys now, and the
    /// given flag. A new log-in ends the one before.
    /// </summary>
    public void Login(Action<bool, bool> callbackDownload, bool fromSetup) => _service.LogIn(isIn => callbackDownload(isIn, fromSetup));

    public bool HasTokens() => _service.Keys.Count > 0;

    public void RestoreOSTRELKeys(IReadOnlyDictionary<string, string> keys) => _service.Keys = keys;

    protected override void Destroyed() => _service.Dispose();
}

[Template("OSTRELProvider")]
internal static class OSTRELProviderTemplate
{
    private static OSTRELProvider Make() => new SceneObject("OSTRELProvider").Add<OSTRELProvider>();
}
