using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using UiTools.Display;

namespace UiTools.Layout;

/// <summary>Sets the units of the canvas on the same object to points of the display.</summary>
public sealed class NativeDeviceConstantPixelScaler : Component
{
    public void Refresh()
    {
        var scale = Object.GetOrAdd<CanvasScale>();
        (scale.Kind, scale.Factor) = (ScaleKind.Fixed, DisplayUtility.GetDisplayScaleFactor());
    }

    protected override void Enabled()
    {
        InterfaceEvents.OrientationChanged += OnOrientationChanged;
        InterfaceEvents.ResolutionChanged += OnResolutionChanged;
        Refresh();
    }

    protected override void Disabled()
    {
        InterfaceEvents.OrientationChanged -= OnOrientationChanged;
        InterfaceEvents.ResolutionChanged -= OnResolutionChanged;
    }

    private void OnOrientationChanged(Orientation orientation) => Refresh();
    private void OnResolutionChanged(Resolution resolution) => Refresh();
}
