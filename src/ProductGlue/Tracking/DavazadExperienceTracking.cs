using Engine.Time;
using InstructionsPlatform.Agents;

namespace ProductGlue.Tracking;

/// <summary>Tracks the time that the user builds in a path and in each of its steps, and the time between two paths.</summary>
public sealed class DavazadExperienceTracking(IMediator mediator)
{
    private double timeEnteredMission, timeEnteredStep;
    private double? timeExitedMission;

    /// <summary>Called when a path is entered.</summary>
    public void TrackTimeSpentBetweenMissions(string skuId, string subModelName, string missionId)
    {
        if (timeExitedMission is { } exited)
            mediator.Notify(DavazadTrackingEventFactory.TrackTimeSpentInBetweenMissions(skuId, subModelName, missionId, Since(exited)));
        timeEnteredMission = timeEnteredStep = Clock.Running;
    }

    /// <summary>Called when a path ends.</summary>
    public void TrackTimeSpentInMission(string skuId, string subModelName, string missionId)
    {
        timeExitedMission = Clock.Running;
        mediator.Notify(DavazadTrackingEventFactory.TrackTimeSpentPerMission(skuId, subModelName, missionId, Since(timeEnteredMission)));
    }

    /// <summary>Called when a step is left.</summary>
    public void TrackTimeSpentInStep(string skuId, string subModelName, string missionId, string? stepName)
    {
        mediator.Notify(DavazadTrackingEventFactory.TrackTimeSpentInStep(skuId, subModelName, missionId, stepName, Since(timeEnteredStep)));
        timeEnteredStep = Clock.Running;
    }

    private static float Since(double time) => (float)(Clock.Running - time);
}
