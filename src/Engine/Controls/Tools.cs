using System.Numerics;
using Engine.Devices;
using Engine.Input;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using SkiaSharp;

namespace Engine.Controls;

/// <summary>A rectangle measured from the top left, with y pointing down.</summary>
public readonly record struct ToolArea(float Left, float Top, float Width, float Height)
{
    public float Right => Left + Width;
    public float Bottom => Top + Height;
    public bool Contains(Vector2 point) => point.X >= Left && point.X < Right && point.Y >= Top && point.Y < Bottom;
}

/// <summary>
/// Immediate-mode controls for developers: a component declares them anew in every frame, from top to bottom, and each call returns at once
/// whether the control was used. Measured in points, unless <see cref="Screen"/> says otherwise.
/// </summary>
public sealed class Tools
{
    private const float Gap = 4;

    private readonly record struct Stroke(ToolArea Area, Color Color, TextLayout? Text, ToolArea Clip, Vector2 Scale);
    private readonly record struct Block(ToolArea Area, bool IsRow, Vector2 At, float RowHeight, ToolArea Clip, float Scrolled);

    private readonly Dictionary<(string, float, float), (TextLayout Layout, long Frame)> texts = [];
    private readonly Dictionary<int, float> scrolledHeights = [];
    private readonly Stack<Block> blocks = new();
    private List<Stroke> strokes = [];
    private List<Stroke> drawn = [];
    private readonly List<ToolArea> solid = [];
    private Block block;
    private Vector2 screen;
    private Vector2? pressed, clicked;
    private Vector2 pointer, moved;
    private float wheel;
    private bool isReleased;
    private int scrolls, windowHeld;

    internal Tools() { }

    /// <summary>Calls <paramref name="draw"/> in every frame while the component is switched on. One call lasts for good.</summary>
    public static void Show(Component owner, Action<Tools> draw) => ToolsView.Add(owner, draw);

    /// <summary>The size that the whole screen counts as; the following controls are scaled to it.</summary>
    public Vector2 Screen
    {
        get => screen;
        set
        {
            screen = value;
            block = new(new(0, 0, value.X, value.Y), false, Vector2.Zero, 0, new(0, 0, value.X, value.Y), 0);
        }
    }

    public float TextSize { get; set; }
    public Color Tint { get; set; }

    private Vector2 Scale => Device.Pixels / screen;

    /// <summary>Places the following controls in an area until <see cref="End"/>.</summary>
    public void Area(ToolArea area) => Open(area, isRow: false);

    /// <summary>Places the following controls side by side until <see cref="End"/>.</summary>
    public void Row() => Open(new(block.At.X, block.At.Y, Free, float.MaxValue), isRow: true);

    public void End()
    {
        var inner = block;
        block = blocks.Pop();
        if (inner.IsRow) Take(inner.Area.Width, inner.RowHeight);
    }

    /// <summary>
    /// Places the following controls in a scrolling list until <see cref="End"/>. Pass the returned position to the call in the next frame.
    /// </summary>
    public float Scroll(float position, float width, float height)
    {
        var area = Take(Math.Min(width, Free), height);
        var index = scrolls++;
        solid.Add(ToScreen(area));
        if (area.Contains(pointer)) position += (pressed is { } start && area.Contains(start) ? -moved.Y : 0) - wheel * 60;
        position = Math.Clamp(position, 0, Math.Max(0, scrolledHeights.GetValueOrDefault(index) - height));
        blocks.Push(block);
        block = new(area, false, new(area.Left, area.Top - position), 0, Within(area, block.Clip), position);
        return position;
    }

    public void EndScroll()
    {
        scrolledHeights[scrolls - 1] = block.At.Y + block.Scrolled - block.Area.Top;
        block = blocks.Pop();
    }

    /// <summary>
    /// Places the following controls in a window with a title, by which it can be moved, until <see cref="End"/>. Pass the returned area to
    /// the call in the next frame.
    /// </summary>
    public ToolArea Window(int id, ToolArea area, string title)
    {
        var bar = new ToolArea(area.Left, area.Top, area.Width, TextSize * 1.6f);
        if (pressed is null) windowHeld = 0;
        else if (windowHeld == 0 && bar.Contains(pressed.Value)) windowHeld = id;
        if (windowHeld == id) area = area with { Left = area.Left + moved.X, Top = area.Top + moved.Y };
        solid.Add(ToScreen(area));
        Draw(area, Look.Now.Night.WithOpacity(0.85f));
        Draw(bar with { Left = area.Left, Top = area.Top }, Look.Now.AccentLip);
        Write(title, bar with { Left = area.Left + 8, Top = area.Top }, Color.White);
        Area(new(area.Left + 8, area.Top + bar.Height + Gap, area.Width - 16, area.Height - bar.Height - Gap));
        return area;
    }

    /// <summary>Returns true in the frame in which the button is clicked.</summary>
    public bool Button(string text, float width = 0)
    {
        var area = Take(Width(text, width, 24), TextSize * 1.8f);
        var isUsed = Use(area);
        var isHeld = pressed is { } start && area.Contains(start) && area.Contains(pointer);
        Draw(area, isHeld ? Look.Now.AccentLip : Look.Now.Accent);
        var place = Layout(text, 0) is var layout && layout.Width < area.Width
            ? area.Left + (area.Width - layout.Width) / 2
            : area.Left + 4;
        Write(text, area with { Left = place }, Color.White);
        return isUsed;
    }

