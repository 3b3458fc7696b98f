using Engine.Layout;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.DeveloperTools;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Media;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Moments.Choices;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Services;
using InstructionsPlatform.Settings;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Tests.StepChanges;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Model;

namespace InstructionsPlatform.Tests.TimelineView;

/// <summary>A complete view of a path, whose model and panel are simulated and only record their calls.</summary>
internal sealed class OpenView : IMediator
{
    private readonly AgentFactory factory;
    private readonly Canvas canvas = Canvas.New("Experience");
    private readonly Stage stage;
    private readonly IControl[] players;

    /// <param name="players">Controls that replace the simulated ones.</param>
    public OpenView(TimelineContext context, SkuAssetAccessor set, string path, ChoiceImplementation? choices = null,
        params IControl[] players)
    {
        this.players = players;
        canvas.Object.Add<CanvasScale>();
        stage = new(context, Answers.Late);
        var services = new DependencyContainer();
        services.Bind(StandIn.For<IAudioManager>());
        services.Bind(StandIn.For<IPlatformAppSettingsController>());
        factory = new(new(new(), Rates, new PlovoLocalizationService(), defaultParent: canvas.Rect), services);
        View = new ControlFactory(this, this).Create<IBaseTimelineViewControl, TimelineOptions>(new()
        {
            AppSettings = new ZorvAppSettings(),
            FranchiseManager = new(FranchiseData.Default()),
            SkuInfo = set.SkuInfo,
            TimelineContext = context,
            TimelineSelectionFlags = new(null, path),
            Choices = choices,
        }, null, canvas.Rect);
    }

    public IBaseTimelineViewControl View { get; }
    public HighRefreshRateManager Rates { get; } = new();
    public List<EventArgument> Heard { get; } = [];
    public StepNavigationPresentation Bar => canvas.Object.FindBelow<StepNavigationPresentation>()!;

    /// <summary>The step that the view has last announced.</summary>
    public TimelineStep Step => Heard.OfType<StepChangedEventArgument>().Last().StepInfo;
    public ITransition? Transition =>
        ((DebugRequestResponse<ITransition>)View.HandleDebugRequest(new DebugRequestCurrentTransition())!).Result;

    public void Notify(EventArgument argument)
    {
        if (argument is not CreateControlEventArgument request) Heard.Add(argument);
        else if (!IsPlayed(request, stage.Tools.StepVisualizer) && !IsPlayed(request, stage.Tools.ElementOverviewControl)
            && !IsPlayed(request, stage.Tools.BagVisualizer)
            && !IsPlayed(request, stage.Tools.RightVsWrongControl) && !IsPlayed(request, stage.Tools.MultiBuildPreviewControl)
            && !IsPlayed(request, stage.Tools.ClickIconControl)
            && !IsPlayed<IConflictingElementsControl>(request) && !IsPlayed<IAlignmentElementsControl>(request)
            && !IsPlayed<IVideoPlayerControl>(request)
            && !IsPlayed<IImagePlayerControl>(request) && !IsPlayed<IAugmentationsControl>(request)
            && !IsPlayed<IChoiceMomentControl>(request) && !IsPlayed<IBasicCustomizationControl>(request))
            factory.Create(request);
    }

    private bool IsPlayed<T>(CreateControlEventArgument argument, T? standIn = null) where T : class, IControl
    {
        if (argument is not CreateControlEventArgument<T> request) return false;
        request.OnComplete(players.OfType<T>().FirstOrDefault() ?? standIn ?? StandIn.For<T>());
        return true;
    }

    /// <summary>Waits until all transitions have ended.</summary>
    public void Settle()
    {
        for (var rest = 0; rest < 4; rest++)
        {
            stage.AnswerAll();
            HandClock.Advance(1);
        }
    }

    public void AnswerAll() => stage.AnswerAll();

    /// <summary>Checks that the bar, the model and the last announced step agree.</summary>
    public void Check()
    {
        var step = Step;
        var where = $"step {step.IndexInCurrentTimeline}, {step.Name}, by {Transition}";
        Assert.True(Transition is { IsCompleted: true }, where);
        Assert.True(step.IndexInCurrentTimeline == Bar.Slider.GetProgressValue(),
            $"{where}: the slider stands at {Bar.Slider.GetProgressValue()}");
        var expected = step is not BiStep building || building.HasRightVsWrong ? [] : building.CurrentView.ActiveBricks.ToHashSet();
        Assert.True(expected.SetEquals(stage.Seen(SceneBrickVisibility.Visible)), where);
        Assert.True(step is BiStep { HasAlignmentValidation: true } or BiStep { HasRightVsWrong: true }
            || stage.Locked.SetEquals(step is BiStep ? [] : ["model"]), where); // a page has no model to turn
    }
}
