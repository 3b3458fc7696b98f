using Engine.Time;
using InstructionsPlatform.Agents;

namespace ProductGlue.Tracking;

/// <summary>Tells how long somebody builds: in a path, in each of its steps, and how long the next path has to wait.</summary>
public sealed class DavazadExperienceTracking(IMediator mediator)
{
    private double timeEnteredMission, timeEnteredStep;
    private double? timeExitedMission;

    /// <summary>At the entry of a path.</summary>
    public void TrackTimeSpentBetweenMissions(string skuId, string subModelName, string missionId)
    {
        if (timeExitedMission is { } exited) mediator.Notify(DavazadTrackingEventFactory.TrackTimeSpentInBetweenMissions(skuId, subModelName, missionId, Since(exited)));
        timeEnteredMission = timeEnteredStep = Clock.Running;
    }

    /// <summary>At its end.</summary>
    public void TrackTimeSpentInMission(string skuId, string subModelName, string missionId)
    {
        timeExitedMission = Clock.Running;
        mediator.Notify(DavazadTrackingEventFactory.TrackTimeSpentPerMission(skuId, subModelName, missionId, Since(timeEnteredMission)));
    }

    /// <summary>When the step is left.</summary>
    public void TrackTimeSpentInStep(string skuId, string subModelName, string missionId, string? stepName)
    {
        mediator.Notify(DavazadTrackingEventFactory.TrackTimeSpentInStep(skuId, subModelName, missionId, stepName, Since(timeEnteredStep)));
        timeEnteredStep = Clock.Running;
    }

    private static float Since(double time) => (float)(Clock.Running - time);
}
