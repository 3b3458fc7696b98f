using System.Numerics;
using SkiaSharp;

namespace Engine.Pictures;

/// <summary>
/// A picture for the user interface: a part of a texture, or a vector drawing that is sharp at every size. It is measured in its own
/// pixels, from the bottom left.
/// </summary>
public sealed class Sprite
{
    private readonly ISpriteSource source;
    private readonly Vector2 low;

    private Sprite(ISpriteSource source, Vector2 low, Vector2 size) => (this.source, this.low, Size) = (source, low, size);

    public Sprite(AnyTexture texture) : this(texture, Vector2.Zero, texture.Size) { }

    public Sprite(AnyTexture texture, Vector2 low, Vector2 size) : this(new TextureSource(texture), low, size) => Texture = texture;

    public string Name { get; set; } = "";

    /// <summary>The texture; null for a vector drawing.</summary>
    public AnyTexture? Texture { get; }
    public Vector2 Low => low;
    public Vector2 Size { get; }

    /// <summary>The pivot, relative to the sprite's size.</summary>
    public Vector2 Pivot { get; init; } = new(0.5f);
    public float PixelsPerUnit { get; init; } = 100;

    /// <summary>The edges that keep their size when the picture is drawn in nine slices.</summary>
    public Insets Border { get; init; }

    /// <summary>Reads an SVG picture; null if it is not one.</summary>
    public static Sprite? FromSvg(string svg, Insets border = default)
    {
        var drawing = SvgSource.Read(svg);
        return drawing is null ? null : new(drawing, Vector2.Zero, drawing.Size) { Border = border };
    }

    /// <summary>Renders the picture to a texture of its own.</summary>
    public Texture ToTexture(int width, int height)
    {
        var info = new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var surface = SKSurface.Create(info);
        surface.Canvas.Clear();
        Draw(surface.Canvas, new(0, 0, width, height), null);
        var texture = new Texture(width, height) { Name = Name };
        texture.Take(surface);
        return texture;
    }

    public override string ToString() => Name;

    /// <summary>Renders a vector drawing for a size in screen pixels, off the main thread.</summary>
    internal Task PaintFor(Vector2 pixels) =>
        source is SvgSource drawing && Size is { X: > 0, Y: > 0 }
            ? drawing.PaintLater(MathF.Max(pixels.X / Size.X, pixels.Y / Size.Y))
            : Task.CompletedTask;

    /// <summary>Draws the whole picture into the target rectangle.</summary>
    internal void Draw(SKCanvas canvas, SKRect target, SKPaint? paint)
    {
        if (Size.X <= 0 || Size.Y <= 0) return;
        Draw(canvas, new(0, 0, Size.X, Size.Y), target, MathF.Max(target.Width / Size.X, target.Height / Size.Y), paint);
    }

    /// <summary>Draws the corners at <paramref name="scale"/> and stretches the parts between them.</summary>
    internal void DrawSliced(SKCanvas canvas, SKRect target, float scale, SKPaint? paint)
    {
        using var _ = new HardEdges(paint);
        // If the target is smaller than the corners, they are compressed.
        var across = MathF.Min(1, target.Width / MathF.Max((Border.Left + Border.Right) * scale, 1e-3f));
        var along = MathF.Min(1, target.Height / MathF.Max((Border.Top + Border.Bottom) * scale, 1e-3f));
        ReadOnlySpan<float> fromX = [0, Border.Left, Size.X - Border.Right, Size.X];
        ReadOnlySpan<float> fromY = [0, Border.Top, Size.Y - Border.Bottom, Size.Y];
        ReadOnlySpan<float> toX = [target.Left, target.Left + Border.Left * scale * across, target.Right - Border.Right * scale * across,
            target.Right];
        ReadOnlySpan<float> toY = [target.Top, target.Top + Border.Top * scale * along, target.Bottom - Border.Bottom * scale * along,
            target.Bottom];
        for (var row = 0; row < 3; row++)
            for (var column = 0; column < 3; column++)
            {
                var from = new SKRect(fromX[column], fromY[row], fromX[column + 1], fromY[row + 1]);
                var to = new SKRect(toX[column], toY[row], toX[column + 1], toY[row + 1]);
                if (from.Width > 0 && from.Height > 0 && to.Width > 0 && to.Height > 0) Draw(canvas, from, to, scale, paint);
            }
    }

