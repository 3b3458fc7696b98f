using Engine.Layout;
using Engine.Objects;

namespace UiTools.StatePresets.StatePresetRecords;

public sealed class SceneObjectActiveStatePresetRecord : AStatePresetRecord<SceneObject>
{
    public bool Active { get; set; }

    public override void Apply() => Target.Active = Active;
}

public sealed class BehaviourEnabledStatePresetRecords : AStatePresetRecord<Component>
{
    public bool Enabled { get; set; }

    public override void Apply() => Target.On = Enabled;
}

public sealed class LayoutPreferredSizeHeightStatePresetRecords : AStatePresetRecord<SizeHints>
{
    public float Value { get; set; }

    public override void Apply() => Target.Height = Value;
}

public sealed class LayoutPreferredSizeWidthStatePresetRecords : AStatePresetRecord<SizeHints>
{
    public float Value { get; set; }

    public override void Apply() => Target.Width = Value;
}

/// <summary>Runs the action that the designer has set.</summary>
public sealed class EventInvokeStatePresetRecords : AStatePresetRecord<Action>
{
    public override void Apply() => Target();
}
