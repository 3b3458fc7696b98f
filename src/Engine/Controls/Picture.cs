using System.Numerics;
using Engine.Layout;
using Engine.Machine;
using Engine.Objects;
using Engine.Pictures;
using SkiaSharp;

namespace Engine.Controls;

public enum PictureStyle
{
    Plain,
    /// <summary>The sprite's border keeps its size while the middle stretches.</summary>
    Sliced,
    Tiled,
    /// <summary>Only a part of the sprite is shown, for progress bars and rings.</summary>
    Filled,
    /// <summary>The sprite covers the rectangle, which cuts off what is too wide or too high, and has round corners.</summary>
    Photo,
}

public enum FillFrom { Left, Right, Bottom, Top, RingClockwise, RingCounterclockwise }

/// <summary>Shows a sprite in the tint's colour.</summary>
public sealed class Picture : Element, ISized
{
    [Designed] private Sprite? sprite;
    [Designed] private PictureStyle style;
    [Designed] private FillFrom fillFrom;
    [Designed] private float filled = 1, pixelsPerUnitFactor = 1, rounding;
    [Designed] private bool keepsAspect;
    private SKPath? slice;
    private (SKRect, float, FillFrom) sliceFor;

    public Sprite? Sprite
    {
        get => sprite;
        set
        {
            sprite = value;
            Changed();
        }
    }

    public PictureStyle Style { get => style; set => Set(ref style, value); }
    public FillFrom FillFrom { get => fillFrom; set => Set(ref fillFrom, value); }

    /// <summary>The visible part of a filled picture, from 0 to 1.</summary>
    public float Filled { get => filled; set => Set(ref filled, Math.Clamp(value, 0, 1)); }

    /// <summary>Divides the size of borders and tiles: higher numbers make them smaller.</summary>
    public float PixelsPerUnitFactor { get => pixelsPerUnitFactor; set => Set(ref pixelsPerUnitFactor, Math.Max(value, 0.01f)); }

    /// <summary>The radius of a photo's corners; half of the shorter side or more makes a circle or pill.</summary>
    public float Rounding { get => rounding; set => Set(ref rounding, value); }
    public bool KeepsAspect { get => keepsAspect; set => Set(ref keepsAspect, value); }

    private float Scale => 100 / (sprite!.PixelsPerUnit * pixelsPerUnitFactor);

    public SizeWish WishFor(Axis axis)
    {
        if (sprite is not { } shown) return SizeWish.None;
        var size = style is PictureStyle.Sliced or PictureStyle.Tiled
            ? new Vector2(shown.Border.Left + shown.Border.Right, shown.Border.Top + shown.Border.Bottom)
            : shown.Size;
        return new(0, (axis == Axis.Horizontal ? size.X : size.Y) * Scale, SizeWish.Unset);
    }

    /// <summary>
    /// Renders all vector drawings below an object at the size in which they will be shown, off the main thread. When the object is then
    /// shown for the first time, no frame has to wait for them.
    /// </summary>
    public static Task PaintBelow(SceneObject root)
    {
        if (!Window.IsOpen) return Task.CompletedTask;
        List<Task>? painting = null;
        foreach (var picture in root.AllBelow<Picture>(Inactive.Include))
            if (picture.PaintLater() is { IsCompleted: false } one) (painting ??= []).Add(one);
        return painting is null ? Task.CompletedTask : Task.WhenAll(painting);
    }

    protected internal override void Draw(SKCanvas canvas, Vector2 size, float opacity)
    {
        if (sprite is not { } shown)
        {
            if (Tint.A <= 0) return;
            if (style == PictureStyle.Photo) canvas.DrawRoundRect(0, 0, size.X, size.Y, rounding, rounding, Paints.Fill(Tint, opacity));
            else canvas.DrawRect(0, 0, size.X, size.Y, Paints.Fill(Tint, opacity));
            return;
        }
        var area = keepsAspect ? Fitting(shown.Size, size) : new(0, 0, size.X, size.Y);
        var paint = Paints.Picture(Tint, opacity);
        switch (style)
        {
            case PictureStyle.Photo: shown.DrawPhoto(canvas, size, rounding, paint); break;
            case PictureStyle.Plain: shown.Draw(canvas, area, paint); break;
            case PictureStyle.Sliced: shown.DrawSliced(canvas, area, Scale, paint); break;
            case PictureStyle.Tiled: shown.DrawTiled(canvas, area, Scale, paint); break;
            case PictureStyle.Filled when filled > 0:
                canvas.Save();
                Cut(canvas, area);
                shown.Draw(canvas, area, paint);
                canvas.Restore();
                break;
        }
    }

