using System.Numerics;
using Engine.Objects;
using SkiaSharp;

namespace Engine.Layout;

/// <summary>
/// Cuts everything below it to the shape of the element beside it, or to its rectangle where there is none. Switched
/// off, it cuts nothing.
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

    /// <summary>Over how many points the edge fades out; 0 cuts sharply.</summary>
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
        // Nothing outside will stay, so the layer need not be as large as the screen.
        canvas.ClipRect(SKRect.Inflate(new(0, 0, size.X, size.Y), softness, softness));
        canvas.SaveLayer();
    }

    internal void End(SKCanvas canvas, Element? shape, in SKMatrix matrix, Vector2 size)
    {
        if (cutsAtTheEnd)
        {
            // What was drawn since stays only where the shape is.
            canvas.SetMatrix(matrix);
            if (softness > 0 || shape is null || !shape.Cut(canvas, size)) CutByLayer(canvas, shape, size);
            canvas.Restore();
        }
        canvas.Restore();
    }

    /// <summary>A shape that leaves parts of its rectangle free must be drawn apart: what it does not touch has to go too.</summary>
    private void CutByLayer(SKCanvas canvas, Element? shape, Vector2 size)
    {
        canvas.SaveLayer(cut);
        if (softness > 0)
        {
            canvas.SaveLayer(soft ??= new() { ImageFilter = SKImageFilter.CreateBlur(softness / 4, softness / 4) });
            canvas.Translate(softness / 2, softness / 2);
            canvas.Scale(Math.Max(0, 1 - softness / size.X), Math.Max(0, 1 - softness / size.Y));
        }
        // An outline cuts whatever its colour; a picture only where there is something to be seen.
        if (shape is not null && !shape.Clip(canvas, size)) shape.Draw(canvas, size, 1);
        else canvas.DrawRect(0, 0, size.X, size.Y, Paints.Fill(Maths.Color.White, 1));
        if (softness > 0) canvas.Restore();
        canvas.Restore();
    }
}
