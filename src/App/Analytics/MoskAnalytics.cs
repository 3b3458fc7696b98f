using Analytics.Events.ZEKO;
using App.Analytics.Events;
using App.Counts;
using App.Data.UserData;
using App.Utility;
using Engine;
using Engine.Injection;
using Engine.Time;
using Foundation.Logging;
using InstructionsPlatform.Tracking;
using InstructionsPlatform.Tracking.Sessions;

namespace App.Analytics;

/// <summary>Converts the events of <see cref="AnalyticsEventBus"/> into tracked events.</summary>
public sealed class MoskAnalytics : IInitialize, IDisposable
{
    private readonly IMoskLogger logger = new MoskLogger<MoskAnalytics>();
    private readonly List<IDisposable> subscriptions = [];
    private IAppFocusUtility appFocusUtility = null!;
    private LaunchRoom launches = null!;
    private CoinRoom coins = null!;
    private TrackerConsentAware trackerConsentAware = null!;
    private string? mostRecentNavigationEventName;

    public void InjectDependencies(IAppFocusUtility appFocusUtility, LaunchRoom launches, CoinRoom coins,
        TrackerConsentAware trackerConsentAware)
    {
        (this.launches, this.coins) = (launches, coins);
        (this.appFocusUtility, this.trackerConsentAware) = (appFocusUtility, trackerConsentAware);
    }

    public void Initialize()
    {
        EngineLog.Info("MoskAnalytics initialized!");
        appFocusUtility.AddFocusListener(TrackOnChangeFocus);
        subscriptions.AddRange(
        [
            AnalyticsEventBus.NavigationEvent.Subscribe(TrackNavigationEvent),
            AnalyticsEventBus.DeviceConnectionSucceededEvent.Subscribe(TrackDeviceConnectionSucceededEvent),
            AnalyticsEventBus.DeviceConnectionFailedEvent.Subscribe(TrackDeviceConnectionFailedEvent),
            AnalyticsEventBus.DeviceDisconnectedEvent.Subscribe(TrackDeviceDisconnectedEvent),
            AnalyticsEventBus.DeviceConnectPermissionEvent.Subscribe(TrackDeviceConnectPermissionEvent),
            AnalyticsEventBus.FigureFlashedEvent.Subscribe(TrackFigureFlashedEvent),
            AnalyticsEventBus.LostInternetConnectionEvent.Subscribe(TrackLostInternetConnectionEvent),
            AnalyticsEventBus.OnSkuAddedToDigitalCollectionEvent.Subscribe(TrackOnSkuAddedToDigitalCollectionEvent),
            AnalyticsEventBus.TrainingCompletedEvent.Subscribe(TrackTrainingCompletedEvent),
            AnalyticsEventBus.ShareUserCreationEvent.Subscribe(TrackShareUserCreationEvent),
            AnalyticsEventBus.SaveUserCreationEvent.Subscribe(TrackSaveUserCreationEvent),
            AnalyticsEventBus.DeleteUserCreationEvent.Subscribe(TrackDeleteUserCreationEvent),
            AnalyticsEventBus.PlayCompleteEvent.Subscribe(TrackPlayCompleteEvent),
            AnalyticsEventBus.OffloadingCoinsEvent.Subscribe(TrackOffloadingCoinsEvent),
            AnalyticsEventBus.ZekoAccountLoginSucceededEvent.Subscribe(TrackZekoAccountLoginSucceededEvent),
            AnalyticsEventBus.ZekoAccountLoginFailedEvent.Subscribe(TrackZekoAccountLoginFailedEvent),
            AnalyticsEventBus.ZekoAccountLoginAttemptEvent.Subscribe(TrackZekoAccountLoginAttemptEvent),
            AnalyticsEventBus.BuildingEvent.Subscribe(TrackBuildingEvent),
        ]);
        TrackNavigationEvent(AnalyticsEventBus.TakeScreenView());
        PublishLaunchAnalytics();
        if (TimelineSession.Factory.TryLoadPreviousBuildContextEvent() is { } left) TrackBuildingEvent(new(left.AsEvent(), []));
    }

    public void Dispose()
    {
        appFocusUtility.RemoveFocusListener(TrackOnChangeFocus);
        foreach (var subscription in subscriptions) subscription.Dispose();
        subscriptions.Clear();
    }

    public void TrackNavigationEvent(string? name)
    {
        if (string.IsNullOrEmpty(name)) return;
        // The name is kept even while nothing may be sent, because the next screen view contains the name of the previous one.
        var previous = mostRecentNavigationEventName;
        mostRecentNavigationEventName = name;
        logger.Verbose($"Navigation analytics event: {name}");
        Track(new ScreenViewEvent(name, Guid.NewGuid().ToString()).WithPreviousName(previous));
    }

    public void TrackOnChangeFocus(bool hasFocus) => Track(new ApplicationLifecycleEvent(hasFocus));
    public void TrackDeviceConnectionSucceededEvent(FigureAnalyticsData figure) =>
        Track(new FigureConnectionEvent(HubConnectionEvent.Status.Success, figure));
    public void TrackDeviceConnectionFailedEvent(FigureAnalyticsData figure) =>
        Track(new FigureConnectionEvent(HubConnectionEvent.Status.DeviceFailed, figure));
    public void TrackDeviceDisconnectedEvent(FigureAnalyticsData figure) =>
        Track(new FigureConnectionEvent(HubConnectionEvent.Status.DeviceDisconnected, figure));

    /// <summary>Does nothing: these events are not tracked.</summary>
    public void TrackDeviceConnectPermissionEvent(DevicePermissionsAnalyticsData permissions) { }
    public void TrackFigureFlashedEvent(FigureFlashingAnalyticsData flashing) => Track(new FigureFlashedEvent(flashing));
    public void TrackLostInternetConnectionEvent() => Track(new LostInternetConnectionEvent(mostRecentNavigationEventName));
    public void TrackOnSkuAddedToDigitalCollectionEvent(string contentIdentifier) =>
        Track(new SkuAddedToDigitalCollectionEvent(contentIdentifier));
    public void TrackTrainingCompletedEvent(TrainingAnalyticsData training) => Track(new TrainingEvent(training));
    public void TrackSaveUserCreationEvent(CreationAnalyticsData creation) => Track(new Events.UserContentSaveEvent(creation));
    public void TrackShareUserCreationEvent(CreationAnalyticsData creation) => Track(new Events.ContentShareEvent(creation));
    public void TrackDeleteUserCreationEvent() => Track(new UserContentDeleteEvent());
    public void TrackPlayCompleteEvent(TelemoData play) => Track(new PlayCompletedEvent(play));
    public void TrackOffloadingCoinsEvent(int coinCount) => Track(new OffLoadingCoinsEvent(coinCount));
    public void TrackZekoAccountLoginSucceededEvent() => Track(new AccountFlowReturnEvent(true));
    public void TrackZekoAccountLoginFailedEvent() => Track(new AccountFlowReturnEvent(false));
    public void TrackZekoAccountLoginAttemptEvent() => Track(new AccountFlowEntryEvent());

    public void TrackBuildingEvent(TrackingEvent building) => Guard.Run(() => Track(new BuildingEvent(building)), this);

    public void PublishLaunchAnalytics()
    {
        var (launchCount, isFirstLaunchOfDay) = launches.Add();
        Track(new LaunchAnalyticsEvent(new(launchCount, coins.GetTotalCoinCount(), isFirstLaunchOfDay)));
    }

    private void Track(global::Analytics.Events.IEvent newEvent) => trackerConsentAware.TrackMoskAnalytics(newEvent);
}
