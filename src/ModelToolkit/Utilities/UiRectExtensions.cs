/*
 * Places and sizes interface elements through their offsets from the anchors. The edge setters
 * change one component of an offset and keep the other, and SizeToParent builds on them to align a
 * fitted picture with the top. The remaining helpers report a rectangle measured from the top,
 * hand a size to a material and set a toggle with or without notice.
 */
using System.Numerics;
using Engine.Controls;
using Engine.Objects;

namespace ModelToolkit.Utilities;

/// <summary>Sets how far an element's edges lie inside its anchors.</summary>
public static class UiRectExtensions
{
    public static void SetLeft(this UiRect source, float left) => source.OffsetLow = source.OffsetLow with { X = left };
    public static void SetBottom(this UiRect source, float bottom) => source.OffsetLow = source.OffsetLow with { Y = bottom };
    /// <summary>
    /// The high offset grows outwards, so an inset of 10 is stored as -10.
    /// </summary>
    public static void SetRight(this UiRect source, float right) => source.OffsetHigh = source.OffsetHigh with { X = -right };
    public static void SetTop(this UiRect source, float top) => source.OffsetHigh = source.OffsetHigh with { Y = -top };

    /// <summary>Measured from the top of the element.</summary>
    public static (Vector2 Low, Vector2 Size) GetScreenSpaceRect(this UiRect transform)
    {
        var (place, scale, pivot) = (transform.Position, transform.WorldScale, transform.Pivot);
        var size = transform.Size * new Vector2(scale.X, scale.Y);
        // With y 100, height 40 and pivot 0.25, the low y is 100 - 40 * 0.75 = 70.
        return (new(place.X - size.X * pivot.X, place.Y - size.Y * (1 - pivot.Y)), size);
    }
}

public static class TextureViewExtensions
{
    private const float LeastGap = 0.01f;

    /// <summary>Makes the picture as large as its parent allows, also when it is turned by a quarter.</summary>
    /// <param name="padding">A part of the parent's size.</param>
    public static Vector2 SizeToParent(this TexturePicture image, float padding, bool alignTop)
    {
        var rect = image.Rect;
        var size = Vector2.Zero;
        if (image.Texture is { } texture)
        {
            // Without a parent there is nothing to fit, so the size stays untouched; a missing
            // texture instead shrinks the element to zero.
            if (rect.ParentRect is not { } parent) return rect.ExtraSize;
            var ratio = (float)texture.Width / texture.Height;
            // 90 and 270 degrees both leave 90; the parent's sides then swap roles.
            var isTurned = (int)MathF.Round(rect.LocalAngles.Z) % 180 == 90;
            var room = (1 - padding) * (isTurned ? new Vector2(parent.Height, parent.Width) : parent.Size);
            // In a room of 200 by 100, ratio 4 would need width 400, so width limits it to 200 by
            // 50; ratio 1 gives 100 by 100.
            size = room.Y * ratio > room.X ? new(room.X, room.X / ratio) : new(room.Y * ratio, room.Y);
        }
        rect.SetWidth(size.X);
        rect.SetHeight(size.Y);
        if (alignTop && MathF.Abs(rect.OffsetHigh.Y) > LeastGap)
        {
            // Moves the lower gap's equal upper share below: insets of 10 and 10 become 20 and 0,
            // leaving the height unchanged.
            rect.SetBottom(rect.OffsetLow.Y * 2);
            rect.SetTop(0);
        }
        return rect.ExtraSize;
    }

    /// <summary>Tells the element's own material how large it is.</summary>
    public static void UpdateOutlinePixelSizeInShader(this TexturePicture image) =>
        image.OwnMaterial?.Set("_Size", new Vector4(image.Rect.Size, 0, 0));
}

public static class UISetExtensions
{
    public static void Set(this Toggle instance, bool value, bool sendCallback)
    {
        if (sendCallback) instance.IsOn = value;
        else instance.SetSilently(value);
    }
}
