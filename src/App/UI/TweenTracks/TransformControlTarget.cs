using System.Numerics;
using Engine.Objects;

namespace App.UI.TweenTracks;

/// <summary>
/// Lets timelines move and scale its element. Positions are in multiples of the screen's size, so that a timeline fits every device.
/// </summary>
public sealed class TransformControlTarget : Component
{
    public static Vector2 GetRootDimensions(UiRect rect)
    {
        while (rect.ParentRect is { } above) rect = above;
        return rect.Size;
    }

    public Vector2 GetPosition() => Rect.Position2 / GetRootDimensions(Rect);
    public void SetPosition(float x, float y) => Rect.Position2 = new Vector2(x, y) * GetRootDimensions(Rect);
    public Vector3 GetScale() => Rect.LocalScale;
    public void SetScale(float x, float y, float z) => Rect.LocalScale = new(x, y, z);
}
