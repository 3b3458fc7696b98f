using App.AccountService;
using App.Counts;
using App.Data;
using App.Data.UserData;
using App.Utility;
using Engine.Injection;
using Engine.Machine;
using Engine.Time;
using Foundation.Logging;
using ServiceSdk.Http;
using ServiceSdk.Profile;

namespace App.Settings.Account;

/// <summary>Signs the user in, requests missing consent from a parent, and signs out if the account was deleted.</summary>
public sealed class LoginUtility : ILoginUtility, IInitialize, IDisposable
{
    private const int ParentalConsentRequestDuration = 24; // hours
    private const double LongestFarewell = 3; // seconds
    private static readonly TimeSpan betweenOffers = TimeSpan.FromDays(1);

    private readonly IMoskLogger logger = new MoskLogger<LoginUtility>();
    private readonly IAppFocusUtility appFocusUtility;
    private readonly UserOnboardingManager userOnboardingManager;
    private readonly CoinRoom coins;
    private readonly AccountRoom accounts;
    private readonly ISessionFacade sessionFacade;
    private readonly IProfileServiceFacade profileServiceFacade;
    private readonly IIdServiceFacade idService;
    private readonly IConnectionTestUtility connection;
    private Task signingIn = Task.CompletedTask, signingOut = Task.CompletedTask;
    private Action? whenParentIsAsked;

    public LoginUtility(
        IAppFocusUtility appFocusUtility, UserOnboardingManager userOnboardingManager, CoinRoom coins, AccountRoom accounts,
        ISessionFacade sessionFacade, IProfileServiceFacade profileServiceFacade, IIdServiceFacade idService,
        IConnectionTestUtility connection)
    {
        this.appFocusUtility = appFocusUtility;
        this.userOnboardingManager = userOnboardingManager;
        this.coins = coins;
        this.accounts = accounts;
        this.sessionFacade = sessionFacade;
        this.profileServiceFacade = profileServiceFacade;
        this.idService = idService;
        this.connection = connection;
        idService.OnAuthenticationChanged += isAuthenticated =>
        {
            if (isAuthenticated) userOnboardingManager.UpdateUserLoggedInSuccessfully(); // also long after the attempt
            OnAuthenticationChanged?.Invoke(isAuthenticated);
        };
    }

    public event Action<bool>? OnAuthenticationChanged;
    public event Func<Task>? SigningOut;

    public bool IsAuthenticated => idService.IsAuthenticated;

    private string UserId => profileServiceFacade.CurrentUser;

    public void Initialize()
    {
        if (IsAuthenticated) userOnboardingManager.UpdateUserLoggedInSuccessfully();
        profileServiceFacade.OnProfileUpdated += OnProfileUpdated;
        idService.ParentAskedLate += OnParentAskedLate;
    }

    public void Dispose()
    {
        profileServiceFacade.OnProfileUpdated -= OnProfileUpdated;
        idService.ParentAskedLate -= OnParentAskedLate;
    }

    /// <summary>Repeated calls share the running attempt; otherwise each would open a page in the browser.</summary>
    public Task AttemptLogin() => signingIn.IsCompleted ? signingIn = SignIn() : signingIn;

    private async Task SignIn()
    {
        AnalyticsEventBus.ZekoAccountLoginAttemptEvent.Publish();
        if (!await connection.CheckConnectionWithNotification())
        {
            AnalyticsEventBus.ZekoAccountLoginFailedEvent.Publish(); // the browser would only show an error, and is not opened
            return;
        }
        appFocusUtility.SetWebViewState(true);
        logger.Debug("Attempting login.");
        // All accounts may be used on all devices. Grown-ups tell on the page that they are some: the year of birth that this
        // device knows is the parent's who has answered the question about usage data.
        var response = await idService.LogIn(isAdult: false);
        logger.Verbose($"Attempted login. Status code: {response.StatusCode}.");
        if (response.IsSuccessfulHttpRequest()) await OnLoginSucceeded();
        else OnLoginFailed(response);
    }

    /// <summary>Repeated calls share the running sign-out; otherwise the last one could sign out the next user.</summary>
    public Task AttemptLogout() => signingOut.IsCompleted ? signingOut = SignOut() : signingOut;

    private async Task SignOut()
    {
        var user = UserId;
        try
        {
            if (IsAuthenticated && SigningOut is { } steps)
                await Task.WhenAny(Task.WhenAll(steps.GetInvocationList().Cast<Func<Task>>().Select(static step => step())),
                    Frames.RealDelay(LongestFarewell));
            if (IsAuthenticated && UserId != user) return; // another one has signed in meanwhile
            await idService.LogOut();
        }
        catch (Exception error)
        {
            logger.Error($"Logout Failed. Error: {error.Message}.");
            return;
        }
        logger.Info("Logout Succeeded.");
        coins.ResetTotalCoinCount();
        coins.Save(); // otherwise the coins would be back after the next start
    }

