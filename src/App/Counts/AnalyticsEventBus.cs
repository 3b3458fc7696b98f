using Engine;
using Foundation.Events;
using InstructionsPlatform.Tracking;

namespace App.Counts;

/// <summary>Events that may be tracked if the user has agreed. Publishers do not depend on the tracking.</summary>
public static class AnalyticsEventBus
{
    private static string? earlyScreenView;

    static AnalyticsEventBus() => StaticState.Cleared += static () => earlyScreenView = null;

    /// <summary>Raised with the name of a screen view, or of a step that counts as one.</summary>
    public static readonly Event<string> NavigationEvent = new();
    public static readonly Event<FigureAnalyticsData> DeviceConnectionSucceededEvent = new();
    public static readonly Event<FigureAnalyticsData> DeviceConnectionFailedEvent = new();
    public static readonly Event<FigureAnalyticsData> DeviceDisconnectedEvent = new();
    public static readonly Event<DevicePermissionsAnalyticsData> DeviceConnectPermissionEvent = new();
    public static readonly Event<FigureFlashingAnalyticsData> FigureFlashedEvent = new();
    public static readonly Event LostInternetConnectionEvent = new();
    public static readonly Event<TrainingAnalyticsData> TrainingCompletedEvent = new();
    public static readonly Event<CreationAnalyticsData> SaveUserCreationEvent = new();
    public static readonly Event<CreationAnalyticsData> ShareUserCreationEvent = new();
    public static readonly Event DeleteUserCreationEvent = new();
    public static readonly Event<TelemoData> PlayCompleteEvent = new();

    /// <summary>Raised with the number of coins that a figure earned without the app.</summary>
    public static readonly Event<int> OffloadingCoinsEvent = new();
    public static readonly Event ZekoAccountLoginSucceededEvent = new();
    public static readonly Event ZekoAccountLoginFailedEvent = new();
    public static readonly Event ZekoAccountLoginAttemptEvent = new();

    /// <summary>Raised with the set's content identifier.</summary>
    public static readonly Event<string> OnSkuAddedToDigitalCollectionEvent = new();

    /// <summary>Raised for events of the building instructions.</summary>
    public static readonly Event<TrackingEvent> BuildingEvent = new();

    /// <summary>Keeps the name of a screen that is shown before tracking has started; it is tracked first.</summary>
    public static void KeepScreenView(string name) => earlyScreenView = name;

    internal static string? TakeScreenView()
    {
        var name = earlyScreenView;
        earlyScreenView = null;
        return name;
    }
}
