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

    internal static void AskInNewOrder()
    {
        IsAsked = true;
        Order++;
    }

    internal static void Done() => IsAsked = false;
}
