using App.UI.StatePresets.StatePresetRecords;
using Engine.Objects;

namespace App.UI.StatePresets;

/// <summary>One designed state of a widget. A widget has as many of these as it has states, and applies the one it needs.</summary>
public sealed class StatePresetBehaviour : Component
{
    [field: Designed] public List<AStatePresetRecord> StatePresetRecords { get; set; } = [];

    /// <summary>Sets everything at once, in the order of the list: a later record wins.</summary>
    public void Apply()
    {
        foreach (var record in StatePresetRecords) record.Apply();
    }
}
