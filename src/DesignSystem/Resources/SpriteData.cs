using System.Numerics;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Pictures;

namespace DesignSystem.Resources;

/// <summary>A picture with its rotation and its default size.</summary>
public sealed record SpriteData(Sprite Sprite)
{
    /// <summary>The rotation about the view axis, in degrees.</summary>
    public float Rotation { get; init; }

    /// <summary>The width for widgets that do not set one.</summary>
    public float DefaultWidth { get; init; } = 20;

    /// <summary>The size of the box around the rotated picture when it has this width.</summary>
    public Vector2 FitSpriteDataInWidth(float width) => TurnedSize is { X: > 0 } size ? new(width, width * size.Y / size.X) : default;

    public Vector2 FitSpriteDataInHeight(float height) => TurnedSize is { Y: > 0 } size ? new(height * size.X / size.Y, height) : default;

    public void ShowOn(Picture picture)
    {
        picture.Sprite = Sprite;
        picture.KeepsAspect = true;
        picture.Rect.LocalRotation = Turn.About(Vector3.UnitZ, Rotation);
    }

    /// <summary>Shows the sprite on <paramref name="picture"/> at this height, which layout groups respect too.</summary>
    public void ShowOn(Picture picture, float height)
    {
        ShowOn(picture);
        var size = FitSpriteDataInHeight(height);
        var hints = picture.Object.GetOrAdd<SizeHints>();
        hints.MinWidth = size.X;
        hints.MinHeight = size.Y;
        hints.Width = size.X;
        hints.Height = size.Y;
    }

    private Vector2 TurnedSize => GetRotatedSpriteSize(Sprite.Size, Rotation);

    /// <summary>The size of the upright box around a rotated rectangle.</summary>
    internal static Vector2 GetRotatedSpriteSize(Vector2 size, float degrees)
    {
        var (sin, cos) = MathF.SinCos(degrees * Turn.ToRadians);
        (sin, cos) = (MathF.Abs(sin), MathF.Abs(cos));
        return new(size.X * cos + size.Y * sin, size.X * sin + size.Y * cos);
    }
}