    /// <summary>Signs out. Quits the app if this fails, so that nobody continues with another user's account.</summary>
    public async Task ForceLogoutAsync()
    {
        logger.Info("Forcing log out.");
        try
        {
            await idService.LogOut();
        }
        catch (Exception error)
        {
            logger.Error($"Failed to logout, force quit app: {error}.");
            Host.Quit();
        }
    }

    public async Task InitiateVpcFlowAsync(Action? vpcFlowSuccessAction)
    {
        logger.Debug("Initiating VPC Flow.");
        if (!await connection.CheckConnectionWithNotification()) return;
        whenParentIsAsked = vpcFlowSuccessAction;
        var response = await idService.InitiateVpcAsyncFlow();
        if (response is { StatusCode: 0, Exception: null })
        {
            logger.Info("Verified Parental Consent flow was cancelled.");
            return;
        }
        if (!response.IsSuccessfulHttpRequest())
        {
            logger.Error($"Verified Parental Consent flow failed. Error: {response.GetErrorMessage()}.");
            if (IsAuthenticated) TellFailure(response); // the account may have been deleted elsewhere
            return;
        }
        await OnParentAsked();
    }

    public Consent PhotoConsent =>
        sessionFacade.HasPhotoSharingConsentBeenGiven() ? Consent.Given
        : sessionFacade.HasPhotoSharingConsentBeenRefused() ? Consent.Refused
        : HasRequestedConsentRecently() ? Consent.Unasked
        : Consent.Asked;

    /// <summary>An offer that seems to be made later than now is older: the clock was set back.</summary>
    public bool MayOfferConsent =>
        PhotoConsent == Consent.Unasked && (Clock.UtcNow - accounts.GetConsentOfferTime(UserId)).Duration() > betweenOffers;

    public void NoteConsentOffer() => accounts.SetConsentOfferTimeToNow(UserId);

    public bool HasRequestedConsentRecently()
    {
        var (requested, now) = (accounts.GetParentalConsentRequestTime(UserId), Clock.LocalNow);
        var isExpired = requested.AddHours(ParentalConsentRequestDuration) < now;
        logger.Debug($"Is VPC Flow expired? {isExpired}. Last request time: {requested}, current time {now}.");
        return isExpired;
    }

    public async Task RefreshLoginSession()
    {
        if (await sessionFacade.RefreshSession() is not { } response) return;
        if (!response.IsSuccessfulHttpRequest())
            logger.Error(
                $"Failed to refresh ZEKO login session. Status code: {response.StatusCode}. Error: {response.Exception?.Message}.");
        logger.Debug("Session Refreshed.");
    }

    public void AttemptEditProfile(CancellationToken isOver = default) => EditProfile(isOver).Unawaited();

    private async Task EditProfile(CancellationToken isOver)
    {
        if (!await connection.CheckConnectionWithNotification()) return;
        var response = await idService.EditProfile(isOver);
        if (IsAuthenticated) TellFailure(response); // as above
        await RefreshLoginSession(); // consents may have been withdrawn there, and tokens contain them
    }

    /// <summary>Tells what the user cannot know: not that they have given up, or have taken too long on the page.</summary>
    private static void TellFailure(HttpResponse response)
    {
        if (response is { StatusCode: >= 500 } or { Exception: CoreNetworkException or IOException })
            NavigationEventBus.OnAnswerMissing.Publish();
    }

    private void OnParentAskedLate() => OnParentAsked().Unawaited();

    private async Task OnParentAsked()
    {
        if (!IsAuthenticated) return; // the child who asked has signed out since
        accounts.SetParentalConsentRequestTimeToNow(UserId);
        accounts.Save();
        logger.Debug("Verified Parental Consent flow succeeded.");
        await RefreshLoginSession(); // the parent may have answered already
        whenParentIsAsked?.Invoke();
    }

    private async Task OnLoginSucceeded()
    {
        // After a no the child decides when to ask again.
        if (MayOfferConsent)
        {
            NoteConsentOffer();
            await InitiateVpcFlowAsync(vpcFlowSuccessAction: null);
        }
        logger.Debug("Validating child tracking consent.");
        AnalyticsEventBus.ZekoAccountLoginSucceededEvent.Publish();
        appFocusUtility.SetWebViewState(false);
        logger.Info($"Login Succeeded. Profile Id: {UserId}.");
    }

    private void OnLoginFailed(HttpResponse response)
    {
        AnalyticsEventBus.ZekoAccountLoginFailedEvent.Publish();
        appFocusUtility.SetWebViewState(false);
        if (response.Exception is { } exception) logger.Error($"Login Failed. Error: {exception.Message}.");
        TellFailure(response);
    }

    private void OnProfileUpdated(IUserProfile? userProfile)
    {
        logger.Info($"User Profile updated. Is logged in: {userProfile is not null}.");
        if (userProfile is null) AttemptLogout().Unawaited();
    }
}

internal sealed class LoginUtilityInstaller : Installer
{
    public override void InstallBindings() => Bind<LoginUtility>().ToInterfaces().AtOnce();
}
