using Engine.Time;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;

namespace InstructionsPlatform.Tests.StepChanges;

/// <summary>Goes through a timeline as the view does, and looks at the model after each step.</summary>
public sealed class Walk
{
    private readonly Stage stage;
    private readonly TransitionSelector selector;
    private ITransition? current;

    public Walk(Stage stage)
    {
        this.stage = stage;
        Timeline = new(stage.Context.TimelineData.Steps);
        selector = new(new InstructionsTransitionSelector(stage.Tools, Timeline, () => Select(isContinuation: true)), new NonBiTransitionSelector(stage.Tools));
    }

    public StepList Timeline { get; }

    public void Go(int step, bool isInstant)
    {
        Timeline.SetCursor(step);
        if (isInstant) Start(selector.SelectInstantTransition(Timeline.GetPreviousStep(), Timeline.GetCurrentStep()!));
        else Select(isContinuation: false);
        // Some wait for the end. Who does not finds the same; only a bag or the dark is left for the old step then.
        for (var rest = 0; stage.Answers != Answers.Never && step % 4 > 0 && !current!.IsCompleted && rest < 4; rest++)
        {
            stage.AnswerAll();
            HandClock.Advance(1);
        }
        if (!current!.IsCompleted) current.Complete();
        if (current is not (GlowInTheDarkTransitionHandler or BagOpeningTransitionHandler)) Check((BiStep)Timeline.GetCurrentStep()!);
        else Assert.True(stage.Answers == Answers.Never || step % 4 == 0, "It does not end.");
    }

    /// <summary>Nothing may happen any more.</summary>
    public void Leave()
    {
        current?.Cleanup();
        selector.Cleanup();
        Assert.Empty(stage.Locked);
        var changes = stage.Changes;
        stage.AnswerAll();
        current?.Complete();
        current?.Cleanup();
        Assert.Equal(changes, stage.Changes);
        Assert.Equal(0, stage.QuickPictures);
    }

    private void Select(bool isContinuation) => Start(selector.SelectTransition(Timeline.GetPreviousStep(), Timeline.GetCurrentStep()!, isContinuation));

    private void Start(ITransition next)
    {
        if (current is { IsCompleted: false }) current.Complete();
        current?.Cleanup();
        Assert.Equal(0, stage.QuickPictures);
        current = next;
        var ends = 0;
        next.OnComplete += _ => Assert.Equal(1, ++ends);
        next.Execute();
    }

    private void Check(BiStep step)
    {
        var where = $"{step.Name}, by {current!.GetType().Name}, answers {stage.Answers}";
        var view = step.CurrentView;
        var expected = step.HasRightVsWrong ? [] : view.ActiveBricks.ToHashSet();
        Assert.True(expected.SetEquals(stage.Seen(SceneBrickVisibility.Visible)), where);
        if (!step.HasRightVsWrong && !step.HasAlignmentValidation) Assert.True(view.GhostableBricks.ToHashSet().SetEquals(stage.Seen(SceneBrickVisibility.Ghosted)), where);
        Assert.Equal(0, stage.QuickPictures);
        if (!step.HasRightVsWrong && !step.HasAlignmentValidation) Assert.True(stage.Locked.Count == 0, where);
    }
}

/// <summary>The steps of the model alone.</summary>
public sealed class StepList : IInstructionsTimeline
{
    public StepList(IReadOnlyList<TimelineStep> steps)
    {
        Timeline = steps;
        foreach (var (at, step) in steps.Index()) (step.IndexInCurrentTimeline, step.IsLastInCurrentTimeline) = (at, at == steps.Count - 1);
    }

    public bool IsShallow => false;
    public int Cursor { get; private set; }
    public int PreviousCursor { get; private set; }
    public int StepCount => Timeline.Count;
    public bool IsFinished => Cursor == StepCount - 1;
    public IReadOnlyList<TimelineStep> Timeline { get; }

    public void Next() => SetCursor(Cursor + 1);
    public void Previous() => SetCursor(Cursor - 1);
    public void SetCursor(int cursor) => (PreviousCursor, Cursor) = (Cursor, cursor);
    public TimelineStep? GetCurrentStep() => Timeline[Cursor];
    public TimelineStep? GetPreviousStep() => Timeline[PreviousCursor];
    public void Dispose() { }
}
