/*
 * Defines the records that tracking sends, each a schema identifier with a dictionary of data.
 * Most derive from ReflectedTrackingContext, which passes itself to TrackingUtility so that the
 * properties with a TrackingProperty mark become the data. The others build their dictionary
 * themselves: from a monitor, from a name, or from details collected in a message. TrackingService
 * can keep such a record by its type and attach it to later events, or send it as the event
 * itself. Data are gathered when TrackingData is called, so a kept record reports its state at
 * that moment.
 */
using InstructionsPlatform.Services;

namespace InstructionsPlatform.Tracking;

/// <summary>A record with its own schema: an event, or the circumstances of events.</summary>
public interface ITrackingContext
{
    /// <summary>Whether the identifier is a complete schema name; otherwise it is the short name of an event.</summary>
    bool HasFullIdentifier { get; }
    /// <summary>
    /// With HasFullIdentifier true this names a schema and its version, and the keys in
    /// TrackingData have to fit that schema.
    /// </summary>
    string Identifier { get; }
    IReadOnlyDictionary<string, object?> TrackingData();
}

/// <summary>A context whose data are its own marked properties.</summary>
public abstract class ReflectedTrackingContext(string identifier) : ITrackingContext
{
    /// <summary>
    /// Neither this property nor Identifier is marked, so they stay out of the data.
    /// </summary>
    public bool HasFullIdentifier => true;
    public string Identifier => identifier;
    /// <summary>
    /// The lookup uses the object's run-time type, so a derived class only has to mark its
    /// properties. Members that are null are left out, and each call builds a new dictionary.
    /// </summary>
    public virtual IReadOnlyDictionary<string, object?> TrackingData() => TrackingUtility.GetTrackingData(this);
}

public sealed class ExperienceContext() : ReflectedTrackingContext("iglu:orvant.biappglobal/zorv-experience-context/jsonschema/1-0-0")
{
    [TrackingProperty("name")] public string? Name { get; init; }
    [TrackingProperty("version")] public string? Version { get; init; }
}

public sealed class ProductTrackingContext() : ReflectedTrackingContext("iglu:orvant.biappglobal/zorv-product-context/jsonschema/1-0-0")
{
    /// <summary>The set's number.</summary>
    [TrackingProperty("product_number")] public string? Sku { get; init; }
    [TrackingProperty("submodel")] public string? SubModel { get; init; }
    [TrackingProperty("revision")] public string? Revision { get; init; }
}

/// <summary>
/// The three numbers cannot be null and are therefore sent even when they are 0, whereas a missing
/// name drops its key. Sessions has a class of the same name, which TrackingEventFactory has to
/// qualify.
/// </summary>
public sealed class TimelineTrackingContext() : ReflectedTrackingContext("iglu:orvant.biappglobal/zorv-timeline-context/jsonschema/1-0-0")
{
    [TrackingProperty("timeline_name")] public string? TimelineName { get; init; }
    [TrackingProperty("start_step_index")] public int StartStepIndex { get; init; }
    [TrackingProperty("steps")] public int Steps { get; init; }
    [TrackingProperty("media_steps")] public int MediaSteps { get; init; }
}

/// <summary>
/// Holds the monitor rather than its figures, so one instance can stay registered while the
/// measurements go on.
/// </summary>
public sealed class PerformanceTrackingContext(IPerformanceMonitor monitor) : ITrackingContext
{
    public bool HasFullIdentifier => true;
    public string Identifier => "iglu:orvant.biappglobal/zorv-performance-context/jsonschema/1-0-0";

    /// <summary>
    /// Asks the monitor anew on each call, so two events sent at different times can carry
    /// different figures from the same context.
    /// </summary>
    public IReadOnlyDictionary<string, object?> TrackingData() => new Dictionary<string, object?>
    {
        ["min_fps"] = monitor.GetMinFps(),
        ["max_fps"] = monitor.GetMaxFps(),
        ["average_fps"] = monitor.GetAverageFps(),
        ["one_percent_low_fps"] = monitor.Get1PercentLowFPS(),
        ["max_memory_usage"] = monitor.GetMaxMemoryUsageMB(),
    };
}

/// <summary>
/// An empty name gives an empty dictionary instead of an empty text under "name".
/// </summary>
public sealed class HelpFeatureTrackingContext : ITrackingContext
{
    public required string Name { get; init; }
    public bool HasFullIdentifier => true;
    public string Identifier => "iglu:orvant.biappglobal/zorv-helpfeature-context/jsonschema/1-0-0";
    public IReadOnlyDictionary<string, object?> TrackingData() =>
        Name.Length > 0 ? new Dictionary<string, object?> { ["name"] = Name } : [];
}

/// <summary>
/// Unlike the other marked records this one can be changed after creation, because
/// TrackingService.UpdateScreen rewrites the registered instance when the screen changes.
/// </summary>
public sealed class ScreenContext() : ReflectedTrackingContext("iglu:com.snowplowanalytics.mobile/screen/jsonschema/1-0-0")
{
    [TrackingProperty("id")] public string? Id { get; set; }
    [TrackingProperty("name")] public string? Name { get; set; }
}

/// <summary>
/// Describes one change of screen. If there was no earlier screen, the two previous values are null
/// and their keys are absent.
/// </summary>
public sealed class ScreenView() : ReflectedTrackingContext("iglu:com.snowplowanalytics.mobile/screen_view/jsonschema/1-0-0")
{
    [TrackingProperty("id")] public string? Id { get; init; }
    [TrackingProperty("name")] public string? Name { get; init; }
    [TrackingProperty("previousId")] public string? PreviousId { get; init; }
    [TrackingProperty("previousName")] public string? PreviousName { get; init; }
}

public sealed class ButtonClick() : ReflectedTrackingContext("iglu:com.snowplowanalytics.snowplow/button_click/jsonschema/1-0-0")
{
    [TrackingProperty("label")] public string? Label { get; init; }
    [TrackingProperty("id")] public string? Id { get; init; }
    /// <summary>
    /// Null drops the key, while an empty array keeps the key with a null value, because
    /// TrackingUtility converts it only after its check for null.
    /// </summary>
    [TrackingProperty("classes")] public string[]? Classes { get; init; }
}

public sealed class ElementOverviewFullscreenTimeSpent(float timeSpent)
    : ReflectedTrackingContext("iglu:orvant.biappglobal/zorv-timespentinstep_fullscreen_eop/jsonschema/2-0-0")
{
    /// <summary>In seconds.</summary>
    [TrackingProperty("time_spent")] public float TimeSpent => timeSpent;
}

public sealed class SettingChangedEvent(string name, string newValue, string previousValue)
    : ReflectedTrackingContext("iglu:orvant.biappglobal/zorv-setting-changed/jsonschema/1-0-0")
{
    [TrackingProperty("setting_name")] public string Name => name;
    [TrackingProperty("new_value")] public string NewValue => newValue;
    [TrackingProperty("previous_value")] public string PreviousValue => previousValue;
}

/// <summary>
/// Hands out the dictionary it was given without copying it, so details added to that dictionary
/// later also show up here.
/// </summary>
public sealed class GenericEventContext(string identifier, bool hasFullIdentifier, IReadOnlyDictionary<string, object?> arguments)
    : ITrackingContext
{
    public bool HasFullIdentifier => hasFullIdentifier;
    public string Identifier => identifier;
    public IReadOnlyDictionary<string, object?> TrackingData() => arguments;
}
