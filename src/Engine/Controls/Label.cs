using System.Numerics;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using SkiaSharp;

namespace Engine.Controls;

/// <summary>The horizontal alignment of a text.</summary>
public enum TextAlign { Left, Centre, Right }

public enum TextStand
{
    Top, Middle, Bottom,

    /// <summary>Centres the capital letters, not the whole lines.</summary>
    Capitals,
}

/// <summary>
/// Shows a text in the tint's colour. It is laid out only when the text or its size changes, so an unchanged label costs only its drawing.
/// </summary>
public sealed class Label : Element, ISized
{
    [Designed] private string text = "";
    [Designed] private bool isMarkup;
    [Designed] private Font font = Font.Standard;
    [Designed] private float size = 20, smallestSize;
    [Designed] private int weight = 500;
    [Designed] private bool wraps = true, endsInDots;
    [Designed] private TextAlign align;
    [Designed] private TextStand stand = TextStand.Middle;
    [Designed] private float lineSpacing = 1;

    private IReadOnlyList<TextPiece>? pieces;
    private TextLayout? unbroken;
    private TextLayout? broken;
    private float brokenAt, brokenSize;
    private float shownSize;
    private bool isCut;
    private Vector2 shownFor;
    private int fontVersion;

    public Label() => Tint = Look.Now.Ink;

    /// <summary>The text, shown literally. Use it for texts from users and servers.</summary>
    public string Text { get => text; set => SetText(value, asMarkup: false); }

    /// <summary>
    /// The text with &lt;b&gt;, &lt;br&gt;, &lt;color=#RRGGBBAA&gt; or a colour's name, and &lt;link=id&gt;.
    /// </summary>
    public string Markup { get => text; set => SetText(value, asMarkup: true); }

    public Font Font { get => font; set => Set(ref font, value); }

    /// <summary>The font size in points; with a <see cref="SmallestSize"/> the largest one.</summary>
    public float Size { get => size; set => Set(ref size, value); }

    /// <summary>The size down to which the text shrinks until it fits; 0 keeps the size fixed.</summary>
    public float SmallestSize { get => smallestSize; set => Set(ref smallestSize, value); }

    /// <summary>The weight of the font: 500 is the house's regular weight, 700 its bold.</summary>
    public int Weight { get => weight; set => Set(ref weight, value); }
    public bool Wraps { get => wraps; set => Set(ref wraps, value); }

    /// <summary>
    /// Whether a single line that is too long even in the <see cref="SmallestSize"/> ends in an ellipsis. For texts that users write.
    /// </summary>
    public bool EndsInDots { get => endsInDots; set => Set(ref endsInDots, value); }

    /// <summary>The distance between lines; 1 is the font's own.</summary>
    public float LineSpacing { get => lineSpacing; set => Set(ref lineSpacing, value); }

    public TextAlign Align { get => align; set => Set(ref align, value); }
    public TextStand Stand { get => stand; set => Set(ref stand, value); }

    /// <summary>The font size in use, between <see cref="SmallestSize"/> and <see cref="Size"/>.</summary>
    public float ShownSize
    {
        get
        {
            Fitted(Rect.Size);
            return shownSize;
        }
    }

    /// <summary>The width of the longest line.</summary>
    public float DrawnWidth => Fitted(Rect.Size).Width;
    public int LineCount => Fitted(Rect.Size).LineCount;

    /// <summary>Whether the whole text fits into the rectangle.</summary>
    public bool Fits => IsWithin(Fitted(Rect.Size), Rect.Size);

    /// <summary>Returns the size that a text would take up in this look, on one line or wrapped at a width.</summary>
    public Vector2 PreferredSize(string text, float width = float.PositiveInfinity)
    {
        using var layout = new TextLayout([new(text)], Setting(size), float.IsPositiveInfinity(width) ? null : width);
        return new(RoundUp(layout.Width), RoundUp(layout.Height));
    }

    /// <summary>Returns the id of the link at a point in the world; null if there is none.</summary>
    public string? LinkAt(Vector2 pixel)
    {
        var (local, room) = (Rect.PointToLocal(new(pixel, 0)), Rect.Size);
        var layout = Fitted(room);
        return layout.LinkAt(local.X - Rect.Min.X, Rect.Max.Y - local.Y - Top(layout, room), room.X, (int)align / 2f);
    }

