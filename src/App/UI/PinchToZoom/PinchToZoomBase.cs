using System.Numerics;
using Engine;
using Engine.Input;
using Engine.Objects;

namespace App.UI.PinchToZoom;

/// <summary>Turns touch gestures into zooming and moving, and the mouse wheel into zooming.</summary>
public abstract class PinchToZoomBase : Component, ITakesWheel
{
    private const int WheelStepsFromMinToMax = 10;

    private Pinch? pinch;
    private bool isPinching;
    private float pixelsPinched, previousPixelZoomed;
    private Vector2 previousTwoFingerMovement;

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
    }

    /// <summary>How far two fingers have moved together since the last frame.</summary>
    protected Vector2 CalculateTwoFingerMovement()
    {
        if (!EnableTwoFingerMovement) return Vector2.Zero;
        var center = Pinch.CurrentCenterPosition;
        var movement = center - previousTwoFingerMovement;
        previousTwoFingerMovement = center;
        return movement;
    }

    protected Vector2 CalculateOneFingerMovement() => EnableOneFingerMovement ? Touches.All[0].Movement : Vector2.Zero;

    private float CalculateZoomScale() => float.Lerp(MinScale, MaxScale, Math.Clamp(pixelsPinched / PixelsBetweenMinAndMax, 0, 1));

    private void SetPixelsZoomed(float zoomed)
    {
        pixelsPinched = Math.Clamp(pixelsPinched + zoomed - previousPixelZoomed, 0, PixelsBetweenMinAndMax);
        previousPixelZoomed = zoomed;
        ZoomScale = CalculateZoomScale();
    }

    private void UpdatePinch()
    {
        var touches = Touches.All;
        if (touches.Count != 2)
        {
            pinch = null;
            return;
        }
        if (pinch is not null || touches[0].Phase != TouchPhase.Moved && touches[1].Phase != TouchPhase.Moved) return;
        pinch = new(touches[0].Position, touches[1].Position);
        previousTwoFingerMovement = pinch.InitialCenterPosition;
    }

    private PinchToZoomState NextState()
    {
        if (Touches.All.Count == 2)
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
        return Touches.All.Count == 1 ? PinchToZoomState.Panning : PinchToZoomState.None;
    }
}
