namespace Foundation.Collections;

public static class DictionaryExtensions
{
    /// <summary>Merges two dictionaries into a new one; the second one's value wins for keys in both.</summary>
    public static Dictionary<T1, T2> Merge<T1, T2>(this IReadOnlyDictionary<T1, T2> first, IReadOnlyDictionary<T1, T2> second)
        where T1 : notnull
    {
        ArgumentNullException.ThrowIfNull(first);
        ArgumentNullException.ThrowIfNull(second);
        var merged = new Dictionary<T1, T2>(first);
        foreach (var (key, value) in second) merged[key] = value;
        return merged;
    }
}
