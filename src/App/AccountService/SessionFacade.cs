using ServiceSdk.Http;
using ServiceSdk.Sessions;

namespace App.AccountService;

/// <summary>Provides the permissions of the signed-in user.</summary>
public interface ISessionFacade
{
    bool HasPhotoSharingConsentBeenGiven();

    /// <summary>Returns whether a grown-up was asked and has said no.</summary>
    bool HasPhotoSharingConsentBeenRefused();
    bool HasAnalyticsConsentBeenGiven();
    string? GetAccessToken();

    /// <summary>Returns null if no user is signed in or if a refresh is already running.</summary>
    Task<HttpResponse?> RefreshSession();
}

public sealed class SessionFacade : ISessionFacade
{
    private const string PhotoSharingConsentPath = "consent://global/share-photos",
        AnalyticsConsentPath = "consent://global/analytic-cookies";

    private ISession session = null!;
    private bool isSessionRefreshing;

    public void InjectDependencies(ISession session) => this.session = session;

    public bool HasPhotoSharingConsentBeenGiven() => session.Consents?.Contains(PhotoSharingConsentPath) == true;
    public bool HasPhotoSharingConsentBeenRefused() => session.Refusals?.Contains(PhotoSharingConsentPath) == true;
    public bool HasAnalyticsConsentBeenGiven() => session.Consents?.Contains(AnalyticsConsentPath) == true;
    public string? GetAccessToken() => session.AccessToken;

    public async Task<HttpResponse?> RefreshSession()
    {
        if (isSessionRefreshing || !session.HasActiveSession()) return null;
        isSessionRefreshing = true;
        try { return await session.Refresh(); }
        finally { isSessionRefreshing = false; }
    }
}
