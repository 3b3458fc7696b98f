using System.Numerics;
using Engine;
using Engine.Layout;
using Engine.Machine;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsLibrary.Bricks;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Services;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Tests.Agents;
using InstructionsPlatform.Tests.Services;
using ModelToolkit.Model;
using ModelToolkit.Shaders;
using RenderingCore;
using RenderingCore.Settings;

namespace InstructionsPlatform.Tests.StepView;

/// <summary>
/// A step's view of three bricks in a row, drawn into a picture of its own. Its camera stands 20 in front of the middle one.
/// </summary>
public abstract class StepViewTest : IDisposable, IMediator
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly AgentFactory factory;
    private readonly ZekoRenderPipeline pipeline;

    protected StepViewTest()
    {
        Window.Open("Tests", offscreen: true);
        BrickShaders.Install();
        var services = new DependencyContainer();
        services.Bind<IAudioManager>(new HeardSounds(Sounds));
        factory = new(new(new(), Rates, new SilentTexts()), services);
        View = new ControlFactory(this, this)
            .Create<IStepVisualizerControl, CreateStepVisualizerOptions>(new(null, ScreenRefreshRate.Full), new(),
                Canvas.New("Experience").Rect);
        Camera = View.GetStepCamera()!.LocalCamera;
        Camera.Target = Picture;
        Pipeline.Current = pipeline = new ZekoRenderPipelineAsset().CreatePipeline();
        pipeline.PassEnded = pass => DrawnAnew += pass == RenderPassType.Final ? 1 : 0;
        Bricks = [Put(-2, new(1, 0, 0)), Put(0, new(0, 1, 0)), Put(2, new(1, 1, 0))];
        View.Setup(Bricks);
        View.HideBricks(0);
        View.ShowBricks(Bricks, 0);
        View.SetGesturesReferenceCameraData(Front);
        View.MoveCamera(Front, 0);
    }

    protected HighRefreshRateManager Rates { get; } = new();
    protected IStepVisualizerControl View { get; }
    protected StepVisualizerPresentation Presentation => ((StepVisualizerControl)View).Presentation;
    protected Camera Camera { get; }
    protected RenderTarget Picture { get; } = new(128, 80);
    protected SceneBrick[] Bricks { get; }
    protected List<EventArgument> Heard { get; } = [];
    protected List<string> Sounds { get; } = [];

    /// <summary>The number of pictures that were drawn, not merely shown again.</summary>
    protected int DrawnAnew { get; private set; }

    protected static StepCameraData Front { get; } = Look(0);

    public void Notify(EventArgument argument)
    {
        if (argument is CreateControlEventArgument request) factory.Create(request);
        else Heard.Add(argument);
    }

    public void Dispose()
    {
        View.Dispose();
        pipeline.Dispose();
        run.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>A camera turned by <paramref name="yaw"/> degrees around the middle brick.</summary>
    protected static StepCameraData Look(float yaw)
    {
        var box = new Fitting(new Bounds(Vector3.Zero, new(2.5f, 0.5f, 0.5f)));
        var rotation = Turn.About(Vector3.UnitY, yaw);
        return new()
        {
            Position = Vector3.Transform(new(0, 0, -20), rotation),
            Rotation = rotation,
            Fov = 30,
            FocusPointDistance = 20,
            MaxZoomOutDistance = 40,
            OrthographicSize = 5,
            VisibleFitting = box, InbricksFitting = box, SubbuildFitting = box, RangeFitting = box, ActualFitting = box,
        };
    }

    protected static SceneBrick Put(float x, Color color)
    {
        var brick = new SceneObject("Brick").Add<SceneBrick>();
        brick.QuickSetup(null!, new Brick { Design = new(3001, "1"), Parts = [new() { Design = new(3001, "1") }] });
        brick.Place.Position = new(x, 0, 0);
        var material = new Material(Shader.Find("Custom/ZRP_Lit")!);
        material.Set(Material.MainColor, color);
        brick.Renderers.Add(new SceneObject("Part", brick.Object).Add<MeshView>(view =>
        {
            view.Mesh = Shapes.Box(Vector3.One);
            view.Material = material;
        }));
        return brick;
    }
}
