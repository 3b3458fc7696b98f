using Foundation.Logging;
using ServiceSdk;
using ServiceSdk.Http;
using ServiceSdk.Identity;

namespace App.AccountService;

/// <summary>
/// Access to the user's account. Its pages open in the browser; a response with status 0 means that the user has cancelled.
/// Programs without accounts always respond in this way.
/// </summary>
public interface IIdServiceFacade
{
    /// <summary>Raised with whether a user is signed in.</summary>
    event Action<bool>? OnAuthenticationChanged;

    /// <inheritdoc cref="IZEKOIDService.AccountErased"/>
    event Action<string>? AccountErased;

    /// <inheritdoc cref="IZEKOIDService.ParentAskedLate"/>
    event Action? ParentAskedLate;

    bool IsAuthenticated { get; }

    Task<HttpResponse> OpenAccountDeletion();

    /// <inheritdoc cref="IZEKOIDService.EditProfile"/>
    Task<HttpResponse> EditProfile(CancellationToken isOver = default);
    Task LogOut();
    Task<HttpResponse> LogIn(bool isAdult);

    /// <summary>Requests consent from a parent, who may answer later.</summary>
    Task<HttpResponse> InitiateVpcAsyncFlow();
}

public sealed class IdServiceFacade : IIdServiceFacade, IDisposable
{
    private const int PageTimeout = 300, LoginTimeout = 100;
    private static readonly Task<HttpResponse> cancelled = Task.FromResult(new HttpResponse(0));

    private readonly IMoskLogger logger = new MoskLogger<IdServiceFacade>();

    public IdServiceFacade(IZEKOIDService? idService)
    {
        IDService = idService;
        if (idService is null) return;
        NavigationEventBus.OnScreenChanging.Subscribe(LeaveLevelFree);
        idService.OnAuthenticationChanged += DispatchOnAuthenticationChanged;
        idService.OnAccountDeleted += OnAccountDeleted;
    }

    public event Action<bool>? OnAuthenticationChanged;
    public event Action<string>? AccountErased
    {
        add => IDService?.AccountErased += value;
        remove => IDService?.AccountErased -= value;
    }

    public event Action? ParentAskedLate
    {
        add => IDService?.ParentAskedLate += value;
        remove => IDService?.ParentAskedLate -= value;
    }

    public IZEKOIDService? IDService { get; }
    public bool IsAuthenticated => IDService?.IsAuthenticated == true;

    public Task<HttpResponse> OpenAccountDeletion() => IDService?.OpenAccountDeletion(useTimeout: true, PageTimeout) ?? cancelled;
    public Task<HttpResponse> EditProfile(CancellationToken isOver = default) =>
        IDService?.EditProfile(useTimeout: true, PageTimeout, isOver) ?? cancelled;
    public Task LogOut() => IDService?.Logout() ?? Task.CompletedTask;
    public Task<HttpResponse> LogIn(bool isAdult) =>
        IDService?.Login(isAdult, useTimeout: true, LoginTimeout, hideExternalLogin: true) ?? cancelled;
    public Task<HttpResponse> InitiateVpcAsyncFlow() => IDService?.InitiateVPCAsyncFlow() ?? cancelled;

    /// <summary>Removes all listeners, because the service continues to exist when the app's scenes are replaced.</summary>
    public void Dispose()
    {
        if (IDService is null) return;
        NavigationEventBus.OnScreenChanging.Unsubscribe(LeaveLevelFree);
        IDService.OnAuthenticationChanged -= DispatchOnAuthenticationChanged;
        IDService.OnAccountDeleted -= OnAccountDeleted;
    }

    /// <summary>Closes the note that people are in the browser, if a level comes. What they do there still counts.</summary>
    private static void LeaveLevelFree(UiScreenType screen)
    {
        if (screen == UiScreenType.LevelPlayScreen) ZEKORoot.AsyncProcessor?.OnNativeViewClosed("");
    }

    private void DispatchOnAuthenticationChanged()
    {
        logger.Debug($"Authentication changed. Is authenticated: {IsAuthenticated}.");
        OnAuthenticationChanged?.Invoke(IsAuthenticated);
    }

    private void OnAccountDeleted()
    {
        logger.Info("Account deleted.");
        DispatchOnAuthenticationChanged();
    }
}
