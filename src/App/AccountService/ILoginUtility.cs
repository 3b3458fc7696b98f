namespace App.AccountService;

/// <summary>The user's account as the screens see it.</summary>
public interface ILoginUtility
{
    event Action<bool>? OnAuthenticationChanged;

    /// <summary>Raised before the user signs out. The sign-out waits for the returned tasks, but not for long.</summary>
    event Func<Task>? SigningOut;

    bool IsAuthenticated { get; }

    Task RefreshLoginSession();

    /// <summary>Whether the user may share photos.</summary>
    Consent PhotoConsent { get; }

    /// <summary>
    /// Whether the app may offer by itself to have a grown-up asked about photos. It does so once a day for each user, also after a
    /// "No thanks"; the buttons always do.
    /// </summary>
    bool MayOfferConsent { get; }
    void NoteConsentOffer();

    /// <summary>
    /// Returns the opposite of what its name says: true if consent has not been requested within the last day. <see cref="PhotoConsent"/>
    /// tells it plainly.
    /// </summary>
    bool HasRequestedConsentRecently();
    Task AttemptLogin();
    Task AttemptLogout();
    Task InitiateVpcFlowAsync(Action? vpcFlowSuccessAction);

    /// <summary>Opens the account's page, on which it can be deleted.</summary>
    /// <param name="isOver">Ends the way there: a grown-up has left the app to a child.</param>
    void AttemptEditProfile(CancellationToken isOver = default);
}
