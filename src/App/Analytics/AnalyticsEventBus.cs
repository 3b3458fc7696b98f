using Foundation.Events;

namespace App.Analytics;

/// <summary>What happens in the app and may be counted, if the user agreed. Whoever reports knows nothing of the counting.</summary>
public static class AnalyticsEventBus
{
    public static readonly Event LostInternetConnectionEvent = new();
    public static readonly Event ZekoAccountLoginSucceededEvent = new();
    public static readonly Event ZekoAccountLoginFailedEvent = new();
    public static readonly Event ZekoAccountLoginAttemptEvent = new();

    /// <summary>With the set's content identifier.</summary>
    public static readonly Event<string> OnSkuAddedToDigitalCollectionEvent = new();
}
