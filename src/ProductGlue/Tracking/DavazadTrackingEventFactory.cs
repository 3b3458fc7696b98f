using Engine.Storage;
using InstructionsPlatform.Tracking;
using static ProductGlue.Tracking.DavazadTrackingEventConstants;

namespace ProductGlue.Tracking;

/// <summary>The names of the product's own events, in addition to the platform's.</summary>
public static class DavazadTrackingEventConstants
{
    public const string CUSTOM_MODEL_SELECTION = "zorv-modelselection";
    public const string CUSTOM_NPS_CLICKED = "zorv-npscardclick";
    public const string CUSTOM_FIRST_STEP = "zorv-stepview";
    public const string CUSTOM_BUILD_FINISHED_PATH = "zorv-buildcompletepath";
    public const string CUSTOM_BUILD_FINISHED_MODEL = "zorv-buildcompletemodel";
    public const string CUSTOM_RESET_MODEL = "zorv-resetmodel";
    public const string CUSTOM_RESET_MODEL_PATH = "zorv-resetpath";
    public const string CUSTOM_EXIT_STEP = "zorv-stepviewclosed";
    public const string CUSTOM_RESUME_BUILDING = "zorv-stepviewresume";
    public const string CUSTOM_GLIMT_TIME_SPENT_PER_MISSION = "zorv-timespentpermission";
    public const string CUSTOM_GLIMT_TIME_BETWEEN_MISSIONS = "zorv-timebetweenmissions";
    public const string CUSTOM_GLIMT_TIME_SPENT_IN_STEP = "zorv-timespentinstep";
    public const string CUSTOM_GLIMT_TIME_SPENT_IN_POPUP = "zorv-timespentinpopup";

    /// <summary>The preference key of the identifier that connects the events of one family.</summary>
    public const string GLIMT_PREFS_GUID_KEY = "glimt_guid_key";
}

public static class DavazadTrackingArgumentConstants
{
    public const string NpsCompletionIdentifier = "completion";
    public const string GlimtGuidIdentifier = "guid";
    public const string GlimtMissionIdentifier = "mission_name";
    public const string GlimtMissionTimeSpent = "time_spent";
    public const string PopupIdIdentifier = "popup_id";
    public const string StepNameIdentifier = "step_name";
}

public static class DavazadTrackingEventExtensions
{
    /// <summary>A random identifier without personal data. It is created on first use, and again after <see cref="ForgetGuid"/>.</summary>
    public static string GetGuid
    {
        get
        {
            if (!SavedValues.Has(GLIMT_PREFS_GUID_KEY)) SavedValues.Set(GLIMT_PREFS_GUID_KEY, $"{Guid.NewGuid()}");
            return SavedValues.Text(GLIMT_PREFS_GUID_KEY);
        }
    }

    public static void ForgetGuid() => SavedValues.Delete(GLIMT_PREFS_GUID_KEY);

    public static TrackingCustomEventArgument SetGuid(this TrackingCustomEventArgument message) =>
        message.Set(DavazadTrackingArgumentConstants.GlimtGuidIdentifier, GetGuid);
    public static TrackingCustomEventArgument SetNpsCompletion(this TrackingCustomEventArgument message, int completion) =>
        message.SetNumber(DavazadTrackingArgumentConstants.NpsCompletionIdentifier, completion);
    public static TrackingCustomEventArgument SetStepCount(this TrackingCustomEventArgument message, int stepCount) =>
        message.SetTotalSteps(stepCount);
    public static TrackingCustomEventArgument SetGlimtMissionTimeSpent(this TrackingCustomEventArgument message, float timeSpent) =>
        message.SetNumber(DavazadTrackingArgumentConstants.GlimtMissionTimeSpent, timeSpent);
    public static TrackingCustomEventArgument SetGlimtMissionId(this TrackingCustomEventArgument message, string mission) =>
        message.Set(DavazadTrackingArgumentConstants.GlimtMissionIdentifier, mission);
    public static TrackingCustomEventArgument SetPopupId(this TrackingCustomEventArgument message, int popupId) =>
        message.SetNumber(DavazadTrackingArgumentConstants.PopupIdIdentifier, popupId);
    public static TrackingCustomEventArgument SetStepName(this TrackingCustomEventArgument message, string? stepName) =>
        message.Set(DavazadTrackingArgumentConstants.StepNameIdentifier, stepName);

