using Analytics;
using Analytics.Contexts;
using Analytics.Events;
using App.ZEKORootFacades;
using Engine;
using Engine.Devices;

namespace App.Analytics;

/// <summary>The gate in front of the tracker: nothing passes unless the user has agreed.</summary>
public sealed class TrackerConsentAware(ITrackerService trackerService, IUIManagerFacade uiManagerFacade)
{
    private const string Namespace = "mosk-analytics";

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

    private static string SystemFamily() => OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "MacOSX" : "Linux";
}
