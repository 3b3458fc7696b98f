using System.Numerics;
using Engine.Objects;
using Engine.ThreeD;

namespace App.Utility;

public static class CameraExtensions
{
    /// <summary>Returns whether the centre of the rectangle is in front of the camera and within its picture, including the edge.</summary>
    public static bool IsUiRectCenterPointInCameraFOV(this Camera camera, UiRect uiRect)
    {
        var center = uiRect.Min + uiRect.Size / 2;
        var seen = camera.WorldToViewport(uiRect.PointToWorld(new(center, 0)));
        return seen is { X: >= 0 and <= 1, Y: >= 0 and <= 1, Z: > 0 };
    }
}

public static class Vector3Extensions
{
    public static Vector3 SetX(this Vector3 vector, float x) => vector with { X = x };
}
