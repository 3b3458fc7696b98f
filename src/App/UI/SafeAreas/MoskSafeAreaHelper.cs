using System.Numerics;
using App.UI.Navigation;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.SafeAreas;

/// <summary>
/// Keeps every marked rectangle on the app's canvas inside the display's safe area. The bottom edge is always extended to the display's
/// edge, where the navigation bars are.
/// </summary>
public sealed class MoskSafeAreaHelper : Component, INavigationView
{
    private List<MoskSafeAreaElement> safeAreaElements = [];
    private Action<INavigationView>? addNavigationModelObserver, removeNavigationModelObserver;
    private Canvas canvas = null!;
    private (Vector2 Low, Vector2 Size) lastSafeArea;

    public void InjectDependencies(INavigationModel navigationModel) =>
        navigationModel.InitObserver(ref addNavigationModelObserver, ref removeNavigationModelObserver);

    public void UpdateModel(INavigationModel navigationModel)
    {
        var elements = navigationModel.GetSafeAreaElements();
        if (elements.Count == safeAreaElements.Count) return;
        safeAreaElements = [.. elements];
        ApplySafeArea();
    }

    protected override void Created()
    {
        canvas = Get<Canvas>()!;
        lastSafeArea = Device.SafeArea;
        addNavigationModelObserver?.Invoke(this);
    }

    protected override void EachFrame()
    {
        // Compares position and size: after the device is turned over, the notch is on the other side.
        if (Device.SafeArea == lastSafeArea) return;
        lastSafeArea = Device.SafeArea;
        ApplySafeArea();
    }

    protected override void Destroyed() => removeNavigationModelObserver?.Invoke(this);

    private void ApplySafeArea()
    {
        var ((low, size), pixels) = (Device.SafeArea, canvas.Pixels);
        foreach (var element in safeAreaElements)
        {
            element.SafeAreaTransform.AnchorLow = new(low.X / pixels.X, 0);
            element.SafeAreaTransform.AnchorHigh = (low + size) / pixels;
        }
    }
}
