using ServiceSdk.Http;
using ServiceSdk.Profile;
using ServiceSdk.Sessions;
using ServiceSdk.Settings;

namespace ServiceSdk.Identity;

/// <summary>What requests need of the session, and how far the account is trusted.</summary>
public sealed class AuthenticationProvider
{
    private readonly Session session;
    private readonly ISettingsStorage settings;

    internal AuthenticationProvider(Session session, ISettingsStorage settings) => (this.session, this.settings) = (session, settings);

    /// <summary>Raised when the services no longer accept the session.</summary>
    public event Action? ReceivedUnauthorized
    {
        add => session.Refused += value;
        remove => session.Refused -= value;
    }

    public AccountLevel AuthorizationLevel { get; private set; }

    public void Initialize() => AuthorizationLevel = (AccountLevel)settings.GetInt(ZekoIdSettings.LevelKey, 0);

    /// <summary>Takes over how far the account is trusted; without a profile it is not trusted at all.</summary>
    public void UpdateAuthentication(IUserProfile? profile)
    {
        AuthorizationLevel = profile?.AccountLevel ?? AccountLevel.None;
        settings.SetInt(ZekoIdSettings.LevelKey, (int)AuthorizationLevel);
    }

    /// <summary>
    /// The header with the user's access token; empty when nobody is signed in, or when the connection would not be private.
    /// </summary>
    public (string Name, string Value) GetAuthenticationToken(Uri uri) =>
        HasTokens() && (uri.Scheme == Uri.UriSchemeHttps || uri.IsLoopback) ? ("Authorization", "Bearer " + session.AccessToken) : ("", "");

    /// <inheritdoc cref="Session.End"/>
    internal Task SessionEnd => session.End;

    public Task<HttpResponse> RefreshSession() => session.Refresh();
    public bool IsTokenExpired() => session.IsTokenExpired();
    public bool HasTokens() => session.HasActiveSession();
}