    private static TrackingCustomEventArgument SetNumber(this TrackingCustomEventArgument message, string key, IFormattable number) =>
        message.Set(key, TrackingBuildInfoExtensions.InWords(number));
}

public static class DavazadTrackingEventFactory
{
    public static TrackingStateEventArgument CreateTrackingStateEventArgument(string state) => new(state);

    public static TrackingCustomEventArgument TrackCustomFirstStep(string skuId, string subModelName, string subBuildName) =>
        About(CUSTOM_FIRST_STEP, skuId, subModelName).SetSubBuild(subBuildName);

    public static TrackingCustomEventArgument TrackCustomResumeBuilding(string skuId, string subModelName, string subBuildName,
        int stepIndex) =>
        About(CUSTOM_RESUME_BUILDING, skuId, subModelName).SetSubBuild(subBuildName).SetStepIndex(stepIndex);

    public static TrackingCustomEventArgument TrackCustomExitStep(string skuId, string subModelName, string subBuildName, int stepIndex,
        int stepCount) =>
        About(CUSTOM_EXIT_STEP, skuId, subModelName).SetSubBuild(subBuildName).SetStepIndex(stepIndex).SetStepCount(stepCount);

    public static TrackingCustomEventArgument TrackCustomBuildCompletePath(string skuId, string subModelName, string subBuildName) =>
        About(CUSTOM_BUILD_FINISHED_PATH, skuId, subModelName).SetSubBuild(subBuildName);
    public static TrackingCustomEventArgument TrackCustomBuildCompleteModel(string skuId, string subModelName) =>
        About(CUSTOM_BUILD_FINISHED_MODEL, skuId, subModelName);
    public static TrackingCustomEventArgument TrackCustomResetModelPathProgression(string skuId, string subModelName,
        string subBuildName) => About(CUSTOM_RESET_MODEL_PATH, skuId, subModelName).SetSubBuild(subBuildName);
    public static TrackingCustomEventArgument TrackCustomResetModelProgression(string skuId, string subModelName) =>
        About(CUSTOM_RESET_MODEL, skuId, subModelName);
    public static TrackingCustomEventArgument TrackCustomModelPathSelectionScreen(string skuId, string subModelName) =>
        About(CUSTOM_MODEL_SELECTION, skuId, subModelName);
    public static TrackingCustomEventArgument TrackCustomNpsClicked(string skuId, string subModelName, int completion) =>
        About(CUSTOM_NPS_CLICKED, skuId, subModelName).SetNpsCompletion(completion);

    public static TrackingCustomEventArgument TrackTimeSpentInBetweenMissions(string skuId, string subModelName, string missionId,
        float time) =>
        OfMission(CUSTOM_GLIMT_TIME_BETWEEN_MISSIONS, skuId, subModelName, missionId).SetGlimtMissionTimeSpent(time);

    public static TrackingCustomEventArgument TrackTimeSpentPerMission(string skuId, string subModelName, string missionId, float time) =>
        OfMission(CUSTOM_GLIMT_TIME_SPENT_PER_MISSION, skuId, subModelName, missionId).SetGlimtMissionTimeSpent(time);

    public static TrackingCustomEventArgument TrackTimeSpentInStep(string skuId, string subModelName, string missionId, string? stepName,
        float time) =>
        OfMission(CUSTOM_GLIMT_TIME_SPENT_IN_STEP, skuId, subModelName, missionId).SetStepName(stepName).SetGlimtMissionTimeSpent(time);

    public static TrackingCustomEventArgument TrackTimeSpentInPopup(string skuId, string subModelName, string missionId, string? stepName,
        int popupId, float time) =>
        OfMission(CUSTOM_GLIMT_TIME_SPENT_IN_POPUP, skuId, subModelName, missionId).SetStepName(stepName).SetPopupId(popupId)
            .SetGlimtMissionTimeSpent(time);

    private static TrackingCustomEventArgument About(string identifier, string skuId, string subModelName) =>
        new TrackingCustomEventArgument(identifier).SetSku(skuId).SetSubModel(subModelName);

    private static TrackingCustomEventArgument OfMission(string identifier, string skuId, string subModelName, string missionId) =>
        new TrackingCustomEventArgument(identifier).SetGuid().SetSku(skuId).SetSubModel(subModelName).SetGlimtMissionId(missionId);
}
