namespace Foundation.Collections;

public static class EnumerableExtensions
{
    /// <summary>Splits the sequence between two neighbouring elements whenever the predicate does not hold for them.</summary>
    public static IEnumerable<List<T>> GroupWhile<T>(this IEnumerable<T>? sequence, Func<T, T, bool> predicate)
    {
        List<T>? group = null;
        foreach (var item in sequence ?? [])
        {
            if (group is not null && !predicate(group[^1], item))
            {
                yield return group;
                group = null;
            }
            (group ??= []).Add(item);
        }
        if (group is not null) yield return group;
    }

    /// <summary>Returns all elements whose key occurs more than once, grouped by key.</summary>
    public static IEnumerable<TSource> Duplicates<TSource, TKey>(this IEnumerable<TSource> source, Func<TSource, TKey> selector) =>
        source.GroupBy(selector).Where(group => group.IsMultiple()).SelectMany(group => group);

    /// <summary>Returns a sequence with only this item.</summary>
    public static IEnumerable<T> ToIEnumarable<T>(this T item) => [item];

    /// <summary>Whether there is more than one element; reads no more than two.</summary>
    public static bool IsMultiple<T>(this IEnumerable<T> source) => source.Skip(1).Any();
}
