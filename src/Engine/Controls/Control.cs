using Engine.Layout;
using Engine.Objects;

namespace Engine.Controls;

/// <summary>Base of all controls. A control that cannot be used looks disabled and does nothing, but still catches its touches.</summary>
public abstract class Control : Component, IUsableBelowGroup
{
    [Designed] private bool usable = true;

    /// <summary>The control's own switch; the groups above it have theirs.</summary>
    public bool Usable
    {
        get => usable;
        set
        {
            if (usable == value) return;
            usable = value;
            if (Object is not null && IsActiveAndOn) ShowState();
        }
    }

    /// <summary>Whether the control and all groups above it are usable.</summary>
    public bool IsUsable => usable && IsActiveAndOn && UiGroup.AllUsable(Object);

    protected override void Enabled() => ShowState();

    /// <summary>Updates the look to match the state, at once.</summary>
    protected abstract void ShowState();

    void IUsableBelowGroup.GroupUsabilityChanged()
    {
        if (IsActiveAndOn) ShowState();
    }
}
