/*
 * Holds the text that tracked events carry: one class for event names, one for the keys of their
 * details. TrackingEventFactory and the messages use an event constant as a short name, which
 * GenericEventContext passes on with HasFullIdentifier false, and write each detail under an
 * argument constant. The values leave the program and the C# names do not, so a constant can be
 * renamed freely while a changed value starts a new event or key. Constants are compiled into the
 * assemblies that use them, so these need a rebuild after a change.
 */
namespace InstructionsPlatform.Tracking;

/// <summary>The names of tracked events.</summary>
public static class TrackingEventConstants
{
    public const string CUSTOM_TOGGLE_SOUND_EFFECT = "zorv-sound_effect_set";
    public const string CUSTOM_TOGGLE_MUSIC = "zorv-music-set";
    public const string CUSTOM_TOGGLE_EOP_BIGSCREEN = "zorv-eop_set";
    public const string CUSTOM_SLIDER_USED = "zorv-slider_was_used";
    /// <summary>
    /// TrackingConnectionErrorEvent picks this name if it is given a model's name, and the next one
    /// if that name is empty.
    /// </summary>
    public const string CUSTOM_CONNECTION_ERROR_MODEL = "zorv-connectionerror-model";
    public const string CUSTOM_CONNECTION_ERROR_SKU = "zorv-connectionerror-sku";
    public const string CUSTOM_INTERACTION_ZOOM = "zorv-interaction-zoom";
    public const string CUSTOM_INTERACTION_ROTATE = "zorv-interaction-rotate";
    public const string CUSTOM_INTERACTION_PAN = "zorv-interaction-pan";
    public const string CUSTOM_INTERACTION_REANIMATE_BRICKS = "zorv-interaction-reanimate-bricks";
    public const string CUSTOM_INTERACTION_DOUBLE_TAP = "zorv-interaction-double-tap";
    public const string CUSTOM_TIMELINE_SESSION = "zorv-timeline-session";
    public const string CUSTOM_CHOICE_MOMENT_SELECTION = "zorv-choicemoment-selection";
    public const string CUSTOM_RESET_CAMERA_PRESENTED = "zorv-reset-camera-presented";
    public const string CUSTOM_RESET_CAMERA_CLICKED = "zorv-reset-camera-clicked";
    public const string ACCESSBILITY_INTERACTION = "zorv-accessibility-interaction";
    public const string CUSTOM_VOICE_CONTROL_ENABLED = "zorv-voice-control-enabled";
    public const string CUSTOM_VIDEO_PLAYBACK = "zorv-video-playback";
    public const string CUSTOM_INPUT_WITHOUT_RESPONSE = "zorv-input_without_response";
    /// <summary>
    /// This name and the next two are listed in TrackingEventFactory as events that go without the
    /// set's number.
    /// </summary>
    public const string CUSTOM_HELP_FEATURE_BUTTON_PRESENTED = "zorv-helpfeaturebutton-presented";
    public const string CUSTOM_HELP_FEATURE_BUTTON_CLICKED = "zorv-helpfeaturebutton-clicked";
    public const string CUSTOM_HELP_FEATURE_TIME_SPENT = "zorv-helpfeature-timespent";
    /// <summary>
    /// The same text is the name part of the schema in ElementOverviewFullscreenTimeSpent, so the
    /// two belong together when either changes.
    /// </summary>
    public const string CUSTOM_EOP_FULLSCREEN_TIMESPENT = "zorv-timespentinstep_fullscreen_eop";
}

/// <summary>The names of the details of tracked events.</summary>
public static class TrackingArgumentConstants
{
    /// <summary>
    /// The value under this key is the text "true" or "false", not a boolean.
    /// </summary>
    public const string StateIdentifier = "state";
    public const string SkuIdentifier = "product_number";
    public const string SubModelIdentifier = "model_name";
    /// <summary>
    /// SetSelectedSubModel writes this key and SetSubModel the one above, so one event can hold
    /// both.
    /// </summary>
    public const string SubModelSelectionIdentifier = "chosen_model_name";
    public const string SubModelVxid = "chosen_model_vxid";
    public const string PathIdentifier = "path_name";
    public const string UiContext = "ui_context";
    public const string TapCountIdentifier = "tap_count";
    public const string SwipeCountIdentifier = "swipe_count";
    public const string StepIndexIdentifier = "step_number";
    public const string StepCountIdentifier = "step_count";
    public const string StepIdIdentifier = "step_id";
    public const string HelpFeatureName = "help_feature_name";
    public const string ExitTypeIdentifier = "exit_type";
    public const string BatteryLevelStartIdentifier = "battery_level_start";
    public const string BatteryLevelEndIdentifier = "battery_level_end";
    /// <summary>
    /// SetChoiceTimeSpent writes text here, while SetTimeSpent puts a number under the next key.
    /// </summary>
    public const string TimeChoiceSpentIdentifier = "choice_time_spent";
    public const string TimeSpentIdentifier = "time_spent";
    public const string StartTimeIdentifier = "start_time";
    public const string EndTimeIdentifier = "end_time";
    public const string AppSessionIdentifier = "app_session";
    public const string StepNameIdentifier = "step_name";
    public const string StartStepIdentifier = "start_step";
    public const string StartStepIndex = "start_step_index";
    public const string EndStepIdentifier = "end_step";
    public const string EndStepIndex = "end_step_index";
}
