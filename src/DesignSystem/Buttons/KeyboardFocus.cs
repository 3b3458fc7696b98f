using Engine;
using Engine.Input;
using Engine.Layout;
using Engine.Time;

namespace DesignSystem.Buttons;

/// <summary>
/// Lets a keyboard reach all buttons that a finger could: Tab goes from one to the next in reading order, with Shift back,
/// and Enter or Space presses the one with the ring.
/// </summary>
public static class KeyboardFocus
{
    private const float SameLine = 24;

    private static readonly List<ConfigurableButton> buttons = [];
    private static IDisposable? watch;
    private static (ConfigurableButton Button, Key Key)? held;

    static KeyboardFocus() => StaticState.Cleared += Forget;

    /// <summary>Raised when the keyboard has moved the focus to a button.</summary>
    public static event Action? Moved;

    /// <summary>The button that has the keyboard focus.</summary>
    public static ConfigurableButton? Focused => Pointers.Selected?.Get<ConfigurableButton>() is { HasRing: true } button ? button : null;

    internal static void Add(ConfigurableButton button)
    {
        buttons.Add(button);
        watch ??= Loop.Every(Phase.EachFrame, Look);
    }

    internal static void Remove(ConfigurableButton button) => buttons.Remove(button);

    private static void Look()
    {
        if (held is var (pressed, key) && !Keys.IsHeld(key))
        {
            held = null;
            if (pressed.Exists() && IsReachable(pressed))
            {
                pressed.Release();
                pressed.Click();
            }
        }
        // A text field that is being typed into keeps the keys.
        if (Keys.WentDown(Key.Tab) && (Pointers.Selected is not { } selected || selected.Get<ConfigurableButton>() is not null))
            Move(Keys.IsHeld(Key.LeftShift) || Keys.IsHeld(Key.RightShift) ? -1 : 1);
        if (held is not null || Focused is not { } focused || !IsReachable(focused)) return;
        if (Keys.WentDown(Key.Enter)) held = (focused, Key.Enter);
        else if (Keys.WentDown(Key.Space)) held = (focused, Key.Space);
        else return;
        focused.Press();
    }

    private static void Move(int step)
    {
        var reachable = buttons.FindAll(IsReachable);
        if (reachable.Count == 0) return;
        reachable.Sort(static (a, b) =>
        {
            var (one, other) = (Middle(a), Middle(b));
            return MathF.Abs(one.Y - other.Y) > SameLine ? other.Y.CompareTo(one.Y) : one.X.CompareTo(other.X);
        });
        var at = Focused is { } focused ? reachable.IndexOf(focused) : -1;
        at = at < 0 ? step > 0 ? 0 : reachable.Count - 1 : (at + step + reachable.Count) % reachable.Count;
        Pointers.Selected = reachable[at].Object;
        reachable[at].HasRing = true;
        Moved?.Invoke();
    }

    /// <summary>Whether the button can be pressed: it is enabled and nothing, such as a pop-up or a veil, lies in front of it.</summary>
    internal static bool IsReachable(ConfigurableButton button) =>
        button.IsEnabled && !button.IsLocked && UiGroup.AllUsable(button.Object)
            && Canvases.At(Middle(button))?.Object.IsUnder(button.Object) == true;

    private static System.Numerics.Vector2 Middle(ConfigurableButton button)
    {
        var middle = button.Rect.PointToWorld(new((button.Rect.Min + button.Rect.Max) / 2, 0));
        return new(middle.X, middle.Y);
    }

    private static void Forget()
    {
        buttons.Clear();
        (watch, held, Moved) = (null, null, null);
    }
}
