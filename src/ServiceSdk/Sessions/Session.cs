using Engine.Storage;
using Engine.Time;
using Foundation.Logging;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ServiceSdk.Configuration;
using ServiceSdk.Http;
using ServiceSdk.Settings;

namespace ServiceSdk.Sessions;

/// <summary>
/// Holds the tokens. They are kept among the user's secrets. The settings only say whose they are, so that deleting the settings signs the
/// user out, and tokens of somebody else, which could not be replaced or deleted, don't count at the next start.
/// </summary>
public sealed class Session : ISession
{
    private const float TimeOut = 15;

    /// <summary>What earlier versions wrote into the settings for any owner.</summary>
    private const string FormerOwner = "kept among the secrets";
    private static readonly ILog log = LogManager.GetLogger<Session>();

    private readonly IHttpService http;
    private readonly ConfigurationManager configuration;
    private readonly ISettingsStorage settings;
    private AuthenticationModel? _authenticationModel;
    private TaskCompletionSource end = new();
    private Task<HttpResponse>? refreshing;
    private Action<string>? accountDeleted;
    private string? deletedAccount;

    internal Session(IHttpService http, ConfigurationManager configuration, ISettingsStorage settings) =>
        (this.http, this.configuration, this.settings) = (http, configuration, settings);

    /// <summary>Raised when the service has refused to renew this session.</summary>
    internal event Action? Refused;

    /// <summary>
    /// Raised with the account's id, after <see cref="Refused"/>, if the reason is that the account was deleted. Who listens later is told
    /// at once: the refusal may arrive before the app has started.
    /// </summary>
    internal event Action<string>? AccountDeleted
    {
        add
        {
            accountDeleted += value;
            if (deletedAccount is not null) value?.Invoke(deletedAccount);
        }
        remove => accountDeleted -= value;
    }

    public string? AccessToken => _authenticationModel?.AccessToken;
    public IReadOnlyList<string>? Consents { get; private set; }
    public IReadOnlyList<string>? Refusals { get; private set; }

    /// <summary>
    /// Completed when the user has signed out or in. Each session has its own, also the time between two of them, and keeps it when its
    /// tokens are renewed: so it tells whose a request is.
    /// </summary>
    internal Task End => end.Task;

    internal WebToken? IDToken => WebToken.TryRead(_authenticationModel?.IDToken);

    public bool HasActiveSession() => AccessToken is { Length: > 0 };

    /// <summary>Restores what the last run has kept, as soon as the system's store for secrets has answered.</summary>
    internal async Task Restore()
    {
        await Credentials.Open(ZekoIdSettings.SessionKey);
        if (HasActiveSession()) return;
        var owner = settings.GetString(ZekoIdSettings.SessionKey, "");
        if (owner.Length == 0) Credentials.Delete(ZekoIdSettings.SessionKey);
        else if (Credentials.Get(ZekoIdSettings.SessionKey) is { } kept)
        {
            if (AuthenticationModel.Read(kept) is not { } model) log.Error("The stored session cannot be read.");
            else if (owner == FormerOwner || owner == OwnerOf(model)) Take(model);
        }
    }

    /// <summary>Begins a session.</summary>
    internal void SetAuthentication(AuthenticationModel model)
    {
        EndThis();
        Keep(model);
    }

    internal void Clear()
    {
        EndThis();
        Take(null);
        Credentials.Delete(ZekoIdSettings.SessionKey);
        settings.DeleteString(ZekoIdSettings.SessionKey);
    }

    public Task<HttpResponse> Refresh()
    {
        // A refresh token works once: calls during a running request share its answer.
        if (refreshing is not { IsCompleted: false }) refreshing = Renew();
        return refreshing;
    }

    internal bool IsTokenExpired() => WebToken.TryRead(AccessToken)?.HasExpired(Clock.UtcNow) ?? true;

    private void EndThis()
    {
        Loop.Post(end.SetResult); // who waits for it must not act in the middle of a sign-out
        (end, refreshing) = (new(), null);
    }

    private void Keep(AuthenticationModel model)
    {
        Take(model);
        Credentials.Set(ZekoIdSettings.SessionKey, JsonConvert.SerializeObject(model));
        settings.SetString(ZekoIdSettings.SessionKey, OwnerOf(model));
    }

    private static string OwnerOf(AuthenticationModel model) => WebToken.TryRead(model.IDToken)?.Subject ?? FormerOwner;

    private async Task<HttpResponse> Renew()
    {
        if (_authenticationModel is not { AccessToken.Length: > 0 } before) return new(403);
        if (!await configuration.FindIdentity())
            return new(0, Exception: new CoreNetworkException("The identity provider is out of reach."));
        var answer = await http.Post(configuration.OpenIDConfiguration!.TokenEndpoint, null, timeoutInSeconds: TimeOut, form: new()
        {
            ["client_id"] = configuration.ClientId,
            ["grant_type"] = "refresh_token",
            ["refresh_token"] = before.RefreshToken ?? "",
            ["scope"] = ZekoIdSettings.Scope,
        });
        if (_authenticationModel != before) return new(0, Exception: new SessionEndedException());
        if (answer.StatusCode == 200 && AuthenticationModel.Read(answer.Data) is { } renewed)
        {
            Keep(renewed.KeepingFrom(before));
            log.Info("Auth data was set");
            return answer with { Data = null };
        }
        if (IsRefusal(answer))
        {
            log.Info("Clearing session...");
            var account = IDToken?.Subject;
            Clear();
            Refused?.Invoke();
            if (account is not null && (string?)JObject.Parse(answer.Data!)["error_description"] == "account_deleted")
            {
                deletedAccount = account;
                accountDeleted?.Invoke(account);
            }
        }
        return answer with { StatusCode = answer.StatusCode == 200 ? 502 : answer.StatusCode, Data = null };
    }

    /// <summary>
    /// Whether the account service itself says that the session is over. Proxies and the networks of hotels answer with many of
    /// the same numbers, but not with its words.
    /// </summary>
    private static bool IsRefusal(HttpResponse answer)
    {
        if (answer is not { StatusCode: 400 or 401, Data: { } text }) return false;
        try { return JToken.Parse(text) is JObject refusal && refusal["error"] is JValue { Value: "invalid_grant" }; }
        catch (JsonException) { return false; }
    }

    private void Take(AuthenticationModel? model)
    {
        _authenticationModel = model;
        var token = WebToken.TryRead(AccessToken);
        (Consents, Refusals) = (token?.Consents, token?.Refusals);
    }
}
