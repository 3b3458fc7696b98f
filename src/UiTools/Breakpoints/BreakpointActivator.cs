using Engine.Objects;
using UiTools.Display;

namespace UiTools.Breakpoints;

/// <summary>
/// Shows its object in some layouts only: in those that are included, or, where some are excluded, in all others.
/// </summary>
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
