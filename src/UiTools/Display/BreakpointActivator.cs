using Engine.Objects;

namespace UiTools.Display;

/// <summary>Shows its object only in certain layouts: in the included ones or, where layouts are excluded, in all others.</summary>
public sealed class BreakpointActivator : Component
{
    [field: Designed] public DeviceLayout[] Include { get; set; } = [];
    [field: Designed] public DeviceLayout[] Exclude { get; set; } = [];

    public bool IsVisible() => !BreakpointUtility.IsLayout(Exclude) && (BreakpointUtility.IsLayout(Include) || Exclude.Length > 0);

    protected override void Created()
    {
        InterfaceEvents.BreakpointChanged += Refresh;
        Refresh(default);
    }

    protected override void Destroyed() => InterfaceEvents.BreakpointChanged -= Refresh;

    private void Refresh(DeviceLayout layout) => Object.Active = IsVisible();
}
