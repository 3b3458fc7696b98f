using System.Numerics;
using Engine;
using Engine.Input;
using Engine.Objects;

namespace App.UI.PinchToZoom;

/// <summary>Turns the gestures of fingers on its object into zooming and moving, and the mouse wheel into zooming.</summary>
public abstract class PinchToZoomBase : Component, ITakesPresses, ITakesFingers, ITakesWheel
{
    private const int WheelStepsFromMinToMax = 10;

    private readonly List<Pointer> fingers = [];
    private Pinch? pinch;
    private bool isPinching;
    private float pixelsPinched, previousPixelZoomed;
    private Vector2 previousTwoFingerMovement, oneFingerMovement;

    static PinchToZoomBase() => StaticState.Cleared += static () => OnZoomChanged = null;

    /// <summary>Raised with the new zoom at every change, also by another instance.</summary>
    public static event Action<float>? OnZoomChanged;

    [field: Designed] public bool EnableOneFingerMovement { get; set; } = true;

    /// <summary>Whether two fingers also move the content while they zoom.</summary>
    [field: Designed] public bool EnableTwoFingerMovement { get; set; } = true;

    /// <summary>By how much the fingers must part to go from the smallest zoom to the largest.</summary>
    [field: Designed] public int PixelsBetweenMinAndMax { get; set; } = 400;
    [field: Designed] public float MinScale { get; set; } = 1;
    [field: Designed] public float MaxScale { get; set; } = 3;

    public float ZoomScale { get; private set; }

    /// <summary>Changes the zoom by <paramref name="amount"/>, without fingers.</summary>
    public void HandleEditorZoom(float amount)
    {
        ZoomScale = Math.Clamp(ZoomScale + amount, MinScale, MaxScale);
        // The next pinch continues from this zoom.
        pixelsPinched = MaxScale > MinScale ? (ZoomScale - MinScale) / (MaxScale - MinScale) * PixelsBetweenMinAndMax : 0;
        OnZoomChanged?.Invoke(ZoomScale);
        OnEditorZoom();
    }

    void ITakesPresses.Pressed(Pointer pointer) => fingers.Add(pointer);
    void ITakesPresses.Released(Pointer pointer) => fingers.Remove(pointer);
    void ITakesDrags.DragBegan(Pointer pointer) { }
    void ITakesDrags.Dragged(Pointer pointer) => oneFingerMovement += pointer.Movement;
    void ITakesDrags.DragEnded(Pointer pointer) { }

    void ITakesWheel.Scrolled(Pointer pointer) => HandleEditorZoom(pointer.Wheel.Y * (MaxScale - MinScale) / WheelStepsFromMinToMax);

    protected virtual void OnPinchBegin(Pinch pinch) { }
    protected virtual void OnPinching(Pinch pinch) { }
    protected virtual void OnPinchEnd() { }
    protected virtual void OnPanning() { }
    protected virtual void OnEditorZoom() { }

    protected override void Started() => ZoomScale = CalculateZoomScale();

    protected override void EachFrame()
    {
        UpdatePinch();
        switch (NextState())
        {
            case PinchToZoomState.PinchBegin:
                previousPixelZoomed = 0;
                OnPinchBegin(pinch!);
                break;
            case PinchToZoomState.Pinching:
                SetPixelsZoomed(pinch!.PixelsZoomed);
                OnPinching(pinch);
                OnZoomChanged?.Invoke(ZoomScale);
                break;
            case PinchToZoomState.PinchEnd:
                previousPixelZoomed = 0;
                pinch = null;
                OnPinchEnd();
                break;
            case PinchToZoomState.Panning:
                OnPanning();
                break;
        }
        oneFingerMovement = Vector2.Zero;
    }

    protected override void Disabled() => fingers.Clear();

    /// <summary>How far two fingers have moved together since the last frame.</summary>
    protected Vector2 CalculateTwoFingerMovement()
    {
        if (!EnableTwoFingerMovement) return Vector2.Zero;
        var center = pinch!.CurrentCenterPosition;
        var movement = center - previousTwoFingerMovement;
        previousTwoFingerMovement = center;
        return movement;
    }

    protected Vector2 CalculateOneFingerMovement() => EnableOneFingerMovement ? oneFingerMovement : Vector2.Zero;

    private float CalculateZoomScale() => float.Lerp(MinScale, MaxScale, Math.Clamp(pixelsPinched / PixelsBetweenMinAndMax, 0, 1));

    private void SetPixelsZoomed(float zoomed)
    {
        pixelsPinched = Math.Clamp(pixelsPinched + zoomed - previousPixelZoomed, 0, PixelsBetweenMinAndMax);
        previousPixelZoomed = zoomed;
        ZoomScale = CalculateZoomScale();
    }

    private void UpdatePinch()
    {
        if (fingers.Count != 2)
        {
            pinch = null;
            return;
        }
        if (pinch is not null || fingers.TrueForAll(static finger => finger.Position == finger.PressPosition)) return;
        pinch = new(fingers[0], fingers[1]);
        previousTwoFingerMovement = pinch.InitialCenterPosition;
    }

    private PinchToZoomState NextState()
    {
        if (fingers.Count == 2)
        {
            if (pinch is null) return PinchToZoomState.None;
            if (isPinching) return PinchToZoomState.Pinching;
            isPinching = true;
            return PinchToZoomState.PinchBegin;
        }
        if (isPinching)
        {
            isPinching = false;
            return PinchToZoomState.PinchEnd;
        }
        return fingers.Count == 1 ? PinchToZoomState.Panning : PinchToZoomState.None;
    }
}
