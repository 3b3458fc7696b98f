namespace Engine.Objects;

/// <summary>Whether anything visible has changed since the last frame; if not, none is drawn.</summary>
public static class Redraw
{
    public static bool IsAsked { get; private set; } = true;

    /// <summary>Increases when objects or components are added, removed, switched or reordered.</summary>
    [OutlivesRun("only compared")]
    public static int Order { get; private set; }

    static Redraw() => StaticState.Cleared += Ask;

    public static void Ask() => IsAsked = true;

    /// <summary>Asks because this object has changed, unless it, or one above it, cannot be seen.</summary>
    internal static void Ask(SceneObject changed)
    {
        if (IsAsked) return;
        for (var at = changed; at is not null; at = at.Parent)
            if (at.IsClear) return;
        IsAsked = true;
    }

    internal static void AskInNewOrder()
    {
        IsAsked = true;
        Order++;
    }

    internal static void Done() => IsAsked = false;
}
