namespace Foundation.Collections;

public static class DictionaryExtensions
{
    /// <summary>A new dictionary; where both have a key, the second's value counts.</summary>
    public static Dictionary<T1, T2> Merge<T1, T2>(this IReadOnlyDictionary<T1, T2> first, IReadOnlyDictionary<T1, T2> second) where T1 : notnull
    {
        ArgumentNullException.ThrowIfNull(first);
        ArgumentNullException.ThrowIfNull(second);
        var merged = new Dictionary<T1, T2>(first);
        foreach (var (key, value) in second) merged[key] = value;
        return merged;
    }
}
