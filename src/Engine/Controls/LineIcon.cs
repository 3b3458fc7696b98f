using System.Numerics;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using SkiaSharp;

namespace Engine.Controls;

/// <summary>A line drawing in the house's icon style: a path on a grid of 48, with round ends, in the tint's colour.</summary>
public sealed class LineIcon : Element, ISized
{
    public const string Check = "M10 25 L20 35 L38 14", Down = "M12 18 L24 30 L36 18", Cross = "M12 12 L36 36 M36 12 L12 36",
        Back = "M42 24 H7 M20 10 L6 24 L20 38", Plus = "M24 8 V40 M8 24 H40", Play = "M14 8 L38 24 L14 40 Z";

    private const float Grid = 48;

    [Designed] private string path = "";
    [Designed] private float size = 32, width = 4;
    private SKPath? lines;
    private SKPaint? pen;

    public LineIcon() => Tint = Look.Now.Ink;

    /// <summary>The line as SVG path data.</summary>
    public string Path
    {
        get => path;
        set
        {
            path = value;
            lines?.Dispose();
            lines = null;
            Redraw.Ask();
        }
    }

    /// <summary>The icon's preferred width and height in a layout group.</summary>
    public float Size
    {
        get => size;
        set
        {
            size = value;
            if (Object is not null) Rect.MarkLayout();
        }
    }

    /// <summary>The line's width, in units of the grid.</summary>
    public float Width
    {
        get => width;
        set
        {
            width = value;
            if (pen is not null) pen.StrokeWidth = width;
            Redraw.Ask();
        }
    }

    public SizeWish WishFor(Axis axis) => new(size, size, SizeWish.Unset);

    protected internal override void Draw(SKCanvas canvas, Vector2 size, float opacity)
    {
        lines ??= SKPath.ParseSvgPathData(path) ?? new();
        pen ??= new()
        {
            IsAntialias = true,
            IsStroke = true,
            StrokeWidth = width,
            StrokeCap = SKStrokeCap.Round,
            StrokeJoin = SKStrokeJoin.Round,
        };
        pen.Color = Paints.ToSkia(Tint, opacity);
        var scale = Math.Min(size.X, size.Y) / Grid;
        canvas.Translate((size.X - Grid * scale) / 2, (size.Y - Grid * scale) / 2);
        canvas.Scale(scale);
        canvas.DrawPath(lines, pen);
    }

    protected override void Destroyed()
    {
        lines?.Dispose();
        pen?.Dispose();
        (lines, pen) = (null, null);
    }
}
