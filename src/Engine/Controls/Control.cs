using Engine.Layout;
using Engine.Objects;

namespace Engine.Controls;

/// <summary>Something to be used. Not usable it looks so, does nothing, and still catches its touches.</summary>
public abstract class Control : Component, IUsableBelowGroup
{
    [Designed] private bool usable = true;

    /// <summary>Its own switch; the groups above have theirs.</summary>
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

    /// <summary>It and all groups above it are usable.</summary>
    public bool IsUsable => usable && IsActiveAndOn && UiGroup.AllUsable(Object);

    protected override void Enabled() => ShowState();

    /// <summary>Brings the looks in line with the state, at once.</summary>
    protected abstract void ShowState();

    void IUsableBelowGroup.GroupUsabilityChanged()
    {
        if (IsActiveAndOn) ShowState();
    }
}
