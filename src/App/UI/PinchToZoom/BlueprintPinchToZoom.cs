using System.Numerics;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.PinchToZoom;

/// <summary>Zooms and moves a picture in the middle of the screen, and keeps it within reach.</summary>
public sealed class BlueprintPinchToZoom : PinchToZoomBase
{
    /// <summary>The picture's position and scale when the gesture began.</summary>
    private readonly record struct Pinchable(Vector2 AnchoredPosition, float Scale);

    private Pinchable pinchableProperties;
    private Vector2 previousPinchMovement, centerOfScreen;
    private float uiScaleFactor = 1;

    [field: Designed] public UiRect Blueprint { get; set; } = null!;

    /// <summary>How far the picture can be moved at its smallest scale.</summary>
    [field: Designed] public float ClampMargin { get; set; } = 50;

    protected override void Created()
    {
        uiScaleFactor = CalculateUIScaleFactor();
        centerOfScreen = Device.Pixels / 2;
    }

    protected override void OnPinchBegin(Pinch pinch)
    {
        pinchableProperties = new(Blueprint.Position2, ZoomScale);
        previousPinchMovement = CalculatePinchableOffset(pinch.InitialCenterPosition);
    }

    protected override void OnPinching(Pinch pinch)
    {
        var movement = CalculateTwoFingerMovement();
        Blueprint.LocalScale = new(ZoomScale);
        // Keeps the point between the fingers in place.
        var offset = CalculatePinchableOffset(pinch.InitialCenterPosition);
        movement += (offset - previousPinchMovement) / pinchableProperties.Scale;
        previousPinchMovement = offset;
        Move(movement);
    }

    protected override void OnPanning() => Move(CalculateOneFingerMovement());

    protected override void OnEditorZoom()
    {
        // Keeps the point under the mouse in place.
        pinchableProperties = new(Blueprint.Position2, Blueprint.LocalScale.X);
        var way = (Blueprint.Position2 / uiScaleFactor + centerOfScreen - Touches.Position) * (ZoomScale / pinchableProperties.Scale - 1);
        Blueprint.LocalScale = new(ZoomScale);
        Move(way);
    }

    /// <summary>Canvas units per pixel.</summary>
    private float CalculateUIScaleFactor() => 1 / (Object.FindAbove<CanvasScale>()?.Scale ?? 1);

    private Vector2 CalculatePinchableOffset(Vector2 center) =>
        (centerOfScreen - center + pinchableProperties.AnchoredPosition / uiScaleFactor) * (ZoomScale - 1);

    private void Move(Vector2 pixels) => Blueprint.Position2 = ClampPosition(Blueprint.Position2 + pixels * uiScaleFactor);

    private Vector2 ClampPosition(Vector2 position)
    {
        var bounds = Vector2.Max(Vector2.Zero, new Vector2(ClampMargin) + Blueprint.Size / 2 * (ZoomScale - 1));
        return Vector2.Clamp(position, -bounds, bounds);
    }
}
