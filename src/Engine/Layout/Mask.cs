using System.Numerics;
using Engine.Objects;
using Engine.Pictures;
using SkiaSharp;

namespace Engine.Layout;

/// <summary>
/// Clips everything below it to the shape of the element on the same object, or to its rectangle if there is none. Switched off, it clips
/// nothing.
/// </summary>
public sealed class Mask : Component
{
    private static readonly SKPaint cut = new() { BlendMode = SKBlendMode.DstIn };

    [Designed] private bool showsPicture = true;
    [Designed] private float softness;
    private SKPaint? soft;
    private bool cutsAtTheEnd;

    /// <summary>Whether the element that gives the shape is itself drawn.</summary>
    public bool ShowsPicture
    {
        get => showsPicture;
        set
        {
            showsPicture = value;
            Redraw.AskInNewOrder();
        }
    }

    /// <summary>The width in points over which the edge fades out; 0 clips sharply.</summary>
    public float Softness
    {
        get => softness;
        set
        {
            softness = value;
            soft?.Dispose();
            soft = null;
            Redraw.Ask();
        }
    }

    protected override void Destroyed()
    {
        soft?.Dispose();
        soft = null;
    }

    internal void Begin(SKCanvas canvas, Element? shape, Vector2 size)
    {
        canvas.Save();
        cutsAtTheEnd = softness > 0;
        if (!cutsAtTheEnd && shape is null) canvas.ClipRect(new(0, 0, size.X, size.Y), SKClipOperation.Intersect, true);
        else if (!cutsAtTheEnd) cutsAtTheEnd = !shape!.Clip(canvas, size);
        if (!cutsAtTheEnd) return;
        // Nothing outside the shape stays visible, so the layer need not be as large as the screen.
        canvas.ClipRect(SKRect.Inflate(new(0, 0, size.X, size.Y), softness, softness));
        canvas.SaveLayer();
    }

    internal void End(SKCanvas canvas, Element? shape, in SKMatrix matrix, Vector2 size)
    {
        if (cutsAtTheEnd)
        {
            // Keeps only those parts of the content that the shape covers.
            canvas.SetMatrix(matrix);
            if (softness > 0 || shape is null || !shape.Cut(canvas, size)) CutByLayer(canvas, shape, size);
            canvas.Restore();
        }
        canvas.Restore();
    }

    /// <summary>
    /// Clips with a layer. A shape that leaves parts of its rectangle free must be drawn into a layer of its own, because the content must
    /// also be erased where the shape draws nothing.
    /// </summary>
    private void CutByLayer(SKCanvas canvas, Element? shape, Vector2 size)
    {
        canvas.SaveLayer(cut);
        if (softness > 0)
        {
            canvas.SaveLayer(soft ??= new() { ImageFilter = SKImageFilter.CreateBlur(softness / 4, softness / 4) });
            canvas.Translate(softness / 2, softness / 2);
            canvas.Scale(Math.Max(0, 1 - softness / size.X), Math.Max(0, 1 - softness / size.Y));
        }
        // A shape with an outline clips whatever its colour; a picture only keeps what lies under its visible pixels.
        if (shape is not null && !shape.Clip(canvas, size)) shape.Draw(canvas, size, 1);
        else canvas.DrawRect(0, 0, size.X, size.Y, Paints.Fill(Maths.Color.White, 1));
        if (softness > 0) canvas.Restore();
        canvas.Restore();
    }
}
