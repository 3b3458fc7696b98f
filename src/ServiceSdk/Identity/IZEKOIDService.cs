using ServiceSdk.Http;
using ServiceSdk.Sessions;

namespace ServiceSdk.Identity;

/// <summary>
/// The account. People sign in, change and delete it in the system's browser; each answer has status 200 when they came
/// back from there, 417 when they took too long, and 0 when they gave up.
/// </summary>
public interface IZEKOIDService
{
    bool IsAuthenticated { get; }

    event Action? OnAuthenticationChanged;
    event Action? OnInitialized;
    event Action? OnAccountDeleted;

    /// <summary>Raised with the id of an account that was deleted, also on another device, after its user has been signed out.</summary>
    event Action<string>? AccountErased
    {
        add { }
        remove { }
    }

    /// <summary>Raised when a parent has been asked for consent although the app no longer waited for that.</summary>
    event Action? ParentAskedLate
    {
        add { }
        remove { }
    }

    void InitializeService();

    Task<HttpResponse> Register(bool adult, bool useTimeout, int timeoutInSeconds, bool hideExternalLogin);
    Task<HttpResponse> Login(bool adult, bool useTimeout, int timeoutInSeconds, bool hideExternalLogin);
    Task<HttpResponse> RegisterPlayAccount(bool useTimeout, int timeoutInSeconds);

    /// <summary>Asks a parent for consent, and takes over at once what they have agreed to.</summary>
    Task<HttpResponse> InitiateVPC();

    /// <summary>Asks a parent for consent, who may answer later.</summary>
    Task<HttpResponse> InitiateVPCAsyncFlow();

    /// <summary>Takes tokens that another device has got for this one.</summary>
    Task<HttpResponse> LoginFromDeviceFlow(AuthenticationModel data);
    Task Logout();
    Task<HttpResponse> Upgrade(bool adult, bool useTimeout, int timeoutInSeconds);

    /// <param name="isOver">Ends the visit: whoever uses the app from then on must not get to the page.</param>
    Task<HttpResponse> EditProfile(bool useTimeout, int timeoutInSeconds, CancellationToken isOver = default);
    Task<HttpResponse> OpenProfileSecurity(bool useTimeout, int timeoutInSeconds);
    Task<HttpResponse> OpenAccountDeletion(bool useTimeout, int timeoutInSeconds);
    Task<HttpResponse> CreateGuestAccount();

    /// <summary>Asks the service whether the account is still there, and signs out when it is not.</summary>
    Task<bool> IsAccountDeleted();
}
