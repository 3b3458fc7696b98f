namespace Foundation.Collections;

/// <summary>Finds neighbours in a list; if there is none, the result is the default value.</summary>
public static class ListExtensions
{
    public static T? GetNext<T>(this IList<T> list, T current) => At(list, list.IndexOf(current), +1);
    public static T? GetPrevious<T>(this IList<T> list, T current) => At(list, list.IndexOf(current), -1);

    /// <summary>
    /// Returns the element after <paramref name="current"/>, or the first one if there is no current element; with <paramref name="loop"/>,
    /// the first follows the last.
    /// </summary>
    public static T? GetNextLoop<T>(this IList<T> list, T? current, bool loop) => Around(list, current, +1, loop);

    /// <summary>
    /// Returns the element before <paramref name="current"/>, or the first one if there is no current element; with <paramref
    /// name="loop"/>, the last precedes the first.
    /// </summary>
    public static T? GetPreviousLoop<T>(this IList<T> list, T? current, bool loop) => Around(list, current, -1, loop);

    private static T? At<T>(IList<T> list, int index, int step) =>
        index >= 0 && index + step >= 0 && index + step < list.Count ? list[index + step] : default;

    private static T? Around<T>(IList<T> list, T? current, int step, bool loop)
    {
        if (list.Count == 0) return default;
        if (EqualityComparer<T?>.Default.Equals(current, default)) return list[0];
        var index = list.IndexOf(current!);
        if (index < 0) return default;
        if (list.Count == 1) return current;
        return loop ? list[(index + step + list.Count) % list.Count] : At(list, index, step);
    }
}
