namespace Engine.Objects;

/// <summary>Whether anything to be seen has changed since the last picture; if not, none is drawn.</summary>
public static class Redraw
{
    public static bool IsAsked { get; private set; } = true;

    /// <summary>Grows when objects or components come, go, are switched or change their order.</summary>
    [OutlivesRun("only compared")]
    public static int Order { get; private set; }

    static Redraw() => EngineRun.Cleared += Ask;

    public static void Ask() => IsAsked = true;

    internal static void AskInNewOrder()
    {
        IsAsked = true;
        Order++;
    }

    internal static void Done() => IsAsked = false;
}
