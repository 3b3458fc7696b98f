using Engine.Input;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace Engine.Controls;

/// <summary>The colours of a button's face, of the lip below it, and of its text and icon.</summary>
public sealed record ButtonLook(Color Face, Color Lip, Color Ink)
{
    /// <summary>For the next step; at most one on a screen.</summary>
    public static readonly ButtonLook Main = new(Look.Now.Main, Look.Now.MainLip, Look.Now.Ink);
    public static readonly ButtonLook Second = new(Look.Now.Accent, Look.Now.AccentLip, Color.White);
    public static readonly ButtonLook Danger = new(Look.Now.Danger, Look.Now.DangerLip, Color.White);
    public static readonly ButtonLook Plain = new(Color.White, Look.Now.WhiteLip, Look.Now.Accent);

    internal static readonly ButtonLook Unusable = new(Look.Now.Track, Color.Clear, Look.Now.Off);
}

/// <summary>
/// Raises <see cref="Clicked"/> when it is pressed and released. While it is held, its face sinks into its lip, together with the text and
/// icon on it.
/// </summary>
public sealed class Button : Control, ITakesPresses, ITakesClicks, ISized
{
    public const float Height = 56, Lip = 6, Depth = 4;
    private static readonly Ease ease = Ease.OutQuad;

    [Designed] private ButtonLook? look;
    [Designed] private Shape? face;
    [Designed] private SceneObject? content;
    [Designed] private Action? templateClick;
    private Tween? motion;
    private float sunk;

    /// <summary>Raised before <see cref="Clicked"/> and not affected by <see cref="SetClick"/>; used for the click's sound.</summary>
    public event Action? Clicking;

    /// <summary>Raised on a click, for listeners added by code.</summary>
    public event Action? Clicked;
    public event Action? Pressed;
    public event Action? Released;

    /// <summary>The listeners that belong to the template; copies of the object have them too.</summary>
    public Action? TemplateClick { get => templateClick; set => templateClick = value; }

    /// <summary>The button's colours for all its states. If null, the template's colours stay as they are, whatever the state.</summary>
    public ButtonLook? Look
    {
        get => look;
        set
        {
            look = value;
            if (Object is not null) ShowState();
        }
    }

    /// <summary>The shape that sinks while the button is held; by default the shape on the same object.</summary>
    public Shape? Face { get => face ?? Get<Shape>(); set => face = value; }

    /// <summary>The text and icon on the face, which sink together with it.</summary>
    public SceneObject? Content { get => content; set => content = value; }

    public bool IsPressed { get; private set; }

    /// <summary>Replaces the listeners added by code.</summary>
    public void SetClick(Action? action) => Clicked = action;

    public void Press()
    {
        if (IsPressed || !IsUsable) return;
        IsPressed = true;
        if (Face is { Lip: > 0 })
        {
            Sink(1); // so that the press is visible in this very frame
            SinkTo(Depth, 0.08);
        }
        Pressed.Call(this);
    }

    public void Release()
    {
        if (!IsPressed) return;
        IsPressed = false;
        SinkTo(0, 0.12);
        Released.Call(this);
    }

    public void Click()
    {
        if (!IsUsable) return;
        Clicking.Call(this);
        templateClick.Call(this);
        Clicked.Call(this);
    }

    public SizeWish WishFor(Axis axis)
    {
        if (content is not { Place: UiRect inside }) return SizeWish.None;
        var wish = inside.WishFor(axis);
        return axis == Axis.Vertical
            ? new(Height, Math.Max(Height, wish.Preferred), SizeWish.Unset)
            : new(Height, wish.Preferred, SizeWish.Unset);
    }

    void ITakesPresses.Pressed(Pointer pointer) => Press();
    void ITakesPresses.Released(Pointer pointer) => Release();
    void ITakesClicks.Clicked(Pointer pointer) => Click();

    protected override void Disabled()
    {
        motion?.Kill();
        IsPressed = false;
        Sink(0);
    }

    protected override void ShowState()
    {
        if (look is null) return;
        var shown = IsUsable ? look : ButtonLook.Unusable;
        if (Face is { } shape) (shape.Tint, shape.LipColor, shape.Lip) = (shown.Face, shown.Lip, shown.Lip.A > 0 ? Lip : 0);
        if (!IsUsable) Release();
        if (content is null) return;
        foreach (var element in content.AllBelow<Element>(Inactive.Include))
            if (element is Label or LineIcon) element.Tint = shown.Ink;
    }

    private void SinkTo(float depth, double seconds)
    {
        motion?.Kill();
        motion = Tween.To(() => sunk, Sink, depth, seconds).With(ease).InRealTime().On(this);
    }

    private void Sink(float depth)
    {
        sunk = depth;
        if (Face is { } shape) shape.Sunk = depth;
        if (content is { Place: UiRect inside }) inside.Position2 = inside.Position2 with { Y = -depth };
    }
}
