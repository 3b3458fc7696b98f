using Engine;
using Engine.Input;
using Engine.Objects;
using Engine.Time;

namespace InstructionsPlatform.Services;

/// <summary>
/// Takes the strokes that a native keyboard module reports to its object, by the methods "pressesBegan" and "pressesEnded",
/// and answers which keys are down. Nothing of what is typed gets into a log.
/// </summary>
public sealed class ExternalInput : Component
{
    private static readonly Dictionary<Key, (long Down, long Up)> strokes = [];

    static ExternalInput() => EngineRun.Cleared += Forget;

    public static event Action<UIKey>? OnKeyDown;
    public static event Action<UIKey>? OnKeyUp;

    public static bool AnyKey => strokes.Keys.Any(GetKey);

    /// <summary>In the frame of its press.</summary>
    public static bool GetKeyDown(Key key) => strokes.TryGetValue(key, out var stroke) && stroke.Down == Clock.Frame;

    /// <summary>From its press to the frame of its release.</summary>
    public static bool GetKey(Key key) => strokes.TryGetValue(key, out var stroke) && stroke.Up >= Clock.Frame;
    public static bool GetKeyUp(Key key) => strokes.TryGetValue(key, out var stroke) && stroke.Up == Clock.Frame;

    /// <summary>Messages arrive between two frames; the next one is the first to see them.</summary>
    private static long SeenIn => Loop.Current is null ? Clock.Frame + 1 : Clock.Frame;

    protected override void Created()
    {
        Scenes.Answer(this, "pressesBegan", static text =>
        {
            var key = UIKey.ParseKeyInput(text);
            OnKeyDown?.Invoke(key);
            if (!GetKey(key.KeyCode)) strokes[key.KeyCode] = (SeenIn, long.MaxValue); // a held key repeats
        });
        Scenes.Answer(this, "pressesEnded", static text =>
        {
            var key = UIKey.ParseKeyInput(text);
            OnKeyUp?.Invoke(key);
            if (strokes.TryGetValue(key.KeyCode, out var stroke)) strokes[key.KeyCode] = (stroke.Down, SeenIn);
        });
    }

    private static void Forget()
    {
        strokes.Clear();
        (OnKeyDown, OnKeyUp) = (null, null);
    }
}
