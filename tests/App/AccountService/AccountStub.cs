using App.AccountService;
using Engine.Pictures;
using ServiceSdk.Http;
using ServiceSdk.Identity;
using ServiceSdk.Profile;
using ServiceSdk.Sessions;
using ServiceSdk.Windows;

namespace App.Tests.AccountService;

/// <summary>An account service whose answers are set by the test.</summary>
internal sealed class AccountStub : IZEKOIDService, ISession, IProfileService, IImageService
{
    public event Action? OnAuthenticationChanged;
    public event Action? OnInitialized { add { } remove { } }
    public event Action? OnAccountDeleted;
    public event Action<string>? AccountErased;
    public event Action? ParentAskedLate;
    public event Action? OnProfileUpdateEvent;

    public List<string> Calls { get; } = [];
    public HttpResponse LoginAnswer { get; set; } = new(200);
    public HttpResponse ConsentAnswer { get; set; } = new(200);
    public Task LoginStep { get; set; } = Task.CompletedTask;
    public Func<Task> LogoutStep { get; set; } = static () => Task.CompletedTask;
    public TaskCompletionSource<HttpResponse> RefreshAnswer { get; set; } = new();
    public Dictionary<string, TaskCompletionSource<Sprite?>> Avatars { get; } = [];

    public bool IsAuthenticated { get; private set; }
    public string? AccessToken => IsAuthenticated ? "token" : null;
    public IReadOnlyList<string>? Consents { get; set; }
    public IReadOnlyList<string>? Refusals { get; set; }
    public IUserProfile? UserProfile { get; private set; }

    public void Become(string? user)
    {
        (IsAuthenticated, UserProfile) = (user is not null, user is null ? null : new Profile(user));
        OnAuthenticationChanged?.Invoke();
        if (user is not null) OnProfileUpdateEvent?.Invoke();
    }

    public void AskParentLate() => ParentAskedLate?.Invoke();

    public void DeleteAccount()
    {
        var account = UserProfile!.UserID;
        (IsAuthenticated, UserProfile) = (false, null);
        OnAccountDeleted?.Invoke();
        AccountErased?.Invoke(account);
    }

    public Sprite? FetchCreationSprite(string creationId, bool thumbnail) => null;
    public Task<Sprite?> FetchImage(string url, bool useAuthorization) => Task.FromResult<Sprite?>(null);
    public Task<Sprite?> FetchAddressableSprite(string address) => Task.FromResult<Sprite?>(null);

    public async Task<HttpResponse> Login(bool adult, bool useTimeout, int timeoutInSeconds, bool hideExternalLogin)
    {
        Calls.Add($"login {(adult ? "adult" : "child")} {timeoutInSeconds}");
        await LoginStep;
        return LoginAnswer;
    }

    public Task<HttpResponse> InitiateVPCAsyncFlow() => Answer(ConsentAnswer, "consent");

    public async Task Logout()
    {
        Calls.Add("logout");
        await LogoutStep();
        Become(null);
    }

    public bool HasActiveSession() => IsAuthenticated;

    public Task<HttpResponse> Refresh()
    {
        Calls.Add("refresh");
        return RefreshAnswer.Task;
    }

    public Task<IUserProfile?> Download() => Task.FromResult(UserProfile);
    public void Clear() => UserProfile = null;
    public Task<Sprite?> FetchAvatar(string avatarId) => (Avatars[avatarId] = new()).Task;

    public void InitializeService() => throw new NotSupportedException();
    public Task<HttpResponse> Register(bool adult, bool useTimeout, int timeoutInSeconds, bool hideExternalLogin) =>
        throw new NotSupportedException();
    public Task<HttpResponse> RegisterPlayAccount(bool useTimeout, int timeoutInSeconds) => throw new NotSupportedException();
    public Task<HttpResponse> InitiateVPC() => throw new NotSupportedException();
    public Task<HttpResponse> LoginFromDeviceFlow(AuthenticationModel data) => throw new NotSupportedException();
    public Task<HttpResponse> Upgrade(bool adult, bool useTimeout, int timeoutInSeconds) => throw new NotSupportedException();
    public Task<HttpResponse> EditProfile(bool useTimeout, int timeoutInSeconds, CancellationToken isOver) =>
        throw new NotSupportedException();
    public Task<HttpResponse> OpenProfileSecurity(bool useTimeout, int timeoutInSeconds) => throw new NotSupportedException();
    public Task<HttpResponse> OpenAccountDeletion(bool useTimeout, int timeoutInSeconds) => throw new NotSupportedException();
    public Task<HttpResponse> CreateGuestAccount() => throw new NotSupportedException();
    public Task<bool> IsAccountDeleted() => throw new NotSupportedException();

    private Task<HttpResponse> Answer(HttpResponse answer, string call)
    {
        Calls.Add(call);
        return Task.FromResult(answer);
    }

    private sealed record Profile(string UserID) : IUserProfile
    {
        public string DisplayName => UserID;
        public string Username => UserID;
        public string Country => "";
        public AccountLevel AccountLevel => AccountLevel.PlayAccount;
        public Texture? Avatar => null;
        public IReadOnlyList<string> Consents => [];
    }
}

/// <summary>The user's age status and consent to analytics, both set by the test.</summary>
internal sealed class GateStub : IUIManagerFacade
{
    public AgeGateStatus Status { get; set; } = AgeGateStatus.Undecided;
    public bool IsCounted { get; set; } = true;

    public AgeGateStatus GetStatus() => Status;
    public bool HasTrackingConsent() => IsCounted;
    public event Action? OnTrackingConsentChanged;
    public void RevokeTrackingConsent() => Count(false);
    public void GrantTrackingConsent() => Count(true);
    public void ShowParentalGate(Action<Result> resultCallback, bool closeCurrent) => throw new NotSupportedException();
    public void CloseCurrentWindow() => throw new NotSupportedException();
    public void CloseWindows() => throw new NotSupportedException();
    public void OpenWindow(Action<AgeGateResponseModel> onComplete, bool closeCurrent) => throw new NotSupportedException();
    public void OfferWindow(Action<AgeGateResponseModel> onComplete, bool closeCurrent) => throw new NotSupportedException();
    public void OnClosedEvent(AgeGateResponseModel response) => throw new NotSupportedException();

    private void Count(bool isCounted)
    {
        IsCounted = isCounted;
        OnTrackingConsentChanged?.Invoke();
    }
}
