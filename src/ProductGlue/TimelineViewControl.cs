using Engine.Maths;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Moments;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.TimelineView;
using ProductGlue.Progress;

namespace ProductGlue;

internal sealed class QelTimelineViewAgent() : Agent<IBaseTimelineViewControl, QELTimelineOptions>(static (made, options) =>
    new TimelineViewControl(made.Presentation<TimelineViewPresentation>(), made.Parent, options, new(made)).Open());

/// <summary>
/// The product's instruction view: it continues at the builder's last position, reports the progress, and shows confetti for
/// finished parts.
/// </summary>
public sealed class TimelineViewControl(TimelineViewPresentation presentation, IMediator parent, QELTimelineOptions options,
    BaseTimelineViewAbstraction abstraction)
    : BaseTimelineViewControl(presentation, parent, options, abstraction)
{
    private const int BricksToCelebrate = 10;
    private const double ConfettiSeconds = 1.2;

    private IParticleEffectsControl? particleEffects;

    /// <summary>The path's last step from when the builder reaches it until it is celebrated.</summary>
    private TimelineStep? pathEnd;

    protected override List<int> OpenedBags => options.OpenedBags;

    /// <summary>In another version of the set the builder goes on at about the same place, and is at the end only if it was there.</summary>
    protected override int GetFirstStep(IInstructionsTimeline timeline)
    {
        if (options.StartingStepIndex <= 0) return timeline.Cursor;
        var (last, lastThen) = (timeline.StepCount - 1, options.StepCountThen - 1);
        return options.StartingStepIndex <= lastThen
            ? options.StartingStepIndex * last / lastThen
            : Math.Min(options.StartingStepIndex, last);
    }

    protected override InstructionsTransitionSelector CreateInstructionsTransitionSelector(TransitionTools tools,
        IInstructionsTimeline timeline, Action continuation) =>
        new QelInstructionsTransitionSelector(tools, timeline, continuation);

    protected override void OnStepChanged(TimelineStep step)
    {
        base.OnStepChanged(step);
        Keep(step);
        if (step != pathEnd) pathEnd = null;
    }

    /// <summary>
    /// A part of the model is celebrated before the next step takes its place, and the whole model when its last step has put it together.
    /// </summary>
    protected override void OnStepReached(TimelineStep from, TimelineStep reached, Action show)
    {
        var size = ConfettiFor(from, reached);
        pathEnd = size == BrickConfettiSize.BIG ? reached : null;
        if (size != BrickConfettiSize.SMALL)
        {
            base.OnStepReached(from, reached, show);
            return;
        }
        Keep(reached); // the visit may end during the confetti
        PlayConfetti(BrickConfettiSize.SMALL);
        ShowLater(ConfettiSeconds, show).Unawaited();
    }

    protected override void OnStepShown(TimelineStep step)
    {
        if (step != pathEnd) return;
        pathEnd = null;
        PlayConfetti(BrickConfettiSize.BIG);
    }

    private void Keep(TimelineStep step) =>
        Notify(new SkuProgressEventArgument { Step = step.IndexInCurrentTimeline, TotalSteps = Timeline.StepCount });

    /// <summary>A large burst for the whole path, a small one for a part of it that has taken some time.</summary>
    private BrickConfettiSize? ConfettiFor(TimelineStep from, TimelineStep reached)
    {
        if (Abstraction.DebugSettings.DataModel.skipConfetti || reached is MediaStep || from is not BiStep done) return null;
        if (reached.IsLastInCurrentTimeline) return BrickConfettiSize.BIG;
        var isPartDone = done.Parent is { } part && part.LastBiStep == done && part.GetSceneBricks().Count >= BricksToCelebrate;
        // The last part ends together with the path, which has its own burst.
        var isAlmostThere = reached.IndexInCurrentTimeline == Timeline.StepCount - 2 && Timeline.Timeline[^1] is not MediaStep;
        return isPartDone && !isAlmostThere ? BrickConfettiSize.SMALL : null;
    }

    private void PlayConfetti(BrickConfettiSize size)
    {
        if (particleEffects is null)
        {
            particleEffects = CreateChild<IParticleEffectsControl>(new()
            {
                Insert = SortOrderArgument.InsertType.Above,
                Target = StepVisualizer.GetUIPresentationSortOrder(),
            });
            particleEffects.ParticleSystemStopped += particleEffects.Hide;
        }
        var theme = options.FranchiseData;
        particleEffects.SetConfettiOptions(
            new BrickConfettiOptions(size)
            {
                ConfettiGradient = GradientExtensions.GenerateGradientFromColorArray(theme.PrimaryColor,
                theme.SecondaryColor, Color.White)
            });
        particleEffects.Show();
    }
}

/// <summary>Turns parts beside a bag like their last piece, and leaves out the shadow of the finished model.</summary>
public sealed class QelInstructionsTransitionSelector(TransitionTools tools, IInstructionsTimeline timeline, Action continuation)
    : InstructionsTransitionSelector(tools, timeline, continuation)
{
    protected override ITransition CreateBagOpeningTransition(int bagIndex) =>
        new BagOpeningTransitionHandler(CreateTransitionContext(), bagIndex, SelectTransitionContinuation,
            useBrickFirstPartTransformationForLooseElements: false);

    protected override bool ShowShadows() => false;
}
