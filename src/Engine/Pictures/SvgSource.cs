using System.Numerics;
using Engine.Graphics;
using Engine.Objects;
using Engine.Time;
using SkiaSharp;
using Svg;
using Svg.Skia;

namespace Engine.Pictures;

/// <summary>
/// A vector drawing, rendered once for each size at which it is shown. While its size changes, the last rendering is scaled; a new one is
/// made off the main thread when the size no longer changes.
/// </summary>
internal sealed class SvgSource : ISpriteSource
{
    private const int LongestSide = 4096, MostPaintings = 8, FramesOfRest = 6;

    /// <summary>A rendering enlarged further than this shows flat colours instead of the drawing.</summary>
    private const float MostEnlarged = 4;

    private readonly SKPicture drawing;
    private readonly SKRect area;
    private readonly List<Painting> paintings = [];
    private bool isPainting;

    // Drawings may come from a server, so they may not load any files that they refer to.
    static SvgSource()
    {
        SvgDocument.DisableDtdProcessing = true;
        SvgDocument.ResolveExternalXmlEntites = SvgDocument.ResolveExternalElements = SvgDocument.ResolveExternalImages = ExternalType.None;
    }

    private SvgSource(SKPicture drawing, SKRect area) => (this.drawing, this.area) = (drawing, area);

    public Vector2 Size => new(area.Width, area.Height);

    /// <summary>
    /// Without mipmaps, although a rendering may be shown at a smaller size: making them takes longer than a frame, and a new rendering
    /// replaces this one before the difference is noticeable.
    /// </summary>
    public SKSamplingOptions Sampling => new(SKFilterMode.Linear);

    public static SvgSource? Read(string text)
    {
        using var svg = new SKSvg();
        try
        {
            if (svg.FromSvg(text) is { CullRect: { Width: > 0, Height: > 0 } area } picture) return new(Copy(picture, area), area);
        }
        catch (Exception error) when (error is System.Xml.XmlException or FormatException or ArgumentException or InvalidOperationException)
        {
            EngineLog.Warning($"A picture cannot be read: {error.Message}");
        }
        return null;
    }

    /// <summary>
    /// A picture goes with what has read it. That is not kept: it holds a thousand objects for each drawing, over which every collection of
    /// memory would take longer.
    /// </summary>
    private static SKPicture Copy(SKPicture picture, SKRect area)
    {
        using var recorder = new SKPictureRecorder();
        recorder.BeginRecording(area).DrawPicture(picture);
        return recorder.EndRecording();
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
        if (standIn is not null && exact?.Image is null) standIn.LastUsed = Clock.Frame; // keeps the rendering in use from being removed
        exact ??= Remember(scale, standIn);
        if (exact.LastUsed < Clock.Frame - 1) exact.AskedSince = Clock.Frame;
        exact.LastUsed = Clock.Frame;
        if (exact.Image is not null) return exact.Image;
        if (standIn is null || scale / standIn.Scale is < 0.4f or > 1.5f || Clock.Frame - exact.AskedSince >= FramesOfRest)
        {
            // a hand-driven frame is never late
            if (standIn is null || scale / standIn.Scale > MostEnlarged || Clock.IsHandDriven)
                return exact.Image = Paint(scale);
            if (!isPainting) PaintLater(scale).Unawaited();
        }
        Redraw.Ask(); // the next frames check whether the size has settled and the rendering is ready
        return standIn.Image;

        // Enlarging a rendering counts twice as bad as shrinking it.
        float Misfit(Painting painting) => painting.Scale > scale ? painting.Scale / scale : scale / painting.Scale * 2 - 1;
    }

    /// <summary>Renders the drawing off the main thread, so that it is ready when it is first shown.</summary>
    public async Task PaintLater(float scale)
    {
        scale = Limit(scale);
        if (paintings.Exists(painting => painting.Image is not null && IsSame(scale, painting.Scale))) return;
        using var work = RealWork.Begin();
        isPainting = true;
        SKImage image;
        try
        {
            image = await PictureWork.Run(() => Paint(scale));
            await Gpu.Bring(image);
        }
        finally { isPainting = false; }
        var painting = paintings.Find(painting => painting.Image is null && IsSame(scale, painting.Scale)) ?? Remember(scale, null);
        painting.Image ??= image;
        if (painting.Image != image) image.Dispose();
    }

    private float Limit(float scale) =>
        Math.Clamp(scale, 1 / MathF.Min(area.Width, area.Height), LongestSide / MathF.Max(area.Width, area.Height));

    private static bool IsSame(float scale, float other) => MathF.Abs(scale / other - 1) < 0.002f;

    /// <param name="needed">A rendering that must not be removed to make room.</param>
    private Painting Remember(float scale, Painting? needed)
    {
        if (paintings.Count >= MostPaintings)
        {
            // Renderings of sizes that were shown only in passing are removed first.
            var oldest = paintings.Where(painting => painting != needed)
                .MinBy(painting => (painting.Image is not null || painting.LastUsed >= Clock.Frame - 1, painting.LastUsed))!;
            oldest.Image?.Dispose();
            paintings.Remove(oldest);
        }
        var made = new Painting(scale, Clock.Frame);
        paintings.Add(made);
        return made;
    }

    private SKImage Paint(float scale)
    {
        var info = new SKImageInfo(Math.Max((int)MathF.Round(area.Width * scale), 1), Math.Max((int)MathF.Round(area.Height * scale), 1),
            SKColorType.Rgba8888, SKAlphaType.Premul);
        using var surface = SKSurface.Create(info);
        surface.Canvas.Clear();
        surface.Canvas.Scale(info.Width / area.Width, info.Height / area.Height);
        surface.Canvas.Translate(-area.Left, -area.Top);
        surface.Canvas.DrawPicture(drawing);
        return surface.Snapshot();
    }

    private sealed class Painting(float scale, long now)
    {
        public readonly float Scale = scale;

        /// <summary>The first frame of the uninterrupted series in which this size has been requested.</summary>
        public long AskedSince = now;
        public long LastUsed = now;
        public SKImage? Image;
    }
}
