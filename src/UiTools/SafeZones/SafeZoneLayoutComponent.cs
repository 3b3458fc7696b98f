using Engine;
using Engine.Devices;
using Engine.Objects;
using UiTools.Display;

namespace UiTools.SafeZones;

/// <summary>Extends a rectangle beyond the safe zone on some sides, for example for a background.</summary>
public sealed class SafeZoneLayoutComponent : Component
{
    [Designed] private BaseSafeZoneComponent? safeZoneComponent;
    private bool hasSafeZoneComponent;

    [field: Designed] public bool IgnoreRegionRight { get; set; }
    [field: Designed] public bool IgnoreRegionTop { get; set; }
    [field: Designed] public bool IgnoreRegionBottom { get; set; }
    [field: Designed] public bool IgnoreRegionLeft { get; set; }

    /// <summary>The safe zone to extend beyond; unless it is set, the nearest one above.</summary>
    public BaseSafeZoneComponent? SafeZoneComponent { get => safeZoneComponent; set => safeZoneComponent = value; }

    public void Refresh()
    {
        FindSafeZoneComponent();
        if (!safeZoneComponent.Exists()) return;
        var margins = safeZoneComponent.GetAppliedMargins();
        Rect.OffsetHigh = new(IgnoreRegionRight ? margins.Right : 0, IgnoreRegionTop ? margins.Top : 0);
        Rect.OffsetLow = new(IgnoreRegionLeft ? -margins.Left : 0, IgnoreRegionBottom ? -margins.Bottom : 0);
    }

    protected override void Enabled()
    {
        Listen(true);
        if (safeZoneComponent.Exists()) Follow(safeZoneComponent);
        Refresh();
    }

    protected override void Disabled()
    {
        Listen(false);
        if (safeZoneComponent.Exists()) safeZoneComponent.Refreshed -= OnRefreshed;
    }

    private void FindSafeZoneComponent()
    {
        if (safeZoneComponent.Exists()) return;
        if (hasSafeZoneComponent)
        {
            (safeZoneComponent, hasSafeZoneComponent) = (null, false);
            Listen(true);
        }
        if (Object.FindAbove<BaseSafeZoneComponent>() is { } found) Follow(found);
    }

    private void Follow(BaseSafeZoneComponent component)
    {
        Listen(false);
        (safeZoneComponent, hasSafeZoneComponent) = (component, true);
        component.Refreshed += OnRefreshed;
    }

    private void Listen(bool on)
    {
        InterfaceEvents.OrientationChanged -= OnOrientationChanged;
        InterfaceEvents.ResolutionChanged -= OnResolutionChanged;
        if (!on) return;
        InterfaceEvents.OrientationChanged += OnOrientationChanged;
        InterfaceEvents.ResolutionChanged += OnResolutionChanged;
    }

    private void OnOrientationChanged(Orientation orientation) => Refresh();
    private void OnResolutionChanged(Resolution resolution) => Refresh();
    private void OnRefreshed(DisplayMargins margins) => Refresh();
}
