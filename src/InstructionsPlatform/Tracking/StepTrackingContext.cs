using InstructionsPlatform.Settings;

namespace InstructionsPlatform.Tracking;

/// <summary>The builder's current step. It updates itself whenever it is read.</summary>
/// <param name="update">Fills in the present values.</param>
public sealed class StepTrackingContext(Action<StepTrackingContext> update)
    : ReflectedTrackingContext("iglu:orvant.biappglobal/zorv-step-context/jsonschema/2-0-1"), IDisposable
{
    private Action<StepTrackingContext>? update = update;

    [TrackingProperty("step_type")] public string? StepType { get; set; }
    [TrackingProperty("name")] public string? Name { get; set; }
    [TrackingProperty("uuid")] public string? Uuid { get; set; }

    /// <summary>The position in the current timeline, from 1.</summary>
    [TrackingProperty("index")] public int Index { get; set; }

    /// <summary>−1 if no model is shown.</summary>
    [TrackingProperty("chronological_index")] public int ChronologicalIndex { get; set; }
    [TrackingProperty("has_customizations")] public bool HasCustomizations { get; set; }
    [TrackingProperty("has_alignment_validation")] public bool HasAlignmentValidation { get; set; }
    [TrackingProperty("has_right_vs_wrong")] public bool HasRightVsWrong { get; set; }
    [TrackingProperty("has_alignment_elements")] public bool HasAlignmentElements { get; set; }
    [TrackingProperty("has_conflicting_elements")] public bool HasConflictingElements { get; set; }
    [TrackingProperty("has_special_elements")] public bool HasSpecialElements { get; set; }
    [TrackingProperty("element_overview_current_state")] public ElementOverviewState ElementOverviewCurrentState { get; set; }
    [TrackingProperty("element_overview_preferred_state")] public ElementOverviewState ElementOverviewPreferredState { get; set; }

    /// <summary>One entry for each level of copies around the step; null if there are none.</summary>
    [TrackingProperty("multi_build_state")] public MultiBuildTrackingState[]? MultiBuildState { get; set; }

    public void Refresh() => update?.Invoke(this);

    public override IReadOnlyDictionary<string, object?> TrackingData()
    {
        Refresh();
        return base.TrackingData();
    }

    public void Dispose() => update = null;

    /// <param name="Index">From 1.</param>
    public readonly record struct MultiBuildTrackingState(
        [property: TrackingProperty("master_sub_build_id")] string? MasterSubBuildId,
        [property: TrackingProperty("sub_build_step_count")] int StepCount,
        [property: TrackingProperty("index")] int Index, [property: TrackingProperty("total")] int Total);
}
