/*
 * Draws a panel in up to three layers, shadow, border and face, all derived from one immutable
 * options record. Every setter makes a changed copy and goes through the Options property, which
 * asks for a redraw. Draw, Covers and Clip share RadiusFor, so the touch area and the clipping
 * follow the same corners as the drawing. The three round rectangles are scratch objects that are
 * filled before each use and released in Destroyed.
 */
using System.Numerics;
using DesignSystem.Tokens;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using SkiaSharp;

namespace DesignSystem.Panels;

/// <summary>
/// The surface that all panels and buttons of the instruction view are made of: a rounded face, a border where the insets leave
/// room around it, and a solid shadow. The element's tint is ignored: all colours come from the options.
/// </summary>
public sealed class StylizedPanel : Element
{
    private const float DarkerPart = 0.8f;

    [Designed] private StylizedPanelOptions options = new StylizedPanelTessaroOptions().ToStylizedPanelOptions();
    private SKRoundRect? shade, whole, face;

    public StylizedPanelOptions Options
    {
        get => options;
        set
        {
            // Records compare by value, so setting equal options again costs no redraw.
            if (options == value) return;
            options = value;
            Redraw.Ask();
        }
    }

    public void SetOptions(StylizedPanelOptions options) => Options = options;
    public void SetOptions(StylizedPanelTessaroOptions options) => Options = options.ToStylizedPanelOptions();
    public void SetPrimaryColor(Color color) => Options = options with { PrimaryColor = color };
    public void SetSecondaryColor(Color color) => Options = options with { SecondaryColor = color };
    public void SetRounding(BorderRadius radius) => SetRounding(StylizedPanelOptions.RoundingOf(radius));

    /// <param name="rounding">Twice the corner radius.</param>
    public void SetRounding(float rounding) => Options = options with { Rounding = rounding };
    public void SetPadding(BorderWidthVector4 padding) => SetPadding(padding.ToInsets());
    public void SetPadding(Insets padding) => Options = options with { Padding = padding };
    public void SetShadowSize(ShadowSizeVector4 size) => SetShadowSize(size.ToInsets());
    public void SetShadowSize(Insets size) => Options = options with { ShadowSize = size };
    public void EnableShadow(bool enable) => Options = options with { ShadowEnabled = enable };

    protected override void Draw(SKCanvas canvas, Vector2 size, float opacity)
    {
        var (primary, padding, radius) = (options.PrimaryColor, options.Padding, RadiusFor(size));
        // A fully transparent primary colour hides the border and the shadow as well, whatever
        // their own colours are.
        if (primary.A <= 0) return;
        // The shadow needs an opaque primary colour; the element's opacity is not counted here, so
        // a panel that fades keeps its shadow.
        var hasShadow = options.ShadowEnabled && options.ShadowSize != default && primary.A >= 1;
        // Negative insets shrink the rectangle: 100 by 48 with a bottom padding of 6 leaves a face
        // from y 0 to 42.
        var area = Grown(size, new(-padding.Left, -padding.Bottom, -padding.Right, -padding.Top));
        var seesThrough = primary.A * opacity < 1;
        if (seesThrough)
        {
            // The area below the face is cut out, so that it does not show through a transparent face.
            (face ??= new()).SetRect(area, radius, radius);
            (whole ??= new()).SetRect(new(0, 0, size.X, size.Y), radius, radius);
            if (hasShadow)
            {
                (shade ??= new()).SetRect(Grown(size, options.ShadowSize), radius, radius);
                canvas.DrawRoundRectDifference(shade, whole, Paints.Fill(options.ShadowColor, opacity));
            }
            // The border takes on the face's alpha too, so both fade together.
            if (padding != default) canvas.DrawRoundRectDifference(whole, face, Paints.Fill(SecondaryColor, primary.A * opacity));
        }
        else
        {
            // Nothing shows through an opaque face, so the layers are simply painted over one
            // another, back to front.
            if (hasShadow) canvas.DrawRoundRect(Grown(size, options.ShadowSize), radius, radius, Paints.Fill(options.ShadowColor, 1));
            // A lip has the shape of the face, only lower: along the upper edge it would show as a dark line.
            var top = padding.Top == 0 ? padding.Bottom : 0;
            // With a bottom padding of 6 and none at the top, the lip runs from y 6 to 48 behind a
            // face from 0 to 42. With any top padding it starts at 0 and frames the face.
            if (padding != default)
                canvas.DrawRoundRect(new SKRect(0, top, size.X, size.Y), radius, radius, Paints.Fill(SecondaryColor, 1));
        }
        canvas.DrawRoundRect(area, radius, radius, Paints.Fill(primary, opacity));
    }

    protected override bool Covers(Vector2 point, Vector2 size)
    {
        var radius = RadiusFor(size);
        // Measures how far the point lies beyond the rectangle that is left after taking the
        // radius off each side. At 100 by 100 with radius 20, the point (5, 5) gives (15, 15); 450
        // is more than 400, so it is outside the corner.
        var beyond = Vector2.Max(Vector2.Abs(point - size / 2) - size / 2 + new Vector2(radius), Vector2.Zero);
        return beyond.LengthSquared() <= radius * radius;
    }

    protected override bool Clip(SKCanvas canvas, Vector2 size)
    {
        var radius = RadiusFor(size);
        (whole ??= new()).SetRect(new(0, 0, size.X, size.Y), radius, radius);
        // Clips to the whole panel, border included, and not just to the face.
        canvas.ClipRoundRect(whole, SKClipOperation.Intersect, true);
        return true;
    }

    protected override void Destroyed()
    {
        shade?.Dispose();
        whole?.Dispose();
        face?.Dispose();
        (shade, whole, face) = (null, null, null);
    }

    /// <summary>
    /// White means that no border colour was chosen, so a truly white border cannot be asked for.
    /// </summary>
    private Color SecondaryColor => Near.Equal(options.SecondaryColor, Color.White)
        ? options.PrimaryColor.AdjustBrightness(DarkerPart)
        : options.SecondaryColor;

    /// <summary>
    /// Rounding is twice the radius, so it is limited by the whole shorter side and then halved: 56
    /// on a 200 by 48 panel gives 24.
    /// </summary>
    private float RadiusFor(Vector2 size) => MathF.Min(options.Rounding, MathF.Min(size.X, size.Y)) / 2;

    private static SKRect Grown(Vector2 size, Insets by) => new(-by.Left, -by.Top, size.X + by.Right, size.Y + by.Bottom);
}
