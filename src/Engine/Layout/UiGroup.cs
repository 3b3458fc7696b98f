using Engine.Objects;

namespace Engine.Layout;

/// <summary>Fades, disables or makes untouchable everything below it; nested groups are combined.</summary>
public sealed class UiGroup : Component
{
    [Designed] private float opacity = 1;
    [Designed] private bool usable = true;

    public float Opacity
    {
        get => opacity;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (opacity == value) return;
            opacity = value;
            Object.IsClear = IsActiveAndOn && value == 0;
            Redraw.Ask();
        }
    }

    /// <summary>If false, no control below the group can be used; the controls still catch their touches.</summary>
    public bool Usable
    {
        get => usable;
        set
        {
            if (usable == value) return;
            usable = value;
            foreach (var listener in Object.AllBelow<IUsableBelowGroup>(Inactive.Include)) listener.GroupUsabilityChanged();
        }
    }

    /// <summary>If false, touches go through everything below the group.</summary>
    [field: Designed] public bool CatchesTouches { get; set; } = true;

    protected override void Enabled() => Object.IsClear = opacity == 0;
    protected override void Disabled() => Object.IsClear = false;

    /// <summary>Whether all groups on the object and above it are usable.</summary>
    public static bool AllUsable(SceneObject at)
    {
        for (var above = at; above is not null; above = above.Parent)
            if (above.Get<UiGroup>() is { usable: false, On: true }) return false;
        return true;
    }

    internal static bool AllCatchTouches(SceneObject at)
    {
        for (var above = at; above is not null; above = above.Parent)
            if (above.Get<UiGroup>() is { CatchesTouches: false, On: true }) return false;
        return true;
    }
}

internal interface IUsableBelowGroup
{
    void GroupUsabilityChanged();
}
