using Engine.Objects;
using UiTools.StatePresets.StatePresetRecords;

namespace UiTools.StatePresets;

/// <summary>One designed state of a widget. A widget has one of these per state, and applies the required one.</summary>
public sealed class StatePresetBehaviour : Component
{
    [field: Designed] public List<AStatePresetRecord> StatePresetRecords { get; set; } = [];

    /// <summary>Sets all properties at once, in the order of the list: later records override earlier ones.</summary>
    public void Apply()
    {
        foreach (var record in StatePresetRecords) record.Apply();
    }
}