    /// <summary>Clips to a plain rectangle if there is no sprite.</summary>
    protected internal override bool Clip(SKCanvas canvas, Vector2 size)
    {
        if (sprite is not null) return false;
        canvas.ClipRect(new(0, 0, size.X, size.Y), SKClipOperation.Intersect, true);
        return true;
    }

    protected internal override bool Cut(SKCanvas canvas, Vector2 size)
    {
        if (style != PictureStyle.Plain || keepsAspect || sprite is not { } shown) return false;
        shown.Draw(canvas, new(0, 0, size.X, size.Y), Paints.Cut(Tint.A));
        return true;
    }

    protected override void Destroyed()
    {
        slice?.Dispose();
        slice = null;
    }

    private Task PaintLater()
    {
        if (sprite is not { } shown || style is PictureStyle.Sliced) return Task.CompletedTask;
        var (size, scale) = (style is PictureStyle.Tiled ? shown.Size * Scale : Rect.Size, ScaleWhenGrown(Rect));
        var area = keepsAspect ? Fitting(shown.Size, size) : new(0, 0, size.X, size.Y);
        return shown.PaintFor(new Vector2(area.Width * scale.X, area.Height * scale.Y) * Window.GlassPixels);
    }

    /// <summary>The scale on the glass once elements that still wait to pop up, at a scale of 0, have reached their full size.</summary>
    private static Vector2 ScaleWhenGrown(Place place)
    {
        var scale = Vector2.One;
        for (var at = place; at is not null; at = at.Parent)
            scale *= new Vector2(at.LocalScale.X == 0 ? 1 : at.LocalScale.X, at.LocalScale.Y == 0 ? 1 : at.LocalScale.Y);
        return Vector2.Abs(scale);
    }

    private static SKRect Fitting(Vector2 picture, Vector2 room)
    {
        var scale = MathF.Min(room.X / picture.X, room.Y / picture.Y);
        var (rest, size) = ((room - picture * scale) / 2, picture * scale);
        return new(rest.X, rest.Y, rest.X + size.X, rest.Y + size.Y);
    }

    private void Cut(SKCanvas canvas, SKRect area)
    {
        var (wide, high) = (area.Width * filled, area.Height * filled);
        switch (fillFrom)
        {
            case FillFrom.Left: canvas.ClipRect(area with { Right = area.Left + wide }, SKClipOperation.Intersect, true); return;
            case FillFrom.Right: canvas.ClipRect(area with { Left = area.Right - wide }, SKClipOperation.Intersect, true); return;
            case FillFrom.Bottom: canvas.ClipRect(area with { Top = area.Bottom - high }, SKClipOperation.Intersect, true); return;
            case FillFrom.Top: canvas.ClipRect(area with { Bottom = area.Top + high }, SKClipOperation.Intersect, true); return;
        }
        if (filled >= 1) return;
        if (slice is null || sliceFor != (area, filled, fillFrom)) MakeSlice(area);
        canvas.ClipPath(slice, SKClipOperation.Intersect, true);
    }

    /// <summary>Makes the slice of a ring: it begins at the top and extends beyond the corners.</summary>
    private void MakeSlice(SKRect area)
    {
        using var lines = new SKPathBuilder();
        lines.MoveTo(area.MidX, area.MidY);
        lines.ArcTo(SKRect.Inflate(area, area.Width, area.Height), -90, (fillFrom == FillFrom.RingClockwise ? 360 : -360) * filled, false);
        lines.Close();
        slice?.Dispose();
        slice = lines.Detach();
        sliceFor = (area, filled, fillFrom);
    }

    private void Changed()
    {
        if (Object is not null) Rect.MarkLayout();
        Redraw.Ask();
    }
}
