using InstructionsPlatform.Agents;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Steps;
using InstructionsPlatform.TimelineView;
using InstructionsPlatform.Tracking;
using InstructionsPlatform.Tracking.Sessions;
using ProductGlue.Progress;

namespace ProductGlue.Tracking;

/// <summary>Follows the events of one visit to a path and tracks its beginning, its steps and its end.</summary>
/// <param name="isModelComplete">Whether all paths of the model are finished.</param>
internal sealed class VisitDiary(IMediator root, string skuId, SubModelInfo subModel, string path, Func<bool> isModelComplete)
{
    private readonly DavazadExperienceTracking times = new(root);
    private TimelineSession? session;
    private TimelineStep? step;
    private int stepCount;

    public void Hear(EventArgument argument)
    {
        switch (argument)
        {
            case StepChangedEventArgument changed: GoTo(changed.StepInfo); break;
            case SkuProgressEventArgument progress:
                stepCount = progress.TotalSteps;
                session?.SetTotalStepCount(stepCount);
                break;
            case PathCompleteEventArgument:
                root.Notify(DavazadTrackingEventFactory.TrackCustomBuildCompletePath(skuId, subModel.Name, path));
                if (isModelComplete()) root.Notify(DavazadTrackingEventFactory.TrackCustomBuildCompleteModel(skuId, subModel.Name));
                break;
            case ExitTimelineEventArgument when step is not null:
                root.Notify(DavazadTrackingEventFactory.TrackCustomExitStep(skuId, subModel.Name, path, NumberOf(step), stepCount));
                break;
        }
    }

    public void Close()
    {
        if (step is null) return;
        times.TrackTimeSpentInStep(skuId, subModel.Name, path, step.Name);
        times.TrackTimeSpentInMission(skuId, subModel.Name, path);
        session?.ManualExit();
    }

    private void GoTo(TimelineStep next)
    {
        if (step is null) Begin(next);
        else times.TrackTimeSpentInStep(skuId, subModel.Name, path, step.Name);
        step = next;
        session!.SetStepInfo(next);
    }

    private void Begin(TimelineStep first)
    {
        root.Notify(first.IndexInCurrentTimeline == 0
            ? DavazadTrackingEventFactory.TrackCustomFirstStep(skuId, subModel.Name, path)
            : DavazadTrackingEventFactory.TrackCustomResumeBuilding(skuId, subModel.Name, path, NumberOf(first)));
        times.TrackTimeSpentBetweenMissions(skuId, subModel.Name, path);
        session = TimelineSession.Factory.StartTracking(skuId, subModel.Name, subModel.VxId, path, first);
        session.OnSKUExit += end => root.Notify(TrackingEventFactory.TimelineSessionExitEvent(end));
    }

    /// <summary>The step's number as shown to the builder, from 1.</summary>
    private static int NumberOf(TimelineStep step) => step.IndexInCurrentTimeline + 1;
}
