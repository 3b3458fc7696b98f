namespace Engine.Objects;

/// <summary>Whether anything to be seen has changed since the last picture; if not, none is drawn.</summary>
public static class Redraw
{
    public static bool IsAsked { get; private set; } = true;

    public static void Ask() => IsAsked = true;

    internal static void Done() => IsAsked = false;
}
