using System.Globalization;
using System.Numerics;
using Engine.Input;
using Engine.Machine;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;

namespace Engine.Controls;

/// <summary>A field for one line of text. It receives the keyboard's input while it is selected.</summary>
public sealed class TextInput : Control, ITakesPresses, ITakesDrags, ITakesSelection
{
    private const double FirstRepeat = 0.4, NextRepeat = 0.04;

    [Designed] private string text = "";
    [Designed] private Label? label;
    [Designed] private SceneObject? hint;
    [Designed] private Shape? face;
    [Designed] private int limit;
    [Designed] private Color? ink;
    private TextCaret? caretView;
    private int caret, anchor;
    private bool isSelectedByPress;
    private Key repeated;
    private double repeatAt;

    public event Action<string>? Changed;
    public event Action? Selected;

    /// <summary>Raised with the text when typing has ended, for whatever reason.</summary>
    public event Action<string>? Deselected;

    /// <summary>
    /// Checks each UTF-16 unit that is typed or pasted. It gets the text so far, the position and the unit, and returns the unit to insert;
    /// NUL inserts nothing.
    /// </summary>
    public Func<string, int, char, char>? Filter { get; set; }

    public string Text { get => text; set => Set(value, tell: true); }

    /// <summary>The maximum length in UTF-16 units; 0 for no limit.</summary>
    public int Limit { get => limit; set => limit = value; }

    /// <summary>
    /// A text that the app has proposed. While it stands here, the press that selects the field marks all of it, so that typing replaces
    /// it.
    /// </summary>
    public string? Proposal { get; set; }

    public Label? Label { get => label; set => label = value; }

    /// <summary>Shown while there is no text.</summary>
    public SceneObject? Hint { get => hint; set => hint = value; }

    /// <summary>The colour of the text. If null, it shows whether the field is usable.</summary>
    public Color? Ink
    {
        get => ink;
        set
        {
            ink = value;
            Show();
        }
    }

    /// <summary>The background, which gets a ring while the field is selected.</summary>
    public Shape? Face { get => face; set => face = value; }

    public bool IsSelected => Pointers.Selected == Object;

    /// <summary>The selection, from its first unit to the one after its last.</summary>
    internal (int From, int To) Marked => (Math.Min(caret, anchor), Math.Max(caret, anchor));

    public void SetSilently(string text) => Set(text, tell: false);

    public void Select()
    {
        if (!IsUsable) return;
        Pointers.Selected = Object;
        isSelectedByPress = false;
        (anchor, caret) = (0, text.Length);
        Show();
    }

    public void Deselect()
    {
        if (IsSelected) Pointers.Selected = null;
    }

    void ITakesSelection.Selected()
    {
        if (!IsUsable)
        {
            Pointers.Selected = null;
            return;
        }
        Keys.Typed += Type;
        Window.TakeText(true);
        isSelectedByPress = true;
        (anchor, caret) = (text.Length, text.Length);
        Show();
        Selected.Call(this);
    }

    void ITakesSelection.Deselected()
    {
        Keys.Typed -= Type;
        Window.TakeText(false);
        anchor = caret;
        Show();
        Deselected.Call(text, this);
    }

    void ITakesPresses.Pressed(Pointer pointer)
    {
        if (!IsSelected) return;
        if (isSelectedByPress && text == Proposal) (anchor, caret) = (0, text.Length);
        else caret = anchor = UnitAt(pointer.Position);
        isSelectedByPress = false;
        Show();
    }

    void ITakesPresses.Released(Pointer pointer) { }
    void ITakesDrags.DragBegan(Pointer pointer) { }
    void ITakesDrags.DragEnded(Pointer pointer) { }

    void ITakesDrags.Dragged(Pointer pointer)
    {
        if (!IsSelected) return;
        caret = UnitAt(pointer.Position);
        Show();
    }

    protected override void Disabled() => Deselect();

    protected override void EachFrame()
    {
        if (!IsSelected) return;
        foreach (var key in Keys.Editing)
        {
            if (Keys.WentDown(key)) (repeated, repeatAt) = (key, Clock.RealNow + FirstRepeat);
            else if (key != repeated || !Keys.IsHeld(key) || Clock.RealNow < repeatAt) continue;
            else repeatAt = Clock.RealNow + NextRepeat;
            Edit(key);
            if (!IsSelected) return;
        }
    }

    protected override void ShowState()
    {
        if (!IsUsable) Deselect();
        Show();
    }

    private static bool WithShift => Keys.IsHeld(Key.LeftShift) || Keys.IsHeld(Key.RightShift);

