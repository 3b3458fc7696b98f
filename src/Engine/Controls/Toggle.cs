/*
 * Switches between on and off by click or by code, and lets toggles in a shared group exclude each
 * other. A click, IsOn and SetSilently all end in Set, which asks the group whether the change is
 * allowed, stores it, has the others switched off, starts the motion and raises Changed last. The
 * motion calls Show at each step, while ShowState jumps straight to the end. A toggle is among the
 * group's members only while it is enabled.
 */
using Engine.Input;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace Engine.Controls;

/// <summary>A switch; in a <see cref="ToggleGroup"/>, one of several options.</summary>
public sealed class Toggle : Control, ITakesClicks
{
    [Designed] private bool isOn;
    [Designed] private SceneObject? mark, knob;
    [Designed] private Shape? face;
    [Designed] private Color onColor = Look.Now.Accent, offColor = Look.Now.Line;
    [Designed] private ToggleGroup? group;
    private Tween? motion;
    private float part = -1;

    public event Action<bool>? Changed;

    public bool IsOn { get => isOn; set => Set(value, tell: true); }

    /// <summary>An object that is shown only while the toggle is on.</summary>
    public SceneObject? Mark { get => mark; set => mark = value; }

    /// <summary>An object that slides from the left end of the face to its right end.</summary>
    public SceneObject? Knob { get => knob; set => knob = value; }

    /// <summary>The background, which takes the colour of the state.</summary>
    public Shape? Face { get => face; set => face = value; }
    public Color OnColor { get => onColor; set => onColor = value; }
    public Color OffColor { get => offColor; set => offColor = value; }

    public ToggleGroup? Group
    {
        get => group;
        set
        {
            if (group == value) return;
            // An inactive toggle only remembers the group; Enabled joins it later.
            if (IsActiveAndOn) group?.Leave(this);
            group = value;
            if (IsActiveAndOn) group?.Join(this);
        }
    }

    /// <summary>Sets the state without raising events.</summary>
    public void SetSilently(bool on) => Set(on, tell: false);

    void ITakesClicks.Clicked(Pointer pointer)
    {
        if (IsUsable) IsOn = !isOn;
    }

    protected override void Enabled()
    {
        group?.Join(this);
        base.Enabled();
    }

    protected override void Disabled()
    {
        motion?.Kill();
        group?.Leave(this);
    }

    protected override void ShowState()
    {
        motion?.Kill();
        Show(isOn ? 1 : 0);
    }

    private void Set(bool on, bool tell)
    {
        // The only toggle that is on refuses to go off unless the group allows none, so clicking
        // the chosen option changes nothing.
        if (isOn == on || !on && group is { AllowsNone: false } && group.IsOnlyOne(this)) return;
        isOn = on;
        // Needs isOn to be set already: that makes IsOnlyOne false for the other members, which
        // could otherwise refuse to go off. Their Changed events come before this one's.
        if (on) group?.SwitchOffOthers(this, tell);
        if (Object is not null && IsActiveAndOn)
        {
            motion?.Kill();
            // Starts from the current part, so a switch in mid-motion turns the knob back from
            // where it is.
            motion = Tween.To(() => part, Show, on ? 1 : 0, 0.12).InRealTime().On(this);
            if (mark is not null) mark.Active = on;
        }
        if (tell) Changed.Call(on, this);
    }

    private void Show(float part)
    {
        this.part = part;
        if (mark is not null) mark.Active = isOn;
        if (face is not null)
        {
            face.Tint = Color.Blend(offColor, onColor, part);
            if (!IsUsable) face.Tint = Color.Blend(face.Tint, Look.Now.Track, 0.6f);
        }
        if (knob is not { Place: UiRect rect }) return;
        rect.AnchorLow = rect.AnchorHigh = new(part, 0.5f);
        rect.Pivot = new(part, 0.5f);
        // Leaves the same gap at both ends, half the difference in height: with a parent 40 high
        // and a knob 32 high, X runs from 4 at part 0 to -4 at part 1.
        rect.Position2 = new((0.5f - part) * 2 * ((rect.ParentRect?.Height ?? 0) - rect.Height) / 2, 0);
    }
}

/// <summary>Keeps at most one of its toggles on.</summary>
public sealed class ToggleGroup : Component
{
    private readonly List<Toggle> members = [];

    /// <summary>Whether the toggle that is on can be switched off.</summary>
    [field: Designed] public bool AllowsNone { get; set; }

    /// <summary>The toggles in the order in which they are shown.</summary>
    public IReadOnlyList<Toggle> Members => members;

    public Toggle? Chosen => members.Find(static toggle => toggle.IsOn);

    internal void Join(Toggle toggle)
    {
        if (members.Contains(toggle)) return;
        var at = members.Count;
        while (at > 0 && ScenePlace.IsBefore(toggle.Object, members[at - 1].Object)) at--;
        members.Insert(at, toggle);
        // A toggle that joins while on wins over the one that was on before, and Changed is not
        // raised.
        if (toggle.IsOn) SwitchOffOthers(toggle, tell: false);
    }

    internal void Leave(Toggle toggle) => members.Remove(toggle);

    internal bool IsOnlyOne(Toggle toggle) => members.Contains(toggle) && members.TrueForAll(other => other == toggle || !other.IsOn);

    internal void SwitchOffOthers(Toggle chosen, bool tell)
    {
        // Walks through a copy, because a Changed handler may enable or disable toggles and so
        // alter the list.
        foreach (var other in members.ToArray())
        {
            if (other == chosen || !other.IsOn) continue;
            if (tell) other.IsOn = false;
            else other.SetSilently(false);
        }
    }
}