    public SizeWish WishFor(Axis axis)
    {
        var natural = Unbroken();
        if (axis == Axis.Horizontal) return new(0, RoundUp(natural.Width), SizeWish.Unset);
        var height = RoundUp(smallestSize > 0 ? Fitted(Rect.Size with { Y = float.PositiveInfinity }).Height : At(size, Rect.Width).Height);
        return new(SizeWish.Unset, height, SizeWish.Unset);
    }

    protected internal override void Draw(SKCanvas canvas, Vector2 size, float opacity)
    {
        if (text.Length == 0) return;
        var layout = Fitted(size);
        layout.Draw(canvas, 0, Top(layout, size), size.X, (int)align / 2f, Tint, opacity);
    }

    protected override void Destroyed() => Forget();

    internal TextLayout Layout => Fitted(Rect.Size);

    private float Top(TextLayout layout, Vector2 room) => stand switch
    {
        TextStand.Top => 0,
        TextStand.Middle => (room.Y - layout.Height) / 2,
        TextStand.Bottom => room.Y - layout.Height,
        _ => (room.Y - (layout.Height - layout.LineHeight + layout.CapitalHeight)) / 2 - (layout.Ascent - layout.CapitalHeight),
    };

    /// <summary>Returns the layout for an available size: in the largest font size at which it fits.</summary>
    private TextLayout Fitted(Vector2 room)
    {
        if (fontVersion != Font.Version) Forget();
        if (smallestSize <= 0 || smallestSize >= size) return At(shownSize = size, room.X);
        if (shownSize > 0 && shownFor == room) return At(shownSize, room.X);
        (shownFor, isCut) = (room, false);
        var (low, high) = (smallestSize, size);
        if (IsWithin(At(high, room.X), room)) return At(shownSize = high, room.X);
        while (high - low > 0.5f)
        {
            var middle = (low + high) / 2;
            if (IsWithin(At(middle, room.X), room)) low = middle;
            else high = middle;
        }
        isCut = endsInDots && !wraps && At(low, room.X).Width > room.X;
        return At(shownSize = low, room.X);
    }

    /// <summary>
    /// Wraps only if the width is smaller than the text's, so that most changes of the rectangle leave the layout as it is.
    /// </summary>
    private TextLayout At(float size, float width)
    {
        var natural = Unbroken();
        var isNatural = size == this.size;
        if (isNatural && (!wraps || natural.Width <= width)) return natural;
        if (!wraps && !isCut) width = float.PositiveInfinity;
        if (broken is not null && brokenAt == width && brokenSize == size) return broken;
        broken?.Dispose();
        (brokenAt, brokenSize) = (width, size);
        return broken = new(Pieces, Setting(size) with { MostLines = isCut ? 1 : null },
            float.IsPositiveInfinity(width) ? null : Math.Max(1, width));
    }

    private TextLayout Unbroken()
    {
        if (fontVersion != Font.Version) Forget();
        return unbroken ??= new(Pieces, Setting(size), null);
    }

    private IReadOnlyList<TextPiece> Pieces => pieces ??= isMarkup ? Controls.Markup.Read(text) : [new(text)];
    private TextSetting Setting(float size) => new(font, size, weight, lineSpacing, HasEvenLines: align == TextAlign.Centre);

    private static bool IsWithin(TextLayout layout, Vector2 room) => layout.Width <= room.X + 0.01f && layout.Height <= room.Y + 0.01f;
    private static float RoundUp(float length) => MathF.Ceiling(length - 0.001f);

    private void SetText(string? value, bool asMarkup)
    {
        value ??= "";
        if (text == value && isMarkup == asMarkup) return;
        (text, isMarkup) = (value, asMarkup);
        SettingChanged();
    }

    protected override void SettingChanged()
    {
        Forget();
        if (Object is not null) Rect.MarkLayout();
    }

    private void Forget()
    {
        unbroken?.Dispose();
        broken?.Dispose();
        unbroken = null;
        broken = null;
        pieces = null;
        shownSize = 0;
        fontVersion = Font.Version;
    }
}
