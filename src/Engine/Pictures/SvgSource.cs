using System.Numerics;
using Engine.Objects;
using Engine.Time;
using SkiaSharp;
using Svg.Skia;

namespace Engine.Pictures;

/// <summary>
/// A vector drawing, painted once for each size at which it is shown. While it grows or shrinks the last painting is
/// stretched; it is painted anew when it stands still.
/// </summary>
internal sealed class SvgSource : ISpriteSource
{
    private const int LongestSide = 4096, MostPaintings = 8;

    private readonly SKSvg svg;
    private readonly SKRect area;
    private readonly List<Painting> paintings = [];

    private SvgSource(SKSvg svg, SKRect area) => (this.svg, this.area) = (svg, area);

    public Vector2 Size => new(area.Width, area.Height);
    public SKSamplingOptions Sampling => new(SKFilterMode.Linear, SKMipmapMode.Linear);

    public static SvgSource? Read(string text)
    {
        var svg = new SKSvg();
        try
        {
            if (svg.FromSvg(text) is { } picture && picture.CullRect is { Width: > 0, Height: > 0 } area) return new(svg, area);
        }
        catch (Exception error) when (error is System.Xml.XmlException or FormatException or ArgumentException or InvalidOperationException)
        {
            EngineLog.Warning($"A picture cannot be read: {error.Message}");
        }
        svg.Dispose();
        return null;
    }

    public SKImage? ImageFor(float scale)
    {
        scale = Math.Clamp(scale, 1 / MathF.Min(area.Width, area.Height), LongestSide / MathF.Max(area.Width, area.Height));
        Painting? exact = null, near = null;
        foreach (var painting in paintings)
        {
            var ratio = scale / painting.Scale;
            if (MathF.Abs(ratio - 1) < 0.002f) exact = painting;
            else if (painting.Image is not null && ratio is > 0.4f and < 1.5f) near = painting;
        }
        exact ??= Remember(scale);
        exact.LastUsed = Clock.Frame;
        if (exact.Image is not null) return exact.Image;
        if (near is null || Clock.Frame > exact.FirstAsked) return exact.Image = Paint(scale);
        Redraw.Ask(); // the next picture tells whether it has come to rest
        near.LastUsed = Clock.Frame;
        return near.Image;
    }

    private Painting Remember(float scale)
    {
        if (paintings.Count >= MostPaintings)
        {
            var oldest = paintings.MinBy(painting => painting.LastUsed)!;
            oldest.Image?.Dispose();
            paintings.Remove(oldest);
        }
        var made = new Painting(scale, Clock.Frame);
        paintings.Add(made);
        return made;
    }

    private SKImage Paint(float scale)
    {
        var info = new SKImageInfo(Math.Max((int)MathF.Round(area.Width * scale), 1), Math.Max((int)MathF.Round(area.Height * scale), 1), SKColorType.Rgba8888, SKAlphaType.Premul);
        using var surface = SKSurface.Create(info);
        surface.Canvas.Clear();
        surface.Canvas.Scale(info.Width / area.Width, info.Height / area.Height);
        surface.Canvas.Translate(-area.Left, -area.Top);
        surface.Canvas.DrawPicture(svg.Picture);
        return surface.Snapshot();
    }

    private sealed class Painting(float scale, long firstAsked)
    {
        public readonly float Scale = scale;
        public readonly long FirstAsked = firstAsked;
        public long LastUsed;
        public SKImage? Image;
    }
}
