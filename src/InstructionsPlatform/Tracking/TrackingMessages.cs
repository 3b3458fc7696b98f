/*
 * Defines the messages that carry tracked events through the agents and the setters that fill
 * them. A message collects details in its Arguments dictionary, mostly through the chained
 * extension methods, which end in Set. AsEvent then wraps name and details in a
 * GenericEventContext for the tracking service. Two subclasses fill in their details in the
 * constructor, because name and details depend on the same input. The setters change the message
 * they are called on and return it.
 */
using System.Globalization;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Tracking;

/// <summary>An event for tracking on its way to the root, which forwards it to the host.</summary>
public class TrackingStateEventArgument(string eventIdentifier) : EventArgument
{
    public string EventIdentifier => eventIdentifier;
    /// <summary>
    /// Gives an event without details. Subclasses that have some override this, so a receiver can
    /// call it without knowing the message's class.
    /// </summary>
    public virtual GenericEventContext AsEvent() => new(eventIdentifier, hasFullIdentifier: false, new Dictionary<string, object?>());
}

/// <summary>An event for tracking with additional details.</summary>
public class TrackingCustomEventArgument(string eventIdentifier) : TrackingStateEventArgument(eventIdentifier)
{
    /// <summary>
    /// Holds one value for each key, so setting a key again replaces the earlier value.
    /// </summary>
    public Dictionary<string, object?> Arguments { get; } = [];
    /// <summary>
    /// Passes on the dictionary itself, not a copy, so a detail set after this call still reaches
    /// the event already created.
    /// </summary>
    public override GenericEventContext AsEvent() => new(EventIdentifier, hasFullIdentifier: false, Arguments);
}

/// <summary>
/// The name comes from the caller, so each setting is an event of its own and not a detail of a
/// common one.
/// </summary>
public sealed class TrackingSettingsChangedEvent : TrackingCustomEventArgument
{
    public TrackingSettingsChangedEvent(string settingIdentifier, bool isOn) : base(settingIdentifier) =>
        Arguments[TrackingArgumentConstants.StateIdentifier] = isOn ? "true" : "false";
}

/// <summary>A set or one of its models could not be downloaded.</summary>
public sealed class TrackingConnectionErrorEvent : TrackingCustomEventArgument
{
    /// <summary>
    /// The name is chosen before the body runs, by the same test that the body uses for the model.
    /// With subModelName "wing" the event is the one for models and has both keys; with an empty
    /// text it is the one for sets and has only the set's number. Null is not accepted, since the
    /// length is read at once.
    /// </summary>
    public TrackingConnectionErrorEvent(string skuId, string subModelName)
        : base(subModelName.Length == 0
            ? TrackingEventConstants.CUSTOM_CONNECTION_ERROR_SKU
            : TrackingEventConstants.CUSTOM_CONNECTION_ERROR_MODEL)
    {
        // Written directly, so unlike with SetSku an empty number is not replaced by "N/A".
        Arguments[TrackingArgumentConstants.SkuIdentifier] = skuId;
        if (subModelName.Length > 0) Arguments[TrackingArgumentConstants.SubModelIdentifier] = subModelName;
    }
}

/// <summary>Adds details that many events share, under their common names.</summary>
public static class TrackingBuildInfoExtensions
{
    /// <summary>
    /// Stands in for null or empty text, so that the key is present even if the value is not known.
    /// </summary>
    private const string Unknown = "N/A";

