using Engine;
using Engine.Input;
using Engine.Objects;
using Engine.Time;

namespace InstructionsPlatform.Services;

/// <summary>
/// Receives key events that a native keyboard module sends to its object by the methods "pressesBegan" and "pressesEnded", and
/// tells which keys are down. Typed text is never logged.
/// </summary>
public sealed class ExternalInput : Component
{
    /// <summary>The frames of each key's last press and release.</summary>
    private static readonly Dictionary<Key, (long Down, long Up, bool IsHeld)> strokes = [];

    static ExternalInput() => StaticState.Cleared += Forget;

    public static event Action<UIKey>? OnKeyDown;
    public static event Action<UIKey>? OnKeyUp;

    public static bool AnyKey => strokes.Keys.Any(GetKey);

    /// <summary>Whether the key was pressed in this frame.</summary>
    public static bool GetKeyDown(Key key) => strokes.TryGetValue(key, out var stroke) && stroke.Down == Clock.Frame;

    /// <summary>Whether the key is down, including the frame in which it is released.</summary>
    public static bool GetKey(Key key) => strokes.TryGetValue(key, out var stroke) && (stroke.IsHeld || stroke.Up >= Clock.Frame);
    public static bool GetKeyUp(Key key) => strokes.TryGetValue(key, out var stroke) && stroke.Up == Clock.Frame;

    /// <summary>The frame that sees a new event: events that arrive between two frames count for the next one.</summary>
    private static long SeenIn => Loop.Current is null ? Clock.Frame + 1 : Clock.Frame;

    protected override void Created()
    {
        Scenes.Answer(this, "pressesBegan", static text =>
        {
            var key = UIKey.ParseKeyInput(text);
            OnKeyDown?.Invoke(key);
            var last = strokes.GetValueOrDefault(key.KeyCode, (0, -1, false));
            if (!last.IsHeld) strokes[key.KeyCode] = (SeenIn, last.Up, true); // a held key repeats its event
        });
        Scenes.Answer(this, "pressesEnded", static text =>
        {
            var key = UIKey.ParseKeyInput(text);
            OnKeyUp?.Invoke(key);
            if (strokes.TryGetValue(key.KeyCode, out var stroke)) strokes[key.KeyCode] = (stroke.Down, SeenIn, false);
        });
    }

    private static void Forget()
    {
        strokes.Clear();
        (OnKeyDown, OnKeyUp) = (null, null);
    }
}
