using System.Globalization;

namespace DiskCache.Store;

/// <summary>
/// The names of the value files in use: the hash of the content and a number, which distinguishes files with the same content under several
/// keys.
/// </summary>
internal sealed class ValueNames
{
    public const int HashLength = 64;

    private readonly Dictionary<string, List<int>> numbers = [];

    public ValueNames(IEnumerable<string> names)
    {
        foreach (var name in names) Add(name);
    }

    public static string Name(string hash, int number) => hash + number.ToString("D3", CultureInfo.InvariantCulture);

    public static bool IsValueName(string fileName) =>
        fileName.Length >= HashLength + 3 && !fileName.AsSpan(0, HashLength).ContainsAnyExcept("0123456789ABCDEF")
        && !fileName.AsSpan(HashLength).ContainsAnyExceptInRange('0', '9');

    public void Add(string name)
    {
        if (!IsValueName(name)) return;
        var hash = name[..HashLength];
        if (!numbers.TryGetValue(hash, out var used)) numbers[hash] = used = new(1);
        used.Add(NumberOf(name));
    }

    public void Remove(string name)
    {
        if (!IsValueName(name) || !numbers.TryGetValue(name[..HashLength], out var used)) return;
        used.Remove(NumberOf(name));
        if (used.Count == 0) numbers.Remove(name[..HashLength]);
    }

    /// <summary>
    /// Returns the number for another file with this content. If the key's current file <paramref name="ownName"/> comes first in the
    /// search, its number is reused.
    /// </summary>
    public int NumberFor(string hash, string? ownName)
    {
        if (!numbers.TryGetValue(hash, out var used)) return 0;
        var number = used.Count;
        // After a removal, another key may still use a higher number.
        while (used.Contains(number) && Name(hash, number) != ownName) number++;
        return number;
    }

    private static int NumberOf(string name) => int.Parse(name.AsSpan(HashLength), NumberStyles.None, CultureInfo.InvariantCulture);
}
