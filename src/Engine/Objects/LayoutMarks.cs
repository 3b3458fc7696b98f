namespace Engine.Objects;

/// <summary>The rectangles that ask for a layout before the next frame is drawn.</summary>
internal static class LayoutMarks
{
    private static List<UiRect> waiting = [];
    private static List<UiRect> taken = [];

    static LayoutMarks() => StaticState.Cleared += Clear;

    public static IReadOnlyList<UiRect> Waiting => waiting;

    public static void Add(UiRect rect)
    {
        Redraw.Ask();
        waiting.Add(rect);
    }

    /// <summary>
    /// Returns all marked rectangles, in a list that the caller clears after use. Those marked meanwhile wait for the next call.
    /// </summary>
    public static List<UiRect> Take()
    {
        (taken, waiting) = (waiting, taken);
        return taken;
    }

    public static void Clear()
    {
        waiting.Clear();
        taken.Clear();
    }
}
