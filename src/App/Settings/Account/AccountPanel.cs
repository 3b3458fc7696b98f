/*
 * Switches between a signed-in and a signed-out view and shows the state of the cloud sync.
 * Created wires the buttons, Enabled subscribes to sign-in, profile and sync events, and Disabled
 * ends these subscriptions. The button handlers only start an action; the views change when an
 * event arrives. InjectDependencies must run before the panel is enabled, because Enabled already
 * uses the services.
 */
using App.AccountService;
using App.Data;
using App.Play;
using App.UI.Texts;
using App.UI.Tweeners;
using App.Utility;
using App.Utility.Texts;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Localization;
using ServiceSdk.Profile;

namespace App.Settings.Account;

/// <summary>Shows the signed-in user, and whether the progress is synced to the cloud.</summary>
public sealed class AccountPanel : Component
{
    /// <summary>Seconds after a tap in which further taps are ignored.</summary>
    private const float TimeLimit = 3;

    private IGameModel gameModel = null!;
    private ILoginUtility loginUtility = null!;
    private IProfileServiceFacade profileServiceFacade = null!;
    private ISyncController syncController = null!;
    /// <summary>
    /// The sync subscription, held from Enabled to Disabled; null until the panel is first enabled.
    /// </summary>
    private IDisposable? syncUpdates;

    [Designed]
    public SceneObject loggedInView = null!, loggedOutView = null!, syncSucceededView = null!, syncFailedView = null!,
        syncingView = null!;
    [Designed] public ContentChange contentChange = null!;
    [Designed] public Picture accountImage = null!;
    [Designed] public Label accountName = null!, timestampText = null!;
    [Designed] public Button loginButton = null!, logoutButton = null!, tryAgainButton = null!;

    public void InjectDependencies(IGameModel gameModel, ILoginUtility loginUtility, IProfileServiceFacade profileServiceFacade,
        ISyncController syncController)
    {
        this.gameModel = gameModel;
        this.loginUtility = loginUtility;
        this.profileServiceFacade = profileServiceFacade;
        this.syncController = syncController;
    }

    public void Login() => loginUtility.AttemptLogin().Unawaited();

    public void Logout()
    {
        loginButton.Limit(); // this button appears where the other one was, and must not receive the second tap of a double tap
        loginUtility.AttemptLogout().Unawaited();
    }

    public void RetrySync() => gameModel.SyncStateController(isLoginSync: false);

    /// <summary>
    /// Shows exactly one of the three sync views: Failure, for instance, sets them to false, false
    /// and true. NotSynced leaves everything as it was, and an undefined value throws before
    /// anything changes.
    /// </summary>
    public void SetStateSyncView(SyncState state)
    {
        if (state.State == SyncResult.NotSynced) return;
        if (!Enum.IsDefined(state.State)) throw new ArgumentOutOfRangeException(nameof(SyncState.State), state.State, null);
        if (state.State == SyncResult.Success)
            timestampText.ShowComposed(() => LocalizationManagerFacade.CurrentLocale.WriteTime(state.SyncTimestamp));
        (syncingView.Active, syncSucceededView.Active, syncFailedView.Active) =
            (state.State == SyncResult.InProgress, state.State == SyncResult.Success, state.State == SyncResult.Failure);
    }

    /// <summary>
    /// If the right view is already up, as when true arrives while loggedInView is active, its
    /// content is only refreshed; otherwise the switch goes through contentChange. ShowAccount asks
    /// loginUtility again instead of taking the argument, so it shows the state at the moment it
    /// runs.
    /// </summary>
    public void OnAuthenticationChanged(bool isAuthenticated)
    {
        if (isAuthenticated == loggedInView.Active) ShowAccount();
        else contentChange.Play(ShowAccount);
    }

    /// <summary>
    /// Without a profile the name stays as it is, and only the picture is refreshed.
    /// </summary>
    public void OnUserProfileUpdated(IUserProfile? profile)
    {
        ShowAvatar();
        if (profile is not null) accountName.Text = profile.DisplayName;
    }

    protected override void Created()
    {
        loginButton.OnClick(Login).WithTimeLimit(TimeLimit);
        logoutButton.OnClick(Logout).WithTimeLimit(TimeLimit);
        tryAgainButton.OnClick(RetrySync).WithTimeLimit(TimeLimit);
    }

    protected override void Enabled()
    {
        loginUtility.OnAuthenticationChanged += OnAuthenticationChanged;
        profileServiceFacade.OnProfileUpdated += OnUserProfileUpdated;
        // Sync updates are not received while the panel is disabled, so the current state is shown
        // first and later ones come through the subscription.
        SetStateSyncView(syncController.SyncState);
        syncUpdates = NavigationEventBus.OnSyncUpdated.Subscribe(SetStateSyncView);
        ShowAccount();
    }

    /// <summary>
    /// Removes the same handlers that Enabled adds; otherwise enabling the panel again would make
    /// each event run them twice.
    /// </summary>
    protected override void Disabled()
    {
        loginUtility.OnAuthenticationChanged -= OnAuthenticationChanged;
        profileServiceFacade.OnProfileUpdated -= OnUserProfileUpdated;
        syncUpdates?.Dispose();
    }

    private void ShowAccount()
    {
        var isAuthenticated = loginUtility.IsAuthenticated;
        (loggedInView.Active, loggedOutView.Active) = (isAuthenticated, !isAuthenticated);
        // When signed out, the name and picture keep their old values until the next sign-in
        // replaces them.
        if (!isAuthenticated) return;
        ShowAvatar();
        accountName.Text = profileServiceFacade.CurrentName;
    }

    /// <summary>
    /// Without an avatar the picture is switched off, and it comes back on as soon as a sprite is
    /// there at a later call.
    /// </summary>
    private void ShowAvatar()
    {
        accountImage.Sprite = profileServiceFacade.AvatarSprite;
        accountImage.On = profileServiceFacade.AvatarSprite is not null;
    }
}
