/*
 * Carries the setup that benchmarks of turning views share: engine, offscreen window, control
 * factory, render pipeline and a loaded set. Run starts Begin and plays the loop; Begin loads the
 * timeline, awaits the Turn of the derived class and then quits the loop, which lets Run return.
 * Derived classes pass themselves as mediator, so requests from their controls arrive in Notify.
 */
using Engine;
using Engine.Machine;
using Engine.ThreeD;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Services;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Timeline;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using RenderingCore;

namespace Benchmarks.InstructionsPlatform;

/// <summary>Base of the benchmarks that turn a model or its parts in a set's instructions, by the machine's clock.</summary>
internal abstract class TurningView(string set) : IBenchmark, IMediator
{
    /// <summary>
    /// Run sets this before Begin starts, because Notify relies on it for every request to create a
    /// control.
    /// </summary>
    private AgentFactory? factory;

    public void Run()
    {
        using var run = EngineRun.Start();
        Window.Open(GetType().Name, offscreen: true);
        factory = new(new(new(), new(), new PlovoLocalizationService()), Services());
        Begin().Unawaited();
        run.Play();
    }

    public void Notify(EventArgument argument)
    {
        // The refresh value plus one divides 60: 0 gives 60 frames a second, 1 gives 30 and 2
        // gives 20. Other events are ignored.
        if (argument is CreateControlEventArgument request) factory!.Create(request);
        else if (argument is SetScreenRefreshEventArgument refresh) Loop.FrameRate = 60 / ((int)refresh.RefreshRate + 1); // as in the app
    }

    protected virtual DependencyContainer Services() => new();
    /// <summary>
    /// The task must not complete before the measuring is over, since the loop and the pipeline end
    /// right after it.
    /// </summary>
    protected abstract Task Turn(TimelineContext timeline);

    private async Task Begin()
    {
        using var pipeline = new ZekoRenderPipelineAsset().CreatePipeline();
        Pipeline.Current = pipeline;
        await Turn(await Load());
        Loop.Quit();
    }

    private async Task<TimelineContext> Load()
    {
        // The manager is disposed when the timeline is returned, so Turn works without it.
        using var manager = new BiLoadManager(new()
        {
            ConfigLoadMethod = LoadMethod.STREAMING_ASSETS,
            ModelLoadMethod = LoadMethod.STREAMING_ASSETS,
            ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
            WebEnvironment = WebBackend.LIVE,
        }, new ZorvOstrelService(15, new NoContentKeys()));
        var loaded = await (await manager.GetSkuLoader(new(set), default)).Load(null, default);
        var model = loaded.SkuInfo.SubModels[0];
        var path = await loaded.GetSubBuildLoader(model).LoadSubBuild(SubBuildLoader.MODULAR_PATH_NAME, null, default);
        return TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(model, path))!;
    }
}
