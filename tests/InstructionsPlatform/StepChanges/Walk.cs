using System.Numerics;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Arrows;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;

namespace InstructionsPlatform.Tests.StepChanges;

/// <summary>Goes through a path as the view does, and checks the model after each step.</summary>
public sealed class Walk
{
    private readonly Stage stage;
    private readonly IInstructionsTimeline timeline;
    private readonly TimelinePlayer player;
    private readonly TransitionSelector selector;

    public Walk(Stage stage)
    {
        this.stage = stage;
        var (context, root) = (stage.Context, stage.Context.TimelineData.RootSubBuild);
        timeline = TimelineFactory.CreateInstructionTimeline(root, new(root.Id, null), context.TimelineData, context.StepCameraProcessor);
        var tools = stage.Tools with { BagService = new BagService(context.TimelineData, timeline) };
        player = new(timeline);
        foreach (var step in timeline.Timeline.OfType<BiStep>())
            (step.MiscData ??= new()).Lines = [new() { Points = [default, Vector3.One] }];
        selector = new(new InstructionsTransitionSelector(tools, timeline, () => player.Change(() => Select(isContinuation: true))),
            new NonBiTransitionSelector(tools));
    }

    public int StepCount => timeline.StepCount;

    /// <summary>The type names of the transitions that were played.</summary>
    public HashSet<string> Ways { get; } = [];

    public void Next() => Go(() =>
    {
        player.OnNextStep();
        Select(isContinuation: false);
    });

    public void Back() => Go(() =>
    {
        player.OnPreviousStep();
        SelectInstant();
    });

    public void JumpTo(int step, bool isInstant) => Go(() =>
    {
        player.OnStepRequest(step);
        if (isInstant) SelectInstant();
        else Select(isContinuation: false);
    });

    /// <summary>Leaves the path, and checks that late answers and elapsed time change nothing any more.</summary>
    public void Leave()
    {
        var last = player.CurrentTransition;
        player.Cleanup();
        selector.Cleanup();
        Assert.Empty(stage.Locked);
        var changes = stage.Changes;
        stage.AnswerAll();
        last?.Complete();
        last?.Cleanup();
        HandClock.Advance(3);
        Assert.Equal((changes, 0), (stage.Changes, stage.QuickPictures));
    }

    private void Go(Action change)
    {
        player.Change(change);
        // Some changes wait for the end of the transition, others cut it short. Both have to lead to the same model, except that a
        // bag or the dark scene still shows the previous step when it is cut short.
        var isPatient = stage.Answers != Answers.Never && timeline.Cursor % 4 > 0;
        for (var rest = 0; isPatient && !player.CurrentTransition!.IsCompleted && rest < 20; rest++)
        {
            stage.AnswerAll();
            HandClock.Advance(1);
        }
        var current = player.CurrentTransition!;
        if (!current.IsCompleted)
        {
            Assert.False(isPatient, $"{current.GetType().Name} does not end.");
            current.Complete();
        }
        stage.Tools.StepVisualizer.StopBrickAnimations(); // flying bricks land at once
        if (current is not (GlowInTheDarkTransitionHandler or BagOpeningTransitionHandler)) Check(timeline.GetCurrentStep()!);
    }

    private void Select(bool isContinuation) =>
        Start(selector.SelectTransition(timeline.GetPreviousStep(), timeline.GetCurrentStep()!, isContinuation));
    private void SelectInstant() => Start(selector.SelectInstantTransition(timeline.GetPreviousStep(), timeline.GetCurrentStep()!));

    private void Start(ITransition next)
    {
        Ways.Add(next.GetType().Name);
        var ends = 0;
        next.OnComplete += _ => Assert.Equal(1, ++ends);
        player.StartTransition(next);
    }

    private void Check(TimelineStep step)
    {
        var where = $"{step.Name}, by {player.CurrentTransition!.GetType().Name}, answers {stage.Answers}";
        var view = step is BiStep { HasRightVsWrong: false } shown ? shown.CurrentView : new CustomViewInfo();
        Assert.True(view.ActiveBricks.ToHashSet().SetEquals(stage.Seen(SceneBrickVisibility.Visible)), where);
        Assert.Equal(0, stage.QuickPictures);
        Assert.True(step is BiStep == Scenes.FindAny<LineConfigureRenderer>() is not null, where); // a page has no lines of the model
        Assert.False(step is not BiStep && stage.LaysStickers, where);
        if (step is BiStep { HasAlignmentValidation: true } or BiStep { HasRightVsWrong: true }) return;
        Assert.True(view.GhostableBricks.ToHashSet().SetEquals(stage.Seen(SceneBrickVisibility.Ghosted)), where);
        Assert.True(stage.Locked.IsSubsetOf(step is BiStep ? [] : ["model"]), where); // a page has no model to turn
    }
}
