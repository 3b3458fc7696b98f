using System.Security.Cryptography;
using System.Text;
using Engine.Time;
using Foundation.Logging;
using Newtonsoft.Json;
using ServiceSdk.Configuration;
using ServiceSdk.Http;
using ServiceSdk.Native;

namespace ServiceSdk.Access;

/// <summary>Lets people log in for protected content in their browser, and keeps the keys that this gives, by host.</summary>
internal sealed class OstrelService(Func<IHttpService> http) : IDisposable
{
    private const float TimeOut = 15;
    private static readonly int[] ports = [50001, 50002, 50003];
    private static readonly ILog log = LogManager.GetLogger<OstrelService>();

    /// <summary>Proves to the service that the program with the code is the one that opened the log-in page.</summary>
    private readonly string verifier = $"{Guid.NewGuid()}{Guid.NewGuid()}";
    private BrowserReturn? way;

    public IReadOnlyDictionary<string, string> Keys { get; set; } = new Dictionary<string, string>();
    public string? IdentityToken { get; private set; }

    /// <summary>Calls back with whether there are new keys. A log-in that is still under way ends without a call.</summary>
    public void LogIn(Action<bool> whenDone)
    {
        way?.Dispose();
        way = BrowserReturn.Open(ports, "/callback", query => Take(query, whenDone))
            ?? throw new InvalidOperationException("All supported ports in use");
        var clientHash = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(verifier)));
        WebBrowser.Open($"{ServiceHosts.ContentKeys}?clientHash={clientHash}&redirectUrl={Uri.EscapeDataString(way.Address)}");
    }

    public void Dispose() => way?.Dispose();

    private Task<string> Take(string query, Action<bool> whenDone)
    {
        var page = new TaskCompletionSource<string>(TaskCreationOptions.RunContinuationsAsynchronously);
        Loop.Post(async () =>
        {
            var isIn = await Exchange(Pairs.Decode(query).GetValueOrDefault("code") ?? "");
            page.SetResult(isIn
                ? ReturnPage.Html("User now authorized", "You may now close this window.")
                : ReturnPage.Html("That didn’t work", "Please close this window and try again."));
            whenDone(isIn);
        });
        return page.Task;
    }

    private async Task<bool> Exchange(string code)
    {
        var address = $"{ServiceHosts.ContentKeys}/api/v2/exchange?identifier={Uri.EscapeDataString(code)}&verifier={verifier}";
        var answer = await http().Get(address, timeoutInSeconds: TimeOut);
        if (answer is not { StatusCode: 200, Data: { } data }) return false;
        try
        {
            if (JsonConvert.DeserializeObject<Granted>(data,
                PrivateSettersContractResolver.Settings) is not { HostSignatures: { Count: > 0 } keys } granted) return false;
            Keys = keys.Where(key => key is { Hostname: not null, Signature: not null })
                .DistinctBy(key => key.Hostname.ToLowerInvariant()).ToDictionary(key => key.Hostname, key => key.Signature);
            IdentityToken = granted.IdentityToken;
            return Keys.Count > 0;
        }
        catch (JsonException)
        {
            log.Error("The content keys cannot be read."); // the reason would quote them
            return false;
        }
    }

    private sealed record Granted(List<HostSignature> HostSignatures, string IdentityToken);

    private sealed record HostSignature(string Hostname, string Signature);
}
