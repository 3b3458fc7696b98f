using System.Numerics;
using Engine.Input;
using Engine.Objects;
using Engine.Time;

namespace Engine.Controls;

/// <summary>Lets the user choose a value between two limits by sliding from left to right.</summary>
public sealed class Slider : Control, ITakesPresses, ITakesDrags
{
    [Designed] private float low, high = 1, value;
    [Designed] private bool wholeSteps;
    [Designed] private SceneObject? fill, knob;

    public event Action<float>? Changed;
    public event Action? Pressed;
    public event Action? Released;

    public float Low { get => low; set => SetEnds(value, high); }
    public float High { get => high; set => SetEnds(low, value); }

    /// <summary>Whether the value is always a whole number.</summary>
    public bool WholeSteps
    {
        get => wholeSteps;
        set
        {
            wholeSteps = value;
            Set(this.value, tell: true);
        }
    }

    public float Value { get => value; set => Set(value, tell: true); }

    /// <summary>The value's position between the limits, from 0 to 1.</summary>
    public float Part
    {
        get => high == low ? 0 : (value - low) / (high - low);
        set => Value = low + (high - low) * value;
    }

    public bool IsHeld { get; private set; }

    /// <summary>The bar that reaches from the left end to the knob.</summary>
    public SceneObject? Fill { get => fill; set => fill = value; }
    public SceneObject? Knob { get => knob; set => knob = value; }

    public void SetSilently(float value) => Set(value, tell: false);

    void ITakesPresses.Pressed(Pointer pointer)
    {
        if (!IsUsable) return;
        IsHeld = true;
        Pressed.Call(this);
        if (knob is { Place: UiRect at }) pointer.GripOn(at);
        Follow(pointer);
    }

    void ITakesPresses.Released(Pointer pointer)
    {
        if (!IsHeld) return;
        IsHeld = false;
        Released.Call(this);
    }

    void ITakesDrags.DragBegan(Pointer pointer) { }
    void ITakesDrags.Dragged(Pointer pointer) => Follow(pointer);
    void ITakesDrags.DragEnded(Pointer pointer) { }

    protected override void Disabled() => IsHeld = false;

    protected override void ShowState()
    {
        Show();
        var color = IsUsable ? Look.Now.Accent : Look.Now.Line;
        if (fill?.Get<Shape>() is { } line) line.Tint = color;
        if (knob?.Get<Shape>() is { } face) (face.Tint, face.LipColor) = (color, IsUsable ? Look.Now.AccentLip : Maths.Color.Clear);
    }

    private void Follow(Pointer pointer)
    {
        if (!IsHeld || !IsUsable) return;
        var way = Way();
        if (way <= 0) return;
        var local = Rect.PointToLocal(new(pointer.Held, 0));
        Part = Math.Clamp((local.X - Rect.Min.X - KnobWidth / 2) / way, 0, 1);
    }

    private float KnobWidth => knob is { Place: UiRect rect } ? rect.Width : 0;
    private float Way() => Rect.Width - KnobWidth;

    private void SetEnds(float low, float high)
    {
        (this.low, this.high) = (low, high);
        Set(value, tell: true);
    }

    private void Set(float wished, bool tell)
    {
        if (float.IsNaN(wished)) return;
        if (wholeSteps) wished = MathF.Round(wished);
        wished = Math.Clamp(wished, Math.Min(low, high), Math.Max(low, high));
        var isOther = wished != value;
        value = wished;
        if (Object is not null) Show();
        if (isOther && tell) Changed.Call(value, this);
    }

    // The knob's centre keeps half its width of distance from both ends.
    private void Show()
    {
        if (knob is { Place: UiRect at })
        {
            at.AnchorLow = at.AnchorHigh = new(Part, 0.5f);
            at.Pivot = new(Part, 0.5f);
            at.Position2 = Vector2.Zero;
        }
        if (fill is not { Place: UiRect line }) return;
        (line.AnchorLow, line.AnchorHigh) = (new(0, line.AnchorLow.Y), new(Part, line.AnchorHigh.Y));
        line.OffsetHigh = line.OffsetHigh with { X = KnobWidth * (0.5f - Part) };
        line.OffsetLow = line.OffsetLow with { X = 0 };
    }
}
