using Foundation.Logging;
using ServiceSdk.Configuration;
using ServiceSdk.Http;
using ServiceSdk.Sessions;

namespace ServiceSdk.Profile;

internal sealed class ProfileService(IHttpService http, ConfigurationManager configuration, IAvatarService avatars, Session session)
    : IProfileService
{
    private const float TimeOut = 15;
    private static readonly ILog log = LogManager.GetLogger<ProfileService>();

    public IUserProfile? UserProfile { get; private set; }

    public event Action? OnProfileUpdateEvent;

    public async Task<IUserProfile?> Download()
    {
        log.Info("Profile service - Start get userinfo");
        if (!await configuration.FindIdentity()) return null;
        var answer = await http.Get(configuration.OpenIDConfiguration!.UserInfoEndpoint, authenticate: true, timeoutInSeconds: TimeOut);
        if (answer.StatusCode != 200 || Profile.UserProfile.Read(answer.Data) is not { } profile)
        {
            log.Info($"Profile service - Request failed with following exception: {answer.StatusCode} {answer.Exception?.Message}");
            return null;
        }
        log.Info("Profile service - Get userinfo ok, creating user profile");
        log.Info("Profile service - not webgl, downloading avatar");
        profile.Avatar = await avatars.FetchAvatar(profile.UserID, AvatarImageType.Head);
        if (profile.Avatar is not null) log.Info("Avatar downloaded");
        // The user may have signed out during the download.
        if (WebToken.TryRead(session.AccessToken)?.Subject != profile.UserID) return null;
        UserProfile = profile;
        log.Info("Profile service - calling on profile update event");
        OnProfileUpdateEvent?.Invoke();
        return profile;
    }

    public void Clear() => UserProfile = null;

    /// <summary>Makes a profile of the session's ID token, which serves until the service has sent the full one.</summary>
    internal void TakeFromSession() => UserProfile = session.IDToken is { } token ? Profile.UserProfile.Read($"{token.Claims}") : null;
}