    /// <summary>Repeats the picture from the lower left corner.</summary>
    internal void DrawTiled(SKCanvas canvas, SKRect target, float scale, SKPaint? paint)
    {
        var tile = Size * scale;
        if (tile.X < 0.5f || tile.Y < 0.5f) return;
        using var _ = new HardEdges(paint);
        canvas.Save();
        canvas.ClipRect(target);
        for (var bottom = target.Bottom; bottom > target.Top; bottom -= tile.Y)
            for (var left = target.Left; left < target.Right; left += tile.X)
                Draw(canvas, new(0, 0, Size.X, Size.Y), new(left, bottom - tile.Y, left + tile.X, bottom), scale, paint);
        canvas.Restore();
    }

    /// <summary>
    /// Covers an area that has round corners. The photo is the colour of one shape: cutting it out of a tilted area would take a mask, for
    /// which the graphics driver needs much time and memory.
    /// </summary>
    internal void DrawPhoto(SKCanvas canvas, Vector2 area, float radius, SKPaint paint)
    {
        if (Size.X <= 0 || Size.Y <= 0) return;
        var scale = MathF.Max(area.X / Size.X, area.Y / Size.Y);
        if (source.ImageFor(scale * OnGlass(canvas)) is not { } image) return;
        var middle = new Vector2(low.X, source.Size.Y - low.Y - Size.Y) + Size / 2;
        using var colors = image.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, source.Sampling,
            SKMatrix.CreateScaleTranslation(scale * source.Size.X / image.Width, scale * source.Size.Y / image.Height,
                area.X / 2 - middle.X * scale, area.Y / 2 - middle.Y * scale));
        paint.Shader = colors;
        canvas.DrawRoundRect(0, 0, area.X, area.Y, radius, radius, paint);
        paint.Shader = null;
    }

    private static float OnGlass(SKCanvas canvas)
    {
        var matrix = canvas.TotalMatrix;
        return MathF.Sqrt(MathF.Abs(matrix.ScaleX * matrix.ScaleY - matrix.SkewX * matrix.SkewY));
    }

    /// <summary>Switches off smooth edges, because adjoining slices would show a seam.</summary>
    private readonly ref struct HardEdges
    {
        private readonly SKPaint? paint;

        public HardEdges(SKPaint? paint)
        {
            this.paint = paint;
            if (paint is not null) paint.IsAntialias = false;
        }

        public void Dispose()
        {
            if (paint is not null) paint.IsAntialias = true;
        }
    }

    /// <summary>Draws a part of the picture. Both rectangles count from the top left, as in Skia.</summary>
    private void Draw(SKCanvas canvas, SKRect from, SKRect to, float scale, SKPaint? paint)
    {
        if (source.ImageFor(scale * OnGlass(canvas)) is not { } image) return;
        var (high, wide) = (source.Size.Y - low.Y - Size.Y, low.X);
        var (x, y) = (image.Width / source.Size.X, image.Height / source.Size.Y);
        var part = new SKRect((from.Left + wide) * x, (from.Top + high) * y, (from.Right + wide) * x, (from.Bottom + high) * y);
        canvas.DrawImage(image, part, to, source.Sampling, paint);
    }
}

internal interface ISpriteSource
{
    Vector2 Size { get; }
    SKSamplingOptions Sampling { get; }

    /// <summary>
    /// Returns the whole source in the best version for <paramref name="scale"/>, the number of screen pixels per pixel of its own.
    /// </summary>
    SKImage? ImageFor(float scale);
}

internal sealed class TextureSource(AnyTexture texture) : ISpriteSource
{
    public Vector2 Size => texture.Size;
    public SKSamplingOptions Sampling => texture.Sampling;
    public SKImage? ImageFor(float scale) => texture.Image;
}
