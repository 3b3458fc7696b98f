using Engine;
using Engine.Devices;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Tracking.Sessions;

namespace InstructionsPlatform.Tests.Tracking;

public sealed class SessionTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly List<ExitType> ends = [];

    public void Dispose() => run.Dispose();

    private sealed class AppEvents : IAppEvents
    {
        public event Action<bool>? OnAppPause;
        public event Action? ReceivedInput;

        public void Pause(double minutes)
        {
            OnAppPause?.Invoke(true);
            HandClock.Advance(minutes * 60);
            OnAppPause?.Invoke(false);
        }

        public void Touch() => ReceivedInput?.Invoke();
    }

    [Fact]
    public void A_session_ends_after_a_long_absence_but_not_after_a_short_one()
    {
        var (app, kept) = (new AppEvents(), new PrefsTimelineSessionPersistence());
        var session = new TimelineSession(app, kept, new());
        session.OnSKUExit += end => ends.Add(end.ExitType);
        app.Pause(minutes: 1);
        app.Touch();
        Assert.Empty(ends);
        HandClock.Advance(11 * 60);
        app.Touch();
        app.Touch();
        app.Pause(minutes: 6);
        Assert.False(kept.TryLoad(out _)); // the session has been reported already
        session.ManualExit();
        app.Touch();
        Assert.Equal([ExitType.ForegroundIdle, ExitType.BackgroundIdle, ExitType.ManualExit], ends);
    }

    [Theory]
    [InlineData(2, "AppClosed")]
    [InlineData(10.1, "ForegroundIdle")]
    public void The_next_start_tells_of_a_session_that_the_system_has_ended(double minutes, string how)
    {
        Device.BatteryLevel = 0.125f;
        var first = new MediaStep("Step 5", new ImageMediaData()) { Id = "five", IndexInCurrentTimeline = 4 };
        var session = TimelineSession.Factory.StartTracking("81301", "model", null, "Mill", first);
        session.SetTotalStepCount(20);
        session.SetStepInfo(new MediaStep("", new ImageMediaData()) { Id = "six", IndexInCurrentTimeline = 5 });
        HandClock.Advance(minutes * 60);
        Scenes.FindObject("BuildSessionAppEvents")!.Destroy(); // as if the program had been ended
        HandClock.Advance(HandClock.FrameTime);

        var told = TimelineSession.Factory.TryLoadPreviousBuildContextEvent()!.Arguments;
        Assert.Equal((how, 12f, "five", 4, 5, 20),
            (told["exit_type"], told["battery_level_start"], told["start_step"], told["start_step_index"], told["end_step_index"],
                told["step_count"]));
        Assert.Null(told["end_step"]);
        Assert.EndsWith("Z", (string)told["start_time"]!);
        Assert.Null(TimelineSession.Factory.TryLoadPreviousBuildContextEvent());
    }
}
