using System.Numerics;
using Engine.Devices;
using Engine.Objects;
using Engine.Time;
using SkiaSharp;
using Svg;
using Svg.Skia;

namespace Engine.Pictures;

/// <summary>
/// A vector drawing, painted once for each size at which it is shown. While it grows or shrinks the last painting is
/// stretched; it is painted anew, beside the main thread, when it has come to rest.
/// </summary>
internal sealed class SvgSource : ISpriteSource
{
    private const int LongestSide = 4096, MostPaintings = 8, FramesOfRest = 6;

    private readonly SKSvg svg;
    private readonly SKRect area;
    private readonly List<Painting> paintings = [];
    private bool isPainting;

    // Drawings may come from a server: they show what they hold, and read nothing that they name.
    static SvgSource()
    {
        SvgDocument.DisableDtdProcessing = true;
        SvgDocument.ResolveExternalXmlEntites = SvgDocument.ResolveExternalElements = SvgDocument.ResolveExternalImages = ExternalType.None;
    }

    private SvgSource(SKSvg svg, SKRect area) => (this.svg, this.area) = (svg, area);

    public Vector2 Size => new(area.Width, area.Height);

    /// <summary>
    /// Without smaller copies, although a painting may stand in for a smaller one: making them takes longer than a frame, and
    /// before anybody sees the difference another is painted.
    /// </summary>
    public SKSamplingOptions Sampling => new(SKFilterMode.Linear);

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
        scale = Limit(scale);
        Painting? exact = null, standIn = null;
        foreach (var painting in paintings)
        {
            if (IsSame(scale, painting.Scale)) exact = exact?.Image is null ? painting : exact;
            else if (painting.Image is not null && (standIn is null || Misfit(painting) < Misfit(standIn))) standIn = painting;
        }
        if (standIn is not null && exact?.Image is null) standIn.LastUsed = Clock.Frame; // nothing may push it out
        exact ??= Remember(scale, standIn);
        if (exact.LastUsed < Clock.Frame - 1) exact.AskedSince = Clock.Frame;
        exact.LastUsed = Clock.Frame;
        if (exact.Image is not null) return exact.Image;
        if (standIn is null || scale / standIn.Scale is < 0.4f or > 1.5f || Clock.Frame - exact.AskedSince >= FramesOfRest)
        {
            if (standIn is null || Clock.IsHandDriven) return exact.Image = Paint(svg.Picture!, scale); // by hand no frame is late
            if (!isPainting) PaintLater(scale).Unawaited();
        }
        Redraw.Ask(); // the next pictures tell whether it has come to rest, and whether it is painted
        return standIn.Image;

        // Twice as bad if it must grow.
        float Misfit(Painting painting) => painting.Scale > scale ? painting.Scale / scale : scale / painting.Scale * 2 - 1;
    }

    /// <summary>Paints it beside the main thread, so that it is there when it is first shown.</summary>
    public async Task PaintLater(float scale)
    {
        scale = Limit(scale);
        if (paintings.Exists(painting => painting.Image is not null && IsSame(scale, painting.Scale))) return;
        using var work = RealWork.Begin();
        var picture = svg.Picture!;
        isPainting = true;
        SKImage image;
        try { image = await PictureWork.Run(() => Paint(picture, scale)); }
        finally { isPainting = false; }
        var painting = paintings.Find(painting => painting.Image is null && IsSame(scale, painting.Scale)) ?? Remember(scale, null);
        if (painting.Image is null) Gpu.Bring(painting.Image = image);
        else image.Dispose();
    }

    private float Limit(float scale) => Math.Clamp(scale, 1 / MathF.Min(area.Width, area.Height), LongestSide / MathF.Max(area.Width, area.Height));

    private static bool IsSame(float scale, float other) => MathF.Abs(scale / other - 1) < 0.002f;

    /// <param name="needed">Must not go for it.</param>
    private Painting Remember(float scale, Painting? needed)
    {
        if (paintings.Count >= MostPaintings)
        {
            // Sizes through which it has only passed go first.
            var oldest = paintings.Where(painting => painting != needed).MinBy(painting => (painting.Image is not null || painting.LastUsed >= Clock.Frame - 1, painting.LastUsed))!;
            oldest.Image?.Dispose();
            paintings.Remove(oldest);
        }
        var made = new Painting(scale, Clock.Frame);
        paintings.Add(made);
        return made;
    }

    private SKImage Paint(SKPicture picture, float scale)
    {
        var info = new SKImageInfo(Math.Max((int)MathF.Round(area.Width * scale), 1), Math.Max((int)MathF.Round(area.Height * scale), 1), SKColorType.Rgba8888, SKAlphaType.Premul);
        using var surface = SKSurface.Create(info);
        surface.Canvas.Clear();
        surface.Canvas.Scale(info.Width / area.Width, info.Height / area.Height);
        surface.Canvas.Translate(-area.Left, -area.Top);
        surface.Canvas.DrawPicture(picture);
        return surface.Snapshot();
    }

    private sealed class Painting(float scale, long now)
    {
        public readonly float Scale = scale;

        /// <summary>From this frame on it was asked for in every one.</summary>
        public long AskedSince = now;
        public long LastUsed = now;
        public SKImage? Image;
    }
}
