using System.Diagnostics;
using System.Numerics;
using Engine;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.ThreeD;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Experience;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Services;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Timeline;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using RenderingCore;
using RenderingCore.Quality;

namespace Benchmarks.InstructionsPlatform;

/// <summary>A finger turns the largest set, by the machine's clock: thirty pictures a second are wanted.</summary>
internal sealed class TurningModel : IBenchmark, IMediator
{
    private const int Seconds = 6, Bricks = 1000;

    private readonly AgentFactory factory;
    private readonly EngineRun run = EngineRun.Start();

    public TurningModel()
    {
        Window.Open("Turning model", offscreen: true);
        factory = new(new(new(), new(), new PlovoLocalizationService()), new());
    }

    public void Run()
    {
        Turn().ContinueWith(static turned =>
        {
            if (turned.Exception is { } error) Console.WriteLine(error);
            Loop.Quit();
        }, TaskScheduler.Default);
        run.Play();
        run.Dispose();
    }

    public void Notify(EventArgument argument)
    {
        if (argument is CreateControlEventArgument request) factory.Create(request);
    }

    private async Task Turn()
    {
        var view = new ControlFactory(this, this)
            .Create<IStepVisualizerControl, CreateStepVisualizerOptions>(new(null, ScreenRefreshRate.Full), new(), Canvas.New("Experience").Rect);
        using var pipeline = new ZekoRenderPipelineAsset().CreatePipeline();
        Pipeline.Current = pipeline;
        var timeline = await Load();
        var info = timeline.TimelineData.Steps[^1].MainView;
        view.Setup(timeline.TimelineData.SceneBricksList);
        view.HideBricks(0);
        var bricks = timeline.TimelineData.SceneBricksList.Take(Bricks).ToArray();
        view.ShowBricks(bricks, 0);
        view.SetGesturesReferenceCameraData(info.CameraData!);
        view.MoveCamera(info.CameraData!, 0);
        await Frames.Delay(1);

        var (at, pictures, times) = (new Vector2(300, 300), 0, new List<double>());
        Hand.Press(at);
        for (var second = 0; second < Seconds; second++)
        {
            pictures = 0;
            var (begun, work) = (Stopwatch.GetTimestamp(), Environment.CpuUsage.TotalTime);
            while (Stopwatch.GetElapsedTime(begun).TotalSeconds < 1)
            {
                Hand.Move(at += new Vector2(second % 2 == 0 ? 4 : -4, 0));
                await Frames.Next();
                pictures++;
            }
            times.Add(pictures / Stopwatch.GetElapsedTime(begun).TotalSeconds);
            Console.WriteLine($"  {bricks.Length} bricks: {times[^1]:0} pictures a second, {(Environment.CpuUsage.TotalTime - work).TotalMilliseconds / pictures:0} ms of all processors each, {QualityManager.MovingTier}");
        }
        Hand.Release(at);
    }

    private static async Task<TimelineContext> Load()
    {
        using var manager = new BiLoadManager(new()
        {
            ConfigLoadMethod = LoadMethod.STREAMING_ASSETS, ModelLoadMethod = LoadMethod.STREAMING_ASSETS, ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS, WebEnvironment = WebBackend.LIVE,
        }, new ZorvOstrelService(15, new NoContentKeys()));
        var set = await (await manager.GetSkuLoader(new("81501"), default)).Load(null, default);
        var path = await set.GetSubBuildLoader(set.SkuInfo.SubModels[0]).LoadSubBuild(SubBuildLoader.MODULAR_PATH_NAME, null, default);
        return TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path))!;
    }
}
