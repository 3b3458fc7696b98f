using App.AccountService;
using App.Data;
using Engine.Injection;
using Engine.Pictures;
using ServiceSdk.Profile;
using ServiceSdk.Windows;


/// <summary>
/// Account services for programs without accounts: nothing is synced, nobody can sign in, and the age question counts as answered.
/// </summary>
internal sealed class NoAccount : ISyncController, ILoginUtility, IProfileServiceFacade, IUIManagerFacade
{
    public event Action<bool>? OnAuthenticationChanged { add { } remove { } }
    public event Func<Task>? SigningOut { add { } remove { } }
    public event Action<IUserProfile?>? OnProfileUpdated { add { } remove { } }
    public event Action? OnTrackingConsentChanged { add { } remove { } }

    public SyncState SyncState { get; } = new();
    public void SyncAll(bool isLoginSync, Action? onChange) { }
    public Task<AppStateSyncResult> SyncCoinCount() => Done;
    public Task<AppStateSyncResult> SyncRacingStats() => Done;
    public Task<AppStateSyncResult> SyncTrainingState() => Done;
    public Task<AppStateSyncResult> SyncFavoriteState(bool isLoginSync) => Done;
    public Task<ResetResult> ResetProgress(Action? onChange) => Task.FromResult(ResetResult.Done);

    public bool IsAuthenticated => false;
    public Task RefreshLoginSession() => Task.CompletedTask;
    public Consent PhotoConsent => Consent.Asked;
    public bool MayOfferConsent => false;
    public void NoteConsentOffer() { }
    public bool HasRequestedConsentRecently() => false;
    public Task AttemptLogin() => Task.CompletedTask;
    public Task AttemptLogout() => Task.CompletedTask;
    public Task InitiateVpcFlowAsync(Action? vpcFlowSuccessAction) => Task.CompletedTask;
    public void AttemptEditProfile(CancellationToken isOver) { }

    public bool HasUserProfile => false;
    public Sprite? AvatarSprite => null;
    public string DisplayName => "";
    public string UserID => "";

    public void ShowParentalGate(Action<Result> resultCallback, bool closeCurrent) => resultCallback(Result.IsParent);
    public void CloseCurrentWindow() { }
    public void CloseWindows() { }
    public void OpenWindow(Action<AgeGateResponseModel> onComplete, bool closeCurrent) => onComplete(new());
    public void OfferWindow(Action<AgeGateResponseModel> onComplete, bool closeCurrent) => onComplete(new());
    public AgeGateStatus GetStatus() => AgeGateStatus.Child;
    public bool HasTrackingConsent() => false;
    public void RevokeTrackingConsent() { }
    public void GrantTrackingConsent() { }
    public void OnClosedEvent(AgeGateResponseModel response) { }

    private static Task<AppStateSyncResult> Done => Task.FromResult(new AppStateSyncResult(IsLocalOutdated: false, Success: true));

    /// <summary>A nested installer is not found automatically, so only programs that ask for it run without an account.</summary>
    public sealed class Bindings : Installer
    {
        public override void InstallBindings() => Bind<NoAccount>().ToInterfaces();
    }
}
