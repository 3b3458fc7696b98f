using DesignSystem.Resources;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;

namespace DesignSystem.Buttons;

/// <summary>
/// The design system's button. It builds itself from its options and has one of three states. Its height follows from its size,
/// its width from its contents.
/// </summary>
public sealed class ConfigurableButton : Component, ITakesPresses, ITakesClicks, ITakesSelection, ISized
{
    [Designed] private ButtonOptions options = new();
    [Designed] private bool isEnabled = true;
    private ButtonFace? face;
    private Types.ButtonState state;
    private float contentWidth, progress;

    public event Action? OnClick;

    public bool IsEnabled => isEnabled;
    public bool IsWaiting { get; private set; }
    public bool IsLocked { get; private set; }

    /// <summary>Whether a finger could press the button now.</summary>
    public bool IsReachable => KeyboardFocus.IsReachable(this);

    /// <summary>Whether the button has the keyboard focus and shows its ring.</summary>
    internal bool HasRing
    {
        get;
        set
        {
            field = value;
            face?.ShowRing(options, value);
        }
    }

    /// <summary>Makes a new button. The caller places it.</summary>
    public static ConfigurableButton GenerateButton(ButtonOptions options, string name, SceneObject parent, Action? action = null)
    {
        var button = parent.Put<ConfigurableButton>(name, button => button.options = options);
        button.OnClick += action;
        return button;
    }

    public ButtonOptions GetOptions() => options;

    public void SetOptions(ButtonOptions options)
    {
        this.options = options;
        Build();
    }

    public void SetText(string text) => SetOptions(options with { Text = text });
    public void SetColorStyle(Types.ColorStyle style) => SetOptions(options with { Style = style });
    public void SetAppearance(Types.Appearance appearance) => SetOptions(options with { Appearance = appearance });
    public void SetIcon(Sprite sprite) => SetOptions(options with { OverwriteIconSpriteData = new(sprite) });

    /// <param name="angle">In degrees.</param>
    public void SetIconOrientation(float angle)
    {
        if (options.GetIcon() is { } icon) SetOptions(options with { OverwriteIconSpriteData = icon with { Rotation = angle } });
    }

    public void SetEnabled(bool enabled)
    {
        isEnabled = enabled;
        Enter(enabled ? Types.ButtonState.Enabled : Types.ButtonState.Disabled);
    }

    /// <summary>A waiting button is disabled and shows a spinner in place of its contents.</summary>
    public void SetWaiting(bool waiting)
    {
        IsWaiting = waiting;
        SetEnabled(!waiting);
        face?.ShowWaiting(options, waiting);
    }

    /// <summary>Locks or unlocks the button. A locked button looks as before but does not react.</summary>
    public void SetLocked(bool locked) => IsLocked = locked;

    /// <param name="progress">From 0 to 1; visible only if the options show progress.</param>
    public void SetProgress(float progress)
    {
        this.progress = progress;
        face?.SetProgress(progress);
    }

    /// <summary>Does what a tap on the button does.</summary>
    public void Click()
    {
        if (!IsLocked && isEnabled && UiGroup.AllUsable(Object) && OnClick is { } listeners) Guard.Run(listeners, this);
    }

    public SizeWish WishFor(Axis axis)
    {
        var size = TessaroResources.GetButtonSize(options.GetSize());
        return axis == Axis.Vertical || !options.FitMinWidth
            ? new(size, size, SizeWish.Unset)
            : new(size, MathF.Max(size, contentWidth), SizeWish.Unset);
    }

    void ITakesPresses.Pressed(Pointer pointer)
    {
        HasRing = false;
        Press();
    }

    void ITakesPresses.Released(Pointer pointer) => Release();
    void ITakesClicks.Clicked(Pointer pointer) => Click();
    void ITakesSelection.Selected() { }
    void ITakesSelection.Deselected() => HasRing = false;

    internal void Press()
    {
        if (!IsLocked && isEnabled && UiGroup.AllUsable(Object)) Enter(Types.ButtonState.Pressed);
    }

    internal void Release()
    {
        if (state == Types.ButtonState.Pressed) Enter(Types.ButtonState.Enabled);
    }

    protected override void Created()
    {
        if (!isEnabled) state = Types.ButtonState.Disabled;
        Build();
    }

    protected override void Enabled() => KeyboardFocus.Add(this);

    protected override void Disabled()
    {
        KeyboardFocus.Remove(this);
        HasRing = false;
        Release();
    }

    private void Enter(Types.ButtonState state)
    {
        if (this.state == state) return;
        this.state = state;
        face?.ShowState(options, state);
    }

    private void Build()
    {
        face ??= new(Object);
        face.ShowContents(options);
        face.ShowState(options, state);
        face.SetProgress(progress); // it may have been set before the options show it
        contentWidth = face.ContentWidth;
        if (IsWaiting) face.ShowWaiting(options, true);

        var size = TessaroResources.GetButtonSize(options.GetSize());
        Rect.SetHeight(size);
        var isStretched = Rect.AnchorHigh.X - Rect.AnchorLow.X > 0.01f;
        if (!isStretched) Rect.SetWidth(MathF.Max(size, options.FitMinWidth ? contentWidth : Rect.Width));
        Rect.MarkLayout();
    }
}
