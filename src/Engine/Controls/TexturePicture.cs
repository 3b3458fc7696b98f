using System.Numerics;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using SkiaSharp;

namespace Engine.Controls;

/// <summary>Shows a texture, or the target of a camera, without copying it.</summary>
public sealed class TexturePicture : Element
{
    [Designed] private AnyTexture? texture;
    [Designed] private Vector4 part = new(0, 0, 1, 1);

    public AnyTexture? Texture
    {
        get => texture;
        set
        {
            texture = value;
            Redraw.Ask();
        }
    }

    /// <summary>The lower left corner and size of the visible part, relative to the texture; a negative size mirrors it.</summary>
    public Vector4 Part
    {
        get => part;
        set
        {
            part = value;
            Redraw.Ask();
        }
    }

    protected internal override void Draw(SKCanvas canvas, Vector2 size, float opacity)
    {
        if (!texture.Exists() || texture.Image is not { } image) return;
        var (wide, high) = (image.Width * part.Z, image.Height * part.W);
        var (left, bottom) = (image.Width * part.X, image.Height * (1 - part.Y));
        canvas.Save();
        canvas.Scale(wide < 0 ? -1 : 1, high < 0 ? -1 : 1, size.X / 2, size.Y / 2);
        canvas.DrawImage(image, new SKRect(left, bottom - high, left + wide, bottom).Standardized, new SKRect(0, 0, size.X, size.Y),
            texture.Sampling, Paints.Picture(Tint, opacity));
        canvas.Restore();
    }
}