    /// <summary>Returns the toggle's state after this frame.</summary>
    public bool Toggle(bool on, string text, float width = 0)
    {
        var area = Take(Width(text, width, TextSize + 16), TextSize * 1.6f);
        if (Use(area)) on = !on;
        var box = new ToolArea(area.Left, area.Top + (area.Height - TextSize) / 2, TextSize, TextSize);
        Draw(box, Color.White);
        if (on) Draw(new(box.Left + 3, box.Top + 3, box.Width - 6, box.Height - 6), Look.Now.Accent);
        Write(text, area with { Left = box.Right + 6 }, Tint);
        return on;
    }

    public void Label(string text, float width = 0)
    {
        var wished = width > 0 ? width : block.IsRow ? Layout(text, 0).Width : Free;
        var layout = Layout(text, wished + 0.5f);
        Write(text, Take(wished, layout.Height), Tint, wished + 0.5f);
    }

    public void Space(float length) => Take(block.IsRow ? length : 0, block.IsRow ? 0 : length);

    private float Free => block.Area.Right - block.At.X;

    internal void Begin()
    {
        (strokes, drawn) = (drawn, strokes);
        strokes.Clear();
        solid.Clear();
        scrolls = 0;
    }

    internal void BeginOne()
    {
        blocks.Clear();
        Screen = Device.Pixels / Device.Density;
        (TextSize, Tint) = (14, Color.White);
    }

    internal void Finish()
    {
        (clicked, moved, wheel) = (null, Vector2.Zero, 0);
        if (isReleased) pressed = null; // only now, because the last movement still counts as part of the drag
        if (!strokes.SequenceEqual(drawn)) Redraw.Ask();
        if (texts.Count < 500) return;
        foreach (var (key, text) in texts.ToArray())
        {
            if (text.Frame >= Clock.Frame - 1) continue;
            text.Layout.Dispose();
            texts.Remove(key);
        }
    }

    internal bool Covers(Vector2 pixel) => solid.Exists(area => area.Contains(pixel));

    internal void Draw(SKCanvas canvas)
    {
        foreach (var stroke in strokes)
        {
            canvas.Save();
            canvas.Scale(stroke.Scale.X, stroke.Scale.Y);
            canvas.ClipRect(new(stroke.Clip.Left, stroke.Clip.Top, stroke.Clip.Right, stroke.Clip.Bottom));
            var area = stroke.Area;
            if (stroke.Text is { } text)
                text.Draw(canvas, area.Left, area.Top + (area.Height - text.Height) / 2, area.Width, 0, stroke.Color, 1);
            else canvas.DrawRoundRect(area.Left, area.Top, area.Width, area.Height, 4, 4, Paints.Fill(stroke.Color, 1));
            canvas.Restore();
        }
    }

    internal void Hear(Pointer pointer, bool isDown, bool isClick = false)
    {
        // Converts device pixels to points of the tools' screen.
        Vector2 Point(Vector2 pixel) => new Vector2(pixel.X, Device.Pixels.Y - pixel.Y) / Scale;
        var at = Point(pointer.Position);
        if (pressed is not null) moved += at - this.pointer;
        this.pointer = at;
        if (isDown) pressed = Point(pointer.PressPosition);
        isReleased = !isDown;
        if (isClick) clicked = Point(pointer.PressPosition);
        wheel += pointer.Wheel.Y;
    }

    private void Open(ToolArea area, bool isRow)
    {
        blocks.Push(block);
        block = new(area, isRow, new(area.Left, area.Top), 0, isRow ? block.Clip : Within(area, block.Clip), 0);
    }

    private ToolArea Take(float width, float height)
    {
        var area = new ToolArea(block.At.X, block.At.Y, width, height);
        block = block.IsRow
            ? block with { At = block.At + new Vector2(width + Gap, 0), RowHeight = Math.Max(block.RowHeight, height) }
            : block with { At = block.At + new Vector2(0, height + Gap) };
        return area;
    }

    private bool Use(ToolArea area)
    {
        solid.Add(ToScreen(Within(area, block.Clip)));
        return clicked is { } at && area.Contains(at) && area.Contains(pointer) && block.Clip.Contains(at);
    }

    private float Width(string text, float width, float around) =>
        width > 0 ? width : block.IsRow ? Layout(text, 0).Width + around : Free;

    private ToolArea ToScreen(ToolArea area) =>
        new(area.Left * Scale.X, area.Top * Scale.Y, area.Width * Scale.X, area.Height * Scale.Y);

    private static ToolArea Within(ToolArea area, ToolArea clip)
    {
        var (left, top) = (Math.Max(area.Left, clip.Left), Math.Max(area.Top, clip.Top));
        return new(left, top, Math.Max(0, Math.Min(area.Right, clip.Right) - left), Math.Max(0, Math.Min(area.Bottom, clip.Bottom) - top));
    }

    private void Draw(ToolArea area, Color color) => strokes.Add(new(area, color, null, block.Clip, Scale));
    private void Write(string text, ToolArea area, Color color, float width = 0) =>
        strokes.Add(new(area, color, Layout(text, width), block.Clip, Scale));

    private TextLayout Layout(string text, float width)
    {
        var key = (text, TextSize, width);
        var layout = texts.TryGetValue(key, out var known) ? known.Layout
            : new TextLayout([new(text)], new(Font.Standard, TextSize, 500, 1), width > 0 ? width : null);
        texts[key] = (layout, Clock.Frame);
        return layout;
    }
}