    /// <summary>
    /// Returning T instead of the base class keeps the message's own type through a chain of
    /// setters.
    /// </summary>
    public static T SetSku<T>(this T message, string? sku)
        where T : TrackingCustomEventArgument => message.SetText(TrackingArgumentConstants.SkuIdentifier, sku);
    public static T SetSubModel<T>(this T message, string? subModel)
        where T : TrackingCustomEventArgument => message.SetText(TrackingArgumentConstants.SubModelIdentifier, subModel);
    /// <summary>
    /// Another name for SetPathName: both write "path_name", so the later call wins.
    /// </summary>
    public static T SetSubBuild<T>(this T message, string? subBuild) where T : TrackingCustomEventArgument => message.SetPathName(subBuild);
    public static T SetPathName<T>(this T message, string? pathName)
        where T : TrackingCustomEventArgument => message.SetText(TrackingArgumentConstants.PathIdentifier, pathName);
    public static T SetSelectedSubModel<T>(this T message, string? subModel)
        where T : TrackingCustomEventArgument => message.SetText(TrackingArgumentConstants.SubModelSelectionIdentifier, subModel);
    public static T SetStepName<T>(this T message, string? stepName)
        where T : TrackingCustomEventArgument => message.SetText(TrackingArgumentConstants.StepNameIdentifier, stepName);
    /// <summary>
    /// Stored as text, so step 3 becomes "3". The index is not shifted.
    /// </summary>
    public static T SetStepIndex<T>(this T message, int step)
        where T : TrackingCustomEventArgument => message.Set(TrackingArgumentConstants.StepIndexIdentifier, InWords(step));
    public static T SetTotalSteps<T>(this T message, int totalSteps)
        where T : TrackingCustomEventArgument => message.Set(TrackingArgumentConstants.StepCountIdentifier, InWords(totalSteps));
    public static T SetChoiceTimeSpent<T>(this T message, float timeSpent)
        where T : TrackingCustomEventArgument => message.Set(TrackingArgumentConstants.TimeChoiceSpentIdentifier, InWords(timeSpent));
    /// <summary>
    /// Stays a number, unlike the time in SetChoiceTimeSpent.
    /// </summary>
    public static T SetTimeSpent<T>(this T message, float timeSpent)
        where T : TrackingCustomEventArgument => message.Set(TrackingArgumentConstants.TimeSpentIdentifier, timeSpent);
    /// <summary>
    /// Goes through Set and not SetText, so a null stays null under its key.
    /// </summary>
    public static T SetContextIdentifier<T>(this T message, string? contextIdentifier)
        where T : TrackingCustomEventArgument => message.Set(TrackingArgumentConstants.UiContext, contextIdentifier);
    public static T SetSwipeCount<T>(this T message, int swipeCount)
        where T : TrackingCustomEventArgument => message.Set(TrackingArgumentConstants.SwipeCountIdentifier, swipeCount);
    public static T SetTapCount<T>(this T message, int tapCount)
        where T : TrackingCustomEventArgument => message.Set(TrackingArgumentConstants.TapCountIdentifier, tapCount);

    /// <summary>
    /// Model and path become "N/A" if they are missing, whereas the step index is written as given,
    /// including 0 or a negative number.
    /// </summary>
    public static T SetBuildInfo<T>(this T message, string? subModel, string? subBuild, int stepIndex)
        where T : TrackingCustomEventArgument =>
        message.SetSubModel(subModel).SetSubBuild(subBuild).SetStepIndex(stepIndex);

    /// <summary>
    /// The setters above all end here. It changes the message in place, replaces an earlier value
    /// under the same key and accepts null as a value, but not as a key.
    /// </summary>
    public static T Set<T>(this T message, string key, object? value) where T : TrackingCustomEventArgument
    {
        message.Arguments[key] = value;
        return message;
    }

    /// <summary>
    /// The invariant culture keeps the decimal point, so 2.5 is "2.5" even on a device whose
    /// language writes "2,5".
    /// </summary>
    public static string InWords(IFormattable number) => number.ToString(null, CultureInfo.InvariantCulture);

    /// <summary>
    /// Null and empty text are replaced, but text made of spaces is kept.
    /// </summary>
    private static T SetText<T>(this T message, string key, string? text)
        where T : TrackingCustomEventArgument => message.Set(key, string.IsNullOrEmpty(text) ? Unknown : text);
}
