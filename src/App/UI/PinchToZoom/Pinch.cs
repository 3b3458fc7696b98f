using System.Numerics;
using Engine.Input;

namespace App.UI.PinchToZoom;

public enum PinchToZoomState { PinchBegin = 0, Pinching = 1, PinchEnd = 2, Panning = 3, None = 4 }

/// <summary>A gesture with two fingers; positions are in pixels of the display.</summary>
public sealed class Pinch(Vector2 firstTouchPosition, Vector2 secondTouchPosition)
{
    private readonly float initialDistance = Vector2.Distance(firstTouchPosition, secondTouchPosition);

    public Vector2 InitialCenterPosition { get; } = CalculateCenterPosition(firstTouchPosition, secondTouchPosition);

    public static Vector2 CurrentCenterPosition => CalculateCenterPosition(GetTouchPosition(0), GetTouchPosition(1));

    /// <summary>By how many pixels the distance between the fingers has grown since the start.</summary>
    public float PixelsZoomed => Vector2.Distance(GetTouchPosition(0), GetTouchPosition(1)) - initialDistance;

    public static Vector2 GetTouchPosition(int index) => Touches.All[index].Position;
    public static Vector2 CalculateCenterPosition(Vector2 first, Vector2 second) => (first + second) / 2;
}
