/*
 * Publishes three contexts to the tracking service while the view is open: the product, the path
 * and the current step. The first two are plain values written when a timeline is shown. The step
 * context instead holds Describe as a callback and runs it whenever its data are read, so a change
 * of step needs no call here.
 */
using InstructionsPlatform.Steps;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.Tracking;

namespace InstructionsPlatform.TimelineView;

// Provides the contexts for all events that are tracked while the view is open.
public partial class BaseTimelineViewControl
{
    private ITrackingService Tracking => Abstraction.TrackingService;

    private void TellWhatIsShown(IInstructionsTimeline timeline, int firstStep)
    {
        Tracking.SetContext(new ProductTrackingContext
        {
            Sku = options.SkuInfo.Id,
            SubModel = options.SubModel?.Name,
            Revision = options.SubModel?.Revision,
        });
        Tracking.SetContext(new TimelineTrackingContext
        {
            TimelineName = path.Name,
            StartStepIndex = firstStep,
            Steps = timeline.StepCount,
            MediaSteps = timeline.Timeline.Count(static step => step is MediaStep),
        });
        // An existing step context stays in place when another timeline is opened, because
        // Describe looks up the current timeline on every call.
        if (!Tracking.TryGetContext<StepTrackingContext>(out _)) Tracking.SetContext(new StepTrackingContext(Describe));
    }

    private void ForgetWhatIsShown()
    {
        // Disposing drops the callback into this view, so code that still holds the context can no
        // longer reach Describe. The lookup has to come before the removal.
        if (Tracking.TryGetContext<StepTrackingContext>(out var step)) step.Dispose();
        Tracking.RemoveContext<StepTrackingContext>();
        Tracking.RemoveContext<TimelineTrackingContext>();
        Tracking.RemoveContext<ProductTrackingContext>();
    }

    private void Describe(StepTrackingContext context)
    {
        // Without a current step the context keeps the values of its last refresh.
        if (timeline?.GetCurrentStep() is not { } step) return;
        // Stays null for steps that show no model; the chronological index then becomes −1 and the
        // flags below become false.
        var building = step as BiStep;
        (context.StepType, context.Name, context.Uuid) = (TrackingUtility.GetStepType(step), step.Name, step.Id);
        (context.Index, context.ChronologicalIndex) = (step.IndexInCurrentTimeline + 1, building?.ChronologicalIndex ?? -1);
        context.HasCustomizations = building is { HasCustomization: true };
        context.HasAlignmentValidation = building is { HasAlignmentValidation: true };
        context.HasRightVsWrong = building is { HasRightVsWrong: true };
        context.HasAlignmentElements = building is { AlignmentConflicts.Count: > 0 };
        context.HasConflictingElements = building is { BrickConflicts.Count: > 0 };
        context.HasSpecialElements = building is { SpecialElements.Count: > 0 };
        context.ElementOverviewCurrentState = ElementOverview.State;
        context.ElementOverviewPreferredState = ElementOverview.PreferredState;
        // Null also replaces an empty list. A copy with MultiBuildIndex 0 and MultiBuildCount 3 is
        // reported as index 1 of total 3.
        context.MultiBuildState = (step as QbxfStep)?.ParentMultiBuilds is not { Count: > 0 } copies ? null
            : [.. copies.Select(static copy => new StepTrackingContext.MultiBuildTrackingState(copy.Master.Id, copy.Master.Steps.Count,
                copy.MultiBuildIndex + 1, copy.MultiBuildCount))];
    }
}