    private void Edit(Key key)
    {
        var marked = Marked;
        switch (key)
        {
            case Key.Backspace when caret == anchor: Replace(Before(caret), caret, ""); break;
            case Key.Delete when caret == anchor: Replace(caret, After(caret), ""); break;
            case Key.Backspace or Key.Delete: Replace(marked.From, marked.To, ""); break;
            case Key.Left: MoveTo(caret == anchor || WithShift ? Before(caret) : marked.From); break;
            case Key.Right: MoveTo(caret == anchor || WithShift ? After(caret) : marked.To); break;
            case Key.Home: MoveTo(0); break;
            case Key.End: MoveTo(text.Length); break;
            case Key.Enter or Key.KeypadEnter: Deselect(); break;
            case Key.A when Keys.WithControl:
                (anchor, caret) = (0, text.Length);
                Show();
                break;
            case Key.V when Keys.WithControl: Type(Clipboard.Text); break;
            case Key.C or Key.X when Keys.WithControl && marked.From < marked.To:
                Clipboard.Text = text[marked.From..marked.To];
                if (key == Key.X) Replace(marked.From, marked.To, "");
                break;
        }
    }

    private void MoveTo(int unit)
    {
        caret = unit;
        if (!WithShift) anchor = caret;
        Show();
    }

    /// <summary>Inserts typed or pasted text at the caret, as far as filter and limit allow.</summary>
    private void Type(string added)
    {
        if (!IsUsable) return;
        var (from, to) = Marked;
        var rest = text.Remove(from, to - from);
        var taken = new System.Text.StringBuilder();
        foreach (var unit in added)
        {
            if (limit > 0 && rest.Length + taken.Length >= limit) break;
            if (char.IsControl(unit)) continue; // the field has only one line
            var at = from + taken.Length;
            var answer = Filter is { } filter ? filter(rest.Insert(from, taken.ToString()), at, unit) : unit;
            if (answer != '\0') taken.Append(answer);
        }
        // The limit must not cut a surrogate pair in half.
        if (taken.Length > 0 && char.IsHighSurrogate(taken[^1])) taken.Length--;
        Replace(from, to, taken.ToString());
    }

    private void Replace(int from, int to, string with)
    {
        if (from == to && with.Length == 0) return;
        caret = anchor = from + with.Length;
        Set(string.Concat(text.AsSpan(0, from), with, text.AsSpan(to)), tell: true);
    }

    private void Set(string? wished, bool tell)
    {
        wished ??= "";
        var isOther = text != wished;
        text = wished;
        (caret, anchor) = (Math.Min(caret, text.Length), Math.Min(anchor, text.Length));
        Show();
        if (isOther && tell) Changed.Call(text, this);
    }

    private int Before(int unit)
    {
        var at = 0;
        while (at + StringInfo.GetNextTextElementLength(text, at) < unit) at += StringInfo.GetNextTextElementLength(text, at);
        return unit == 0 ? 0 : at;
    }

    private int After(int unit) => unit >= text.Length ? text.Length : unit + StringInfo.GetNextTextElementLength(text, unit);

    private int UnitAt(Vector2 pixel)
    {
        if (label is null) return 0;
        var local = label.Rect.PointToLocal(new(pixel, 0));
        var sign = label.Layout.SignAt(local.X - label.Rect.Min.X, 0);
        var unit = 0;
        for (; sign > 0 && unit < text.Length; sign--) unit += char.IsSurrogatePair(text, unit) ? 2 : 1;
        return unit;
    }

    /// <summary>Returns the distance from the label's left edge to a position in the text.</summary>
    internal float XOf(int unit)
    {
        var sign = unit;
        for (var i = 1; i < unit; i++)
            if (char.IsSurrogatePair(text, i - 1)) sign--;
        return text.Length == 0 ? 0 : label!.Layout.CaretAt(sign).X;
    }

    private void Show()
    {
        if (Object is null || label is null) return;
        label.Text = text;
        label.Tint = ink ?? (IsUsable ? Look.Now.Ink : Look.Now.Off);
        if (hint is not null) hint.Active = text.Length == 0;
        if (face is not null) face.Ring = IsSelected ? 4 : 0;
        if (!IsActiveAndOn) return;

        caretView ??= label.Object.Child("Caret")?.Get<TextCaret>() ?? TextCaret.Make(label);
        caretView.Object.Active = IsSelected;
        if (!IsSelected)
        {
            label.Rect.Position2 = label.Rect.Position2 with { X = 0 };
            return;
        }
        var (at, (from, to)) = (XOf(caret), Marked);
        caretView.Show(at, XOf(from), XOf(to));
        // Long texts scroll so that the caret stays visible.
        var (shift, room) = (-label.Rect.Position2.X, label.Rect.Width);
        shift = Math.Clamp(shift, at - room + TextCaret.Width, Math.Max(at, at - room + TextCaret.Width));
        shift = Math.Clamp(shift, 0, Math.Max(0, XOf(text.Length) - room + TextCaret.Width));
        label.Rect.Position2 = label.Rect.Position2 with { X = -shift };
    }
}
