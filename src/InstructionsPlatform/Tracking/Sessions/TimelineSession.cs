using Engine;
using Engine.Devices;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.Tracking.Sessions;

/// <summary>
/// One session of building, from the first step until the builder has left, by closing the instructions or by a long absence.
/// The session is saved while the app is in the background: if the system ends the app there, the next start can still report
/// it.
/// </summary>
public sealed class TimelineSession
{
    /// <summary>Tolerance in seconds between the time of the pause and that of the last touch.</summary>
    private const int IdleTolerance = 9;

    private static string sessionGuid = "";

    private readonly IAppEvents appEvents;
    private readonly ITimelineSessionPersistence sessionPersistence;
    private readonly TimelineTrackingContext record;

    static TimelineSession()
    {
        StaticState.Cleared += Begin;
        Begin();
    }

    public TimelineSession(IAppEvents appEvents, ITimelineSessionPersistence sessionPersistence, TimelineTrackingContext record)
    {
        if (Window.SleepsAfter is { TotalSeconds: >= 1 } sleepsAfter)
            ForegroundTimeoutInSeconds = Math.Min(ForegroundTimeoutInSeconds, (int)sleepsAfter.TotalSeconds);
        (this.appEvents, this.sessionPersistence, this.record) = (appEvents, sessionPersistence, record);
        Start();
    }

    /// <summary>Raised for each end that is detected. After an absence the session continues and may end again.</summary>
    public event Action<TimelineTrackingContext>? OnSKUExit;

    /// <summary>After this time without a touch the builder counts as gone. The value applies to all later sessions too.</summary>
    public static int ForegroundTimeoutInSeconds { get; set; }

    /// <summary>The same limit while another app is in front.</summary>
    public static int BackgroundTimeoutInSeconds { get; set; }

    public void Start()
    {
        appEvents.OnAppPause += OnAppPause;
        appEvents.ReceivedInput += Touch;
        UpdateTouch();
    }

    public void Stop()
    {
        appEvents.OnAppPause -= OnAppPause;
        appEvents.ReceivedInput -= Touch;
    }

    public void SetStepInfo(TimelineStep step)
    {
        if (record.StartStepIndex == -1) (record.StartStepId, record.StartStepIndex) = (step.Id ?? "", step.IndexInCurrentTimeline);
        record.ExitStepId = string.IsNullOrEmpty(step.Name) ? null : step.Name;
        record.ExitStepIndex = step.IndexInCurrentTimeline;
        record.EndTime = Clock.UtcNow;
        Touch();
    }

    public void SetTotalStepCount(int totalSteps) => record.TotalStepsInTimeline = totalSteps;

    public void Touch()
    {
        if (SinceTouch >= ForegroundTimeoutInSeconds) OnForegroundTimeExceeded();
        UpdateTouch();
    }

    public void ManualExit()
    {
        Stop();
        InvokeSKUExit(ExitType.ManualExit);
    }

    // Also for hosts that measure the time themselves.
    public void OnForegroundTimeExceeded() => InvokeSKUExit(ExitType.ForegroundIdle);
    public void OnBackgroundTimeExceeded() => InvokeSKUExit(ExitType.BackgroundIdle);

    private double SinceTouch => (Clock.UtcNow - record.LastTouch).TotalSeconds;

    private void UpdateTouch() => (record.ExitBatteryLevel, record.LastTouch) = (Device.BatteryLevel, Clock.UtcNow);

    private void OnAppPause(bool paused)
    {
        EngineLog.Info($"OnAppPause: {paused}");
        if (paused) SaveSession();
        else ResumeSession();
    }

    private void SaveSession()
    {
        record.ExitType = Math.Abs((int)SinceTouch - ForegroundTimeoutInSeconds) <= IdleTolerance
            ? ExitType.ForegroundIdle
            : ExitType.AppClosed;
        record.EndTime = Clock.UtcNow;
        sessionPersistence.Save(record);
    }

    private void ResumeSession()
    {
        if (SinceTouch >= BackgroundTimeoutInSeconds) OnBackgroundTimeExceeded();
        sessionPersistence.Clear();
        UpdateTouch();
    }

    private void InvokeSKUExit(ExitType type)
    {
        record.ExitType = type;
        OnSKUExit?.Invoke(record);
    }

    private static void Begin()
    {
        (ForegroundTimeoutInSeconds, BackgroundTimeoutInSeconds) = (600, 300);
        sessionGuid = $"{Guid.NewGuid()}";
    }

    /// <summary>Creates sessions for hosts.</summary>
    public static class Factory
    {
        private static readonly PrefsTimelineSessionPersistence persistence = new();
        private static TimelineSessionAppEvents? buildSessionAppEvents;

        static Factory() => StaticState.Cleared += static () => buildSessionAppEvents = null;

        public static TimelineSession StartTracking(string skuId, string subModelName, string? submodelVxid, string pathName,
            TimelineStep? startStepInfo) => Create(new()
            {
                SKUId = skuId, SubModel = subModelName, SubModelVxid = submodelVxid, PathName = pathName,
                StartStepId = startStepInfo?.Id ?? "", StartStepIndex = startStepInfo?.IndexInCurrentTimeline ?? 0,
                AppSession = sessionGuid,
                StartTime = Clock.UtcNow,
                EndTime = Clock.UtcNow,
                StartBatteryLevel = Device.BatteryLevel,
                ExitBatteryLevel = Device.BatteryLevel,
            });

        public static TimelineSession Create(TimelineTrackingContext record)
        {
            if (!buildSessionAppEvents.Exists())
                buildSessionAppEvents = new SceneObject("BuildSessionAppEvents").Add<TimelineSessionAppEvents>();
            return new(buildSessionAppEvents, persistence, record);
        }

        public static void Forget() => persistence.Clear();

        /// <summary>Returns the exit event of a saved session that has not been reported yet, and forgets the session.</summary>
        public static TrackingCustomEventArgument? TryLoadPreviousBuildContextEvent()
        {
            var isKept = persistence.TryLoad(out var record);
            Forget();
            return isKept ? TrackingEventFactory.TimelineSessionExitEvent(record) : null;
        }
    }
}
