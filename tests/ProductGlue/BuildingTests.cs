using Engine;
using Engine.Devices;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Testing;
using InstructionsPlatform.Timeline;
using ModelToolkit.Materials.Shaders;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;

namespace ProductGlue.Tests;

/// <summary>Whole visits to a path that can be built.</summary>
public sealed class BuildingTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly ZorvOstrelService keys = new(15, new NoContentKeys());

    public BuildingTests()
    {
        Window.Open("Tests", offscreen: true);
        BrickShaders.Install();
    }

    public void Dispose() => run.Dispose();

    [Fact]
    public void Who_comes_back_goes_on_where_he_has_stopped()
    {
        var visit = Begin();
        Assert.Equal(0, StepOf(visit).IndexInCurrentTimeline);
        for (var steps = 0; steps < 3; steps++)
        {
            Hand.Strike((int)Key.Right);
            HandClock.Advance(8);
        }
        var reached = StepOf(visit);
        Assert.True(reached.IndexInCurrentTimeline > 0);
        Leave(visit, () => Hand.Strike((int)Key.Escape));

        visit = Begin();
        Assert.Equal(reached.Name, StepOf(visit).Name);
        Leave(visit, () => visit.HandleDebugRequest(new ExitTimelineDebugRequest()));
    }

    [Fact]
    public void The_last_step_waits_for_the_confetti_unless_one_is_in_a_hurry()
    {
        var visit = Begin();
        var last = Scenes.FindAny<SliderControl>()!;
        visit.HandleDebugRequest(new DebugRequestControlSendEventArgument { Type = typeof(StepNavigationControl), EventArgument = new SliderDragEventArgument { SliderIndex = 1000 } });
        var end = StepOf(visit).IndexInCurrentTimeline;
        Hand.Strike((int)Key.Left);
        Assert.Equal(end - 1, StepOf(visit).IndexInCurrentTimeline);
        HandClock.Advance(2);

        Hand.Strike((int)Key.Right);
        HandClock.Advance(1);
        Assert.Equal(end - 1, last.GetProgressValue());
        HandClock.Advance(1);
        Assert.Equal(end, last.GetProgressValue());

        Hand.Strike((int)Key.Left);
        Hand.Strike((int)Key.Right);
        Hand.Strike((int)Key.Right);
        Assert.Equal(end, last.GetProgressValue());
        HandClock.Advance(3);
        Assert.True(Answer<ITransition>(visit, new DebugRequestCurrentTransition()) is { IsCompleted: true });
        Leave(visit, () => Hand.Strike((int)Key.Right)); // the path is done
    }

    private QelZorvManager Begin()
    {
        var visit = new QelZorvManager(
            new() { SkuId = "81201", ConfigLoadMethod = LoadMethod.STREAMING_ASSETS, ModelLoadMethod = LoadMethod.STREAMING_ASSETS, ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS },
            new() { SubModel = "model", Path = "Pond House", LoadScenesAdditively = true }, keys);
        visit.StartExperienceAsync().Unawaited();
        Assert.True(HandClock.AdvanceUntil(() => Answer<BiStep>(visit, new DebugRequestCurrentStepInfo()) is not null, atMost: 60),
            Answer<string>(visit, new DebugRequestActivePopupDescription()) ?? "There is no first step.");
        HandClock.Advance(5);
        return visit;
    }

    private static void Leave(QelZorvManager visit, Action leave)
    {
        var hasEnded = false;
        visit.ExperienceExitEndEvent += () =>
        {
            hasEnded = true;
            return Task.CompletedTask;
        };
        leave();
        Assert.True(HandClock.AdvanceUntil(() => hasEnded, atMost: 20), "The visit does not end.");
    }

    private static BiStep StepOf(QelZorvManager visit) => Answer<BiStep>(visit, new DebugRequestCurrentStepInfo())!;
    private static T? Answer<T>(QelZorvManager visit, DebugRequest request) => visit.HandleDebugRequest(request) is DebugRequestResponse<T> answer ? answer.Result : default;
}
