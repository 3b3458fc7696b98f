/*
 * Reports A/B tests in two ways: as named events with a dictionary of details, passed to a
 * callback, and as a context that describes the user's group. The handler keeps no state beyond
 * that callback.
 */
using InstructionsPlatform.Services;

namespace InstructionsPlatform.Tracking;

public static class AbTrackingConstants
{
    public const string CustomAbTest = "custom-ab_test";
    public const string CustomAbTestExposure = "custom-ab_test_exposure";
    public const string CustomAbGrouping = "custom-ab_group";
}

/// <summary>Tracks which variant of a test the user has been assigned, and when it was shown.</summary>
/// <param name="trackingCallback">Null if events are not tracked.</param>
public sealed class AbTestTrackingHandler(Action<string, IReadOnlyDictionary<string, object?>>? trackingCallback) : IAbTestTrackingHandler
{
    /// <summary>
    /// Without a callback the dictionary is not even built. A null option or null details stay in
    /// it as keys with null values, and the chance is sent as the text that InWords returns.
    /// </summary>
    public void TrackCustomAbTest(string title, string testType, int testAChance, string? pickedOption, string? details) =>
        trackingCallback?.Invoke(AbTrackingConstants.CustomAbTest, new Dictionary<string, object?>
        {
            ["test_type"] = testType,
            ["title"] = title,
            ["a_test_chance"] = TrackingBuildInfoExtensions.InWords(testAChance),
            ["picked_option"] = pickedOption,
            ["details"] = details,
        });

    public void TrackCustomAbTestExposure(string title, string testType, string? details) =>
        trackingCallback?.Invoke(AbTrackingConstants.CustomAbTestExposure,
            new Dictionary<string, object?> { ["test_type"] = testType, ["title"] = title, ["details"] = details });
}

/// <summary>The user's group in a test.</summary>
public sealed class AbGroupTrackingContext : ITrackingContext
{
    public string? Segment { get; init; }
    public string? Type { get; init; }
    public string? Name { get; init; }
    public string? Variant { get; init; }
    public bool HasFullIdentifier => true;
    public string Identifier => "iglu:orvant/ab_test/jsonschema/1-0-0";

    /// <summary>
    /// Leaves out null and empty values, unlike the events above: Segment "a", Type null, Name "b"
    /// and Variant "" give only segment and name. If nothing is set, the result is an empty
    /// dictionary, not null.
    /// </summary>
    public IReadOnlyDictionary<string, object?> TrackingData() =>
        new[] { ("segment", Segment), ("type", Type), ("name", Name), ("variant", Variant) }
            .Where(static one => !string.IsNullOrEmpty(one.Item2)).ToDictionary(static one => one.Item1, static one => (object?)one.Item2);
}
