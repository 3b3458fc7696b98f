using App.Data;
using Foundation.Events;

namespace App;

/// <summary>Notifications that concern the whole app.</summary>
public static class NavigationEventBus
{
    /// <summary>The argument tells whether a connection was found.</summary>
    public static readonly Event<bool> OnInternetConnectionReturned = new();
    public static readonly Event OnNoInternetConnectionDetected = new();

    /// <summary>
    /// Raised when a request was refused or has got no answer. One of the two events about the connection or the service follows, as soon
    /// as it is known which of them is the reason.
    /// </summary>
    public static readonly Event OnRequestFailed = new();

    /// <summary>Raised when a request has failed although there is a connection.</summary>
    public static readonly Event OnServiceUnavailable = new();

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
