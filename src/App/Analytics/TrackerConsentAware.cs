using Analytics;
using Analytics.Contexts;
using Analytics.Events;
using App.AccountService;
using Engine;
using Engine.Devices;
using Engine.Time;
using InstructionsPlatform.Tracking.Sessions;
using ProductGlue.Tracking;
using ServiceSdk.Windows;

namespace App.Analytics;

/// <summary>
/// Passes events to the tracker only if the user has agreed, and deletes stored events when the user withdraws the consent.
/// Events that happen before the user has been asked wait for the answer.
/// </summary>
public sealed class TrackerConsentAware : IDisposable
{
    private const string Namespace = "mosk-analytics";

    /// <summary>The largest number of events that wait for the user's answer.</summary>
    private const int MostWaiting = 100;

    private readonly List<IEvent> waiting = [];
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
            else if (uiManagerFacade.GetStatus() == AgeGateStatus.Undecided && waiting.Count < MostWaiting) waiting.Add(newEvent);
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
        if (!hasConsent)
        {
            TimelineSession.Factory.Forget();
            DavazadTrackingEventExtensions.ForgetGuid();
        }
        IEvent[] kept = hasConsent ? [.. waiting] : [];
        waiting.Clear();
        foreach (var newEvent in kept) TrackMoskAnalytics(newEvent);
    }

    private static string SystemFamily() => OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "MacOSX" : "Linux";
}
