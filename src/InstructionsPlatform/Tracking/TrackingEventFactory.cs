/*
 * Builds the messages for user actions and states, so that names and keys are chosen in one place.
 * A method creates a TrackingStateEventArgument or a TrackingCustomEventArgument with a name from
 * TrackingEventConstants or from its caller, then fills in details through the chained setters of
 * TrackingBuildInfoExtensions. The sender passes the message on, and AsEvent later turns it into
 * the event. SetSku and the setters for names replace missing text by a placeholder, while plain
 * Set keeps null, so the choice of setter decides what a missing value looks like. Nothing is sent
 * from here.
 */
using System.Globalization;
using static InstructionsPlatform.Tracking.TrackingArgumentConstants;
using static InstructionsPlatform.Tracking.TrackingEventConstants;

namespace InstructionsPlatform.Tracking;

/// <summary>Creates the events that agents send as messages, with their names and details.</summary>
public static class TrackingEventFactory
{
    /// <summary>
    /// The round-trip format keeps fractions of a second and, if the time's kind is known, its UTC
    /// mark or offset.
    /// </summary>
    private const string dateTimeFormat = "o";

    /// <summary>Events about the view, which are sent without the set's number.</summary>
    private static readonly string[] excludeIdentifiersAppendSkus =
        [CUSTOM_HELP_FEATURE_BUTTON_PRESENTED, CUSTOM_HELP_FEATURE_BUTTON_CLICKED, CUSTOM_HELP_FEATURE_TIME_SPENT];

    /// <summary>
    /// Compares the whole name, case included, with the three help events. Any other name, such as
    /// that of a setting or state, gives true.
    /// </summary>
    public static bool ShouldAppendSku(TrackingStateEventArgument stateEventArgument) =>
        !excludeIdentifiersAppendSkus.Contains(stateEventArgument.EventIdentifier);

    /// <summary>
    /// The state's text itself becomes the event's name, and the event has no details.
    /// </summary>
    public static TrackingStateEventArgument CreateTrackingStateEventArgument(string state) => new(state);
    public static TrackingStateEventArgument VoiceControlEnabledEvent() => new(CUSTOM_VOICE_CONTROL_ENABLED);
    public static TrackingStateEventArgument AccessibilityInteractionEvent() => new(ACCESSBILITY_INTERACTION);

    /// <summary>
    /// The setting's identifier serves as the event's name, and the new position goes into its
    /// "state" detail.
    /// </summary>
    public static TrackingSettingsChangedEvent SettingToggled(string settingIdentifier, bool isOn) => new(settingIdentifier, isOn);
    /// <summary>
    /// Each call returns a new message, so a caller can add details to it without touching an
    /// earlier one.
    /// </summary>
    public static TrackingCustomEventArgument SliderUsedEvent() => new(CUSTOM_SLIDER_USED);
    public static TrackingCustomEventArgument ZoomInteractionEvent() => new(CUSTOM_INTERACTION_ZOOM);
    public static TrackingCustomEventArgument RotateInteractionEvent() => new(CUSTOM_INTERACTION_ROTATE);
    public static TrackingCustomEventArgument PanInteractionEvent() => new(CUSTOM_INTERACTION_PAN);
    public static TrackingCustomEventArgument DoubleTapInteraction() => new(CUSTOM_INTERACTION_DOUBLE_TAP);
    public static TrackingCustomEventArgument ReAnimateBricksInteractionEvent() => new(CUSTOM_INTERACTION_REANIMATE_BRICKS);
    public static TrackingCustomEventArgument ResetCameraButtonPresented() => new(CUSTOM_RESET_CAMERA_PRESENTED);
    public static TrackingCustomEventArgument ResetCameraButtonClicked() => new(CUSTOM_RESET_CAMERA_CLICKED);

    /// <summary>
    /// The time is stored as text, so 2.5 becomes "2.5". A null or empty model name becomes "N/A".
    /// </summary>
    public static TrackingCustomEventArgument ChoiceMomentSelectionEvent(string? selectedSubModelName, float timeSpent) =>
        new TrackingCustomEventArgument(CUSTOM_CHOICE_MOMENT_SELECTION).SetSelectedSubModel(selectedSubModelName)
            .SetChoiceTimeSpent(timeSpent);

    /// <summary>
    /// The first four texts become "N/A" if they are missing, but a null contextIdentifier stays
    /// null. The counts remain numbers.
    /// </summary>
    public static TrackingCustomEventArgument TrackInputWithoutResponse(
        string? skuId, string? subModelName, string? pathName, string? stepName, string? contextIdentifier, int swipeCount, int tapCount) =>
        new TrackingCustomEventArgument(CUSTOM_INPUT_WITHOUT_RESPONSE).SetSku(skuId).SetSelectedSubModel(subModelName).SetPathName(pathName)
            .SetStepName(stepName)
            .SetContextIdentifier(contextIdentifier).SetSwipeCount(swipeCount).SetTapCount(tapCount);

