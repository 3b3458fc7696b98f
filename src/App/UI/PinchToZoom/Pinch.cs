using System.Numerics;
using Engine.Input;

namespace App.UI.PinchToZoom;

public enum PinchToZoomState { PinchBegin = 0, Pinching = 1, PinchEnd = 2, Panning = 3, None = 4 }

/// <summary>A gesture with two fingers; positions are in pixels of the display.</summary>
public sealed class Pinch(Pointer first, Pointer second)
{
    private readonly float initialDistance = Vector2.Distance(first.Position, second.Position);

    public Vector2 InitialCenterPosition { get; } = CalculateCenterPosition(first.Position, second.Position);

    public Vector2 CurrentCenterPosition => CalculateCenterPosition(first.Position, second.Position);

    /// <summary>By how many pixels the distance between the fingers has grown since the start.</summary>
    public float PixelsZoomed => Vector2.Distance(first.Position, second.Position) - initialDistance;

    public static Vector2 CalculateCenterPosition(Vector2 first, Vector2 second) => (first + second) / 2;
}
