using System.Numerics;
using App.Utility;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using SkiaSharp;

namespace App.Field.Biomes;

/// <summary>The curved left edge of a biome, drawn as a line and used as the shape to which the biome's pictures are clipped.</summary>
internal sealed class BiomeEdge : Element
{
    /// <summary>The depth of the curves.</summary>
    public const float Depth = 24;
    private const float LineWidth = 6;
    private SKPath? line, area;
    private Vector2 madeFor;

    /// <summary>Whether the edge is straight, as for the first biome, which begins at the edge of the screen.</summary>
    [field: Designed] public bool IsStraight { get; set; }

    protected override void Draw(SKCanvas canvas, Vector2 size, float opacity)
    {
        if (IsStraight) return;
        Make(size);
        canvas.DrawPath(line, Paints.Stroke(ColorLibrary.White.WithOpacity(0.7f), opacity, LineWidth));
    }

    protected override bool Clip(SKCanvas canvas, Vector2 size)
    {
        Make(size);
        if (IsStraight) canvas.ClipRect(new(0, 0, size.X, size.Y), SKClipOperation.Intersect, true);
        else canvas.ClipPath(area, SKClipOperation.Intersect, true);
        return true;
    }

    protected override void Destroyed()
    {
        line?.Dispose();
        area?.Dispose();
        (line, area, madeFor) = (null, null, default);
    }

    private void Make(Vector2 size)
    {
        if (line is not null && madeFor == size) return;
        Destroyed();
        madeFor = size;
        using var way = new SKPathBuilder();
        Wind();
        line = way.Detach();
        Wind();
        way.LineTo(size.X, size.Y);
        way.LineTo(size.X, 0);
        way.Close();
        area = way.Detach();

        void Wind()
        {
            way.MoveTo(Depth * 0.6f, 0);
            way.CubicTo(-Depth * 0.9f, size.Y * 0.24f, Depth * 2, size.Y * 0.52f, Depth * 0.4f, size.Y);
        }
    }
}
