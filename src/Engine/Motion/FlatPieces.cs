/*
 * Draws the live pieces of a Particles component as part of the user interface. Particles sets
 * Source when it is created on a rectangle without a mesh. Draw reads the pieces afresh each time
 * and places each on the canvas, as a picture or as a rounded rectangle. Only the colour filters
 * for pictures outlast a call: Draw fills them on demand, and DropFilters disposes them when the
 * colours change or the element is destroyed.
 */
using System.Numerics;
using Engine.Layout;
using Engine.Maths;
using SkiaSharp;

namespace Engine.Motion;

/// <summary>Draws particles as pictures or small rectangles of the user interface.</summary>
internal sealed class FlatPieces : Element
{
    private readonly SKColorFilter?[] filters = new SKColorFilter?[Particles.ColorCount];
    private (Gradient Colors, Color Tint) filtersFor;

    public Particles? Source;

    public FlatPieces() => CatchesTouches = false;

    protected override void Destroyed() => DropFilters();

    protected internal override void Draw(SKCanvas canvas, Vector2 size, float opacity)
    {
        if (Source is null || Source.Count == 0) return;
        // A filter has the gradient's colour and the tint baked in, so a change of either makes
        // the whole set stale.
        if (filtersFor != (Source.Colors, Tint)) DropFilters();
        using var paint = new SKPaint { IsAntialias = true };
        // The positions of the particles are relative to the pivot, with y pointing up.
        var origin = new Vector2(size.X * Rect.Pivot.X, size.Y * (1 - Rect.Pivot.Y));
        foreach (ref readonly var piece in Source.Pieces)
        {
            // Full opacity until a quarter of the life is left: with Life 2 and Left 0.25 this
            // gives 0.5.
            var fading = MathF.Min(1, piece.Left / piece.Life * 4) * opacity;
            canvas.Save();
            canvas.Translate(origin.X + piece.At.X, origin.Y - piece.At.Y);
            canvas.RotateDegrees(-piece.Angle);
            // The piece also turns in depth, which makes it look flatter.
            if (Source.TurnsOver) canvas.Scale(1, MathF.Cos(piece.Angle * 1.7f * Turn.ToRadians));
            var half = piece.Size / 2;
            if (piece.Picture is { } picture)
            {
                // The longer side becomes piece.Size: a 200 by 100 picture at size 12 is drawn 12
                // by 6.
                var longer = MathF.Max(picture.Size.X, picture.Size.Y);
                var (across, along) = (half * picture.Size.X / longer, half * picture.Size.Y / longer);
                paint.Color = SKColors.White.WithAlpha((byte)(fading * 255));
                // The filter is made with opacity 1 because fading is in the paint's alpha;
                // otherwise it could not be shared by pieces of different age.
                paint.ColorFilter = filters[piece.Color] ??= SKColorFilter.CreateBlendMode(ColorAt(piece.Color, 1), SKBlendMode.Modulate);
                picture.Draw(canvas, new(-across, -along, across, along), paint);
            }
            else
            {
                paint.Color = ColorAt(piece.Color, fading);
                canvas.DrawRoundRect(-half, -half * 0.5f, piece.Size, half, half * 0.2f, half * 0.2f, paint);
            }
            canvas.Restore();
        }
    }

    private SKColor ColorAt(int index, float opacity)
    {
        var color = Source!.ColorAt(index) * Tint;
        return new((byte)(color.R * 255), (byte)(color.G * 255), (byte)(color.B * 255), (byte)(color.A * opacity * 255));
    }

    private void DropFilters()
    {
        foreach (var filter in filters) filter?.Dispose();
        Array.Clear(filters);
        if (Source is not null) filtersFor = (Source.Colors, Tint);
    }
}