    /// <summary>
    /// Sends the same event name as TrackEopFullscreenTimeSpentEvent, but also says where in the
    /// set the time was spent, with "N/A" for unknown parts.
    /// </summary>
    public static TrackingCustomEventArgument TrackTimeFullscreenEop(string? skuId, string? subModelName, string? pathName,
        string? stepName, float timeSpent) =>
        new TrackingCustomEventArgument(CUSTOM_EOP_FULLSCREEN_TIMESPENT).SetSku(skuId).SetSelectedSubModel(subModelName)
            .SetPathName(pathName).SetStepName(stepName).SetTimeSpent(timeSpent);

    /// <summary>
    /// Only the time is included. The set, model, path and step have no keys at all here, not even
    /// with "N/A".
    /// </summary>
    public static TrackingCustomEventArgument TrackEopFullscreenTimeSpentEvent(float timeSpentInFullscreenEop) =>
        new TrackingCustomEventArgument(CUSTOM_EOP_FULLSCREEN_TIMESPENT).SetTimeSpent(timeSpentInFullscreenEop);

    public static TrackingCustomEventArgument TrackHelpFeatureButtonPresented(string featureName) =>
        Help(CUSTOM_HELP_FEATURE_BUTTON_PRESENTED, featureName);
    public static TrackingCustomEventArgument TrackHelpFeatureButtonClicked(string featureName) =>
        Help(CUSTOM_HELP_FEATURE_BUTTON_CLICKED, featureName);

    /// <summary>
    /// The shared Help method sets the feature's name first, then the time is added as a number.
    /// </summary>
    public static TrackingCustomEventArgument TrackHelpFeatureTimeSpent(string featureName, float timeSpentInHelpFeature) =>
        Help(CUSTOM_HELP_FEATURE_TIME_SPENT, featureName).SetTimeSpent(timeSpentInHelpFeature);

    /// <summary>
    /// Makes a context, not a message: registered with SetContext it accompanies later events,
    /// whereas the help messages above are events of their own.
    /// </summary>
    public static HelpFeatureTrackingContext CreateHelpFeatureTrackingContext(string featureName) => new() { Name = featureName };

    /// <summary>
    /// Summarises a finished session. It uses Set throughout instead of setters such as SetSku, so
    /// a missing value stays null and does not turn into "N/A". Battery levels become whole
    /// percentages and the two times become text, while the steps are given both by ID and by
    /// index.
    /// </summary>
    public static TrackingCustomEventArgument TimelineSessionExitEvent(Sessions.TimelineTrackingContext session) =>
        new TrackingCustomEventArgument(CUSTOM_TIMELINE_SESSION)
            .Set(ExitTypeIdentifier, $"{session.ExitType}")
            .Set(BatteryLevelStartIdentifier, Percent(session.StartBatteryLevel)).Set(BatteryLevelEndIdentifier,
                Percent(session.ExitBatteryLevel))
            .Set(SkuIdentifier, session.SKUId).Set(SubModelIdentifier, session.SubModel).Set(SubModelVxid, session.SubModelVxid)
            .Set(PathIdentifier, session.PathName)
            .Set(StartStepIdentifier, session.StartStepId).Set(StartStepIndex, session.StartStepIndex)
            .Set(EndStepIdentifier, session.ExitStepId).Set(EndStepIndex, session.ExitStepIndex).Set(StepCountIdentifier,
                session.TotalStepsInTimeline)
            .Set(StartTimeIdentifier, InWords(session.StartTime)).Set(EndTimeIdentifier, InWords(session.EndTime)).Set(AppSessionIdentifier,
                session.AppSession);

    /// <summary>
    /// The keys are the property names of TrackingContext, such as "WatchDuration", so renaming a
    /// property there also renames the key that is sent. A film that never started has null under
    /// PlaybackStart. For 30 of 120 seconds watched, WatchDurationNormalized is 0.25, and for a
    /// length of 0 it is 0.
    /// </summary>
    public static TrackingCustomEventArgument VideoPlaybackEvent(TrackingContext film) =>
        new TrackingCustomEventArgument(CUSTOM_VIDEO_PLAYBACK).Set(nameof(film.TrackingId), film.TrackingId)
            .Set(nameof(film.Error), film.Error)
            .Set(nameof(film.Show), InWords(film.Show)).Set(nameof(film.PlaybackStart),
                film.PlaybackStart is { } begun ? InWords(begun) : null).Set(nameof(film.Exit), InWords(film.Exit))
            .Set(nameof(film.VideoLength), film.VideoLength).Set(nameof(film.WatchDuration), film.WatchDuration)
            .Set(nameof(film.WatchDurationNormalized), film.WatchDurationNormalized);

    /// <summary>
    /// Turns a share into a percentage, so 0.87 gives 87. Halves go to the even neighbour: 0.125
    /// gives 12.5 and then 12. Values outside 0 to 1 are not clamped.
    /// </summary>
    private static float Percent(float level) => MathF.Round(level * 100);
    /// <summary>
    /// The text does not depend on the language set on the device.
    /// </summary>
    private static string InWords(DateTime time) => time.ToString(dateTimeFormat, CultureInfo.InvariantCulture);
    /// <summary>
    /// Stores the name as it is, so an empty one stays empty and is not replaced by "N/A".
    /// </summary>
    private static TrackingCustomEventArgument Help(string identifier, string featureName) =>
        new TrackingCustomEventArgument(identifier).Set(HelpFeatureName, featureName);
}
