namespace Engine.Input;

/// <summary>Keys by their USB usage codes; codes without a name here can be cast.</summary>
public enum Key : ushort
{
    None = 0,
    A = 4, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    One = 30, Two, Three, Four, Five, Six, Seven, Eight, Nine, Zero,
    Enter = 40,

    /// <summary>Also the device's back button.</summary>
    Escape = 41,
    Backspace = 42, Tab = 43, Space = 44,
    F1 = 58, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Home = 74, PageUp = 75, Delete = 76, End = 77, PageDown = 78,
    Right = 79, Left = 80, Down = 81, Up = 82,
    KeypadEnter = 88,
    LeftControl = 224, LeftShift = 225, LeftAlt = 226, RightControl = 228, RightShift = 229, RightAlt = 230,
}

public static class Keys
{
    private static readonly HashSet<Key> held = [];
    private static readonly HashSet<Key> struck = [];

    static Keys() => StaticState.Cleared += Forget;

    /// <summary>The keys that change a text field without typing. Letters do so together with the control key.</summary>
    internal static IReadOnlyList<Key> Editing { get; } =
    [
        Key.Backspace, Key.Delete, Key.Left, Key.Right, Key.Home, Key.End, Key.Enter, Key.KeypadEnter, Key.A, Key.C, Key.V, Key.X,
    ];

    internal static bool WithControl => IsHeld(Key.LeftControl) || IsHeld(Key.RightControl);

    /// <summary>Whether a key was pressed in this frame that changes a text field without typing.</summary>
    internal static bool HaveEdited => struck.Count > 0 && Editing.Any(static key => WentDown(key) && (key > Key.Z || WithControl));

    public static bool AnyHeld => held.Count > 0;

    /// <summary>Raised with text as it is typed, with the layout and dead keys of the system's keyboard.</summary>
    internal static event Action<string>? Typed;

    public static bool IsHeld(Key key) => held.Contains(key);

    /// <summary>Whether the key was pressed in this frame; a held key does not repeat.</summary>
    public static bool WentDown(Key key) => struck.Contains(key);

    /// <summary>Whether the key was pressed in this frame. Consumes the press, so that later calls return false.</summary>
    public static bool TakeStroke(Key key) => struck.Remove(key);

    private static void Forget()
    {
        held.Clear();
        struck.Clear();
        Typed = null;
    }

    internal static void BeginFrame() => struck.Clear();

    internal static void Take(Key key, bool isDown)
    {
        if (!isDown) held.Remove(key);
        else if (held.Add(key)) struck.Add(key);
    }

    internal static void Type(string text)
    {
        if (Typed is { } listeners) Time.Guard.Run(listeners, text);
    }

    internal static void ReleaseAll() => held.Clear();
}
