using Analytics;
using Analytics.Contexts;
using Analytics.Events;
using App.AccountService;
using Engine;
using Engine.Devices;
using Engine.Time;
using InstructionsPlatform.Tracking.Sessions;
using ProductGlue.Tracking;

namespace App.Analytics;

/// <summary>
/// Passes events to the tracker only if the user has agreed, and deletes stored events when the user withdraws the consent.
/// What happens before the user has agreed is never sent.
/// </summary>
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

    /// <summary>Tracks an event. Errors are only logged, so that tracking never disturbs the app.</summary>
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
        newEvent.AddCustomContext(new DesktopContext().SetOsType(SystemFamily()).SetOsVersion(Device.SystemName)
            .SetDeviceModel(Device.ModelName).Build());
        return newEvent;
    }

    private void FollowConsent()
    {
        var hasConsent = uiManagerFacade.HasTrackingConsent();
        Guard.Run(() => trackerService.HasConsent = hasConsent, this);
        if (hasConsent) return;
        TimelineSession.Factory.Forget();
        DavazadTrackingEventExtensions.ForgetGuid();
    }

    private static string SystemFamily() => OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "MacOSX" : "Linux";
}
