using App.Data;
using App.UI.Navigation;
using Foundation.Events;

namespace App;

/// <summary>Notifications that concern the whole app.</summary>
public static class NavigationEventBus
{
    /// <summary>The argument tells whether a connection was found.</summary>
    public static readonly Event<bool> OnInternetConnectionReturned = new();
    public static readonly Event OnNoInternetConnectionDetected = new();

    /// <summary>Raised when a request was refused or has got no answer, and the page itself shows what is missing.</summary>
    public static readonly Event OnAnswerMissing = new();

    /// <summary>
    /// Raised when a request was refused or has got no answer, with the term of a text that says what is not as the person wanted it: they
    /// may be on another page by now. It is told as soon as the reason is known.
    /// </summary>
    public static readonly Event<string> OnRequestFailed = new();

    /// <summary>
    /// Tells, on whichever page the person is by now, how something has ended that they began: the banner, and its terms if it has no
    /// fixed texts.
    /// </summary>
    public static readonly Event<NotificationIdentifier, string[]> OnNews = new();

    /// <summary>Raised at the first step of a screen change, with its target.</summary>
    public static readonly Event<UiScreenType> OnScreenChanging = new();

    /// <summary>Raised at the last step of a screen change, with its target.</summary>
    public static readonly Event<UiScreenType> OnScreenChanged = new();
    public static readonly Event<bool> OnConstructionSiteVisibilityUpdated = new();
    public static readonly Event<float, float> OnBoundariesChanged = new();

    /// <summary>Raised with whether the home field is about to be seen again, or is covered by a bundle's page.</summary>
    public static readonly Event<bool> OnShowSkuContainer = new();

    /// <summary>Raised when a full sync has changed and saved the local state.</summary>
    public static readonly Event OnSyncSucceeded = new();
    public static readonly Event<SyncState> OnSyncUpdated = new();

    /// <summary>Raised when another user has signed in, whose progress is shown from now on.</summary>
    public static readonly Event OnOwnerChanged = new();

    /// <summary>The number of the set to highlight on the home field.</summary>
    public static readonly Event<string> OnSkuHighlightRequest = new();
    public static readonly Event OnFullscreenInput = new();
    public static readonly Event OnResetProgress = new();

    /// <summary>Raised twice for a creation: with its number, and with the number followed by "_thumb".</summary>
    public static readonly Event<string> OnCreationDeleted = new();
    public static readonly Event<string> OnCreationCreated = new();
    public static readonly Event<string> OnPostReported = new();

    /// <summary>Raised for a post that the community no longer has.</summary>
    public static readonly Event<string> OnPostGone = new();

    /// <summary>Raised even if the request did not reach the service.</summary>
    public static readonly Event<string> OnUserBlocked = new();
    public static readonly Event<string> OnUserUnblocked = new();
}
