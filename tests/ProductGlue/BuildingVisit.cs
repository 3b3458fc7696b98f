using Engine;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Experience.Testing;
using InstructionsPlatform.Steps;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;

namespace ProductGlue.Tests;

/// <summary>Opens paths of packaged sets as the app does.</summary>
public abstract class BuildingVisit : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly ZorvOstrelService keys = new(15, new NoContentKeys());

    public void Dispose() => run.Dispose();

    protected QelZorvManager Begin(string set = "81201", string path = "Pond House", string model = "model") =>
        Begin(set, path, visit => Answer<string>(visit, new DebugRequestCurrentPath()) == path, model);

    protected QelZorvManager Begin(string set, string path, Predicate<QelZorvManager> isOpen, string model = "model")
    {
        var visit = new QelZorvManager(
            new()
            {
                SkuId = set,
                ConfigLoadMethod = LoadMethod.STREAMING_ASSETS,
                ModelLoadMethod = LoadMethod.STREAMING_ASSETS,
                ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
            },
            new() { SubModel = model, Path = path, LoadScenesAdditively = true }, keys);
        visit.StartExperienceAsync().Unawaited();
        Assert.True(HandClock.AdvanceUntil(() => isOpen(visit), atMost: 60),
            Answer<string>(visit, new DebugRequestActivePopupDescription()) ?? "There is no view.");
        HandClock.Advance(5);
        return visit;
    }

    protected static void Leave(QelZorvManager visit, Action leave)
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

    protected static BiStep StepOf(QelZorvManager visit) => Answer<BiStep>(visit, new DebugRequestCurrentStepInfo())!;
    protected static T? Answer<T>(QelZorvManager visit, DebugRequest request) =>
        visit.HandleDebugRequest(request) is DebugRequestResponse<T> answer ? answer.Result : default;
}
