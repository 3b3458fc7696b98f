using Analytics;
using Analytics.Contexts;
using Analytics.Events;
using App.ZEKORootFacades;
using Engine;
using Engine.Devices;
using Engine.Time;

namespace App.Analytics;

/// <summary>The gate in front of the tracker: nothing passes unless the user has agreed, and nothing stays once that is taken back.</summary>
public sealed class TrackerConsentAware : IDisposable
{
    private const string Namespace = "mosk-analytics";

    private readonly ITrackerService trackerService;
    private readonly IUIManagerFacade uiManagerFacade;

    public TrackerConsentAware(ITrackerService trackerService, IUIManagerFacade uiManagerFacade)
    {
        (this.trackerService, this.uiManagerFacade) = (trackerService, uiManagerFacade);
        uiManagerFacade.OnTrackingConsentChanged += FollowConsent;
    }

    public void Dispose() => uiManagerFacade.OnTrackingConsentChanged -= FollowConsent;

    /// <summary>Counting never gets in the way: whatever fails here is logged, and the app goes on.</summary>
    public void TrackMoskAnalytics(IEvent newEvent)
    {
        try
        {
            if (uiManagerFacade.HasTrackingConsent()) trackerService.GetTracker(Namespace)?.Track(FillWithGlobalContexts(newEvent));
        }
        catch (Exception error) { EngineLog.Error(error, this); }
    }

    public static IEvent FillWithGlobalContexts(IEvent newEvent)
    {
        newEvent.AddCustomContext(new DesktopContext().SetOsType(SystemFamily()).SetOsVersion(Device.SystemName).SetDeviceModel(Device.ModelName).Build());
        return newEvent;
    }

    private void FollowConsent() => Guard.Run(() => trackerService.HasConsent = uiManagerFacade.HasTrackingConsent(), this);

    private static string SystemFamily() => OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "MacOSX" : "Linux";
}
