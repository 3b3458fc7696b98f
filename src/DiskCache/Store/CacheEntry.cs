using System.ComponentModel;
using System.Globalization;
using Engine.Time;

namespace DiskCache.Store;

/// <summary>The part of a cached value that policies and subscribers see.</summary>
public interface ICacheEntry<out TKey>
{
    TKey Key { get; }

    /// <summary>The size in bytes, never 0.</summary>
    ulong Size { get; }

    /// <summary>The time of the last access, in local time.</summary>
    DateTime LastAccessed { get; }

    /// <summary>The time of creation, in whole seconds since 1970, UTC.</summary>
    ulong CreationTime { get; }
    ulong AccessCount { get; }

    /// <summary>Records a read access that happens now.</summary>
    void Refresh();
}

public sealed class CacheEntry<TKey> : ICacheEntry<TKey> where TKey : notnull
{
    private static readonly TypeConverter keyConverter = TypeDescriptor.GetConverter(typeof(TKey));

    private long _accessCount;
    private double timedSince = Clock.Running;

    public CacheEntry(TKey key, ulong size) : this(key, size, 0, 0, (ulong)new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds()) { }

    /// <summary>Creates an entry from the fields of an index record. The creation time is in seconds, despite its name.</summary>
    public CacheEntry(TKey key, ulong size, long lastAccessedOffsetTicks, int accessCount, ulong creationTimeTicks)
    {
        if (key is null) throw new ArgumentNullException(nameof(key));
        if (size == 0) throw new ArgumentException("The file size must be non-zero.", nameof(size));
        Key = key;
        Size = size;
        CreationTime = creationTimeTicks;
        _accessCount = accessCount;
        LastAccessedOffsetTicks = lastAccessedOffsetTicks;
    }

    public TKey Key { get; }
    public ulong Size { get; }

    /// <summary>The ticks between the last access and the moment from which this entry's age is counted.</summary>
    public long LastAccessedOffsetTicks { get; set; }

    public DateTime LastAccessed =>
        Clock.LocalNow - TimeSpan.FromSeconds(Clock.Running - timedSince) - TimeSpan.FromTicks(LastAccessedOffsetTicks);

    /// <summary>The time of the last access on <see cref="Clock.Running"/>, in ticks.</summary>
    internal long LastUse => (long)(timedSince * TimeSpan.TicksPerSecond) - LastAccessedOffsetTicks;

    public ulong CreationTime { get; }
    public ulong AccessCount => (ulong)Interlocked.Read(ref _accessCount);

    public void Refresh()
    {
        Interlocked.Increment(ref _accessCount);
        timedSince = Clock.Running;
        LastAccessedOffsetTicks = 0;
    }

    /// <summary>Returns "key|size|ticks since the last access|access count|creation time".</summary>
    public string SaveToString() => SaveToString(LastAccessedOffsetTicks);

    public static CacheEntry<TKey> GenerateFromString(string data)
    {
        if (string.IsNullOrWhiteSpace(data)) throw new ArgumentNullException(nameof(data));
        if (data.Count(c => c == '|') != 4) throw new ArgumentException("The data string is not in the correct format.", nameof(data));
        return GenerateFromString(KeyFrom(data[..data.IndexOf('|')]), data);
    }

    /// <summary>Reads only the last four fields of the text, because the key itself may contain the separator.</summary>
    internal static CacheEntry<TKey> GenerateFromString(TKey key, ReadOnlySpan<char> data)
    {
        var creationTime = TakeLast(ref data);
        var accessCount = TakeLast(ref data);
        var offset = TakeLast(ref data);
        var size = TakeLast(ref data);
        var numbers = CultureInfo.InvariantCulture;
        return new(
            key,
            ulong.Parse(size, NumberStyles.None, numbers),
            long.Parse(offset, NumberStyles.AllowLeadingSign, numbers),
            int.Parse(accessCount, NumberStyles.AllowLeadingSign, numbers),
            ulong.Parse(creationTime, NumberStyles.None, numbers));
    }

    /// <summary>
    /// Returns the entry's text for an index whose offsets all count back from <paramref name="moment"/> on the running clock. Entries used
    /// after that moment get a negative offset, so the order of use is kept while the index grows.
    /// </summary>
    internal string SaveToString(double moment)
    {
        var seconds = Math.Truncate(moment - timedSince + LastAccessedOffsetTicks / (double)TimeSpan.TicksPerSecond);
        return SaveToString((long)seconds * TimeSpan.TicksPerSecond);
    }

    internal static string TextOf(TKey key) =>
        key as string ?? keyConverter.ConvertToInvariantString(key) ?? throw new FormatException($"The key {key} has no text.");

    internal static TKey KeyFrom(string text) =>
        text is TKey key ? key : (TKey)keyConverter.ConvertFromInvariantString(text)!;

    private string SaveToString(long offsetTicks) =>
        string.Create(CultureInfo.InvariantCulture, $"{TextOf(Key)}|{Size}|{offsetTicks}|{AccessCount}|{CreationTime}");

    private static ReadOnlySpan<char> TakeLast(ref ReadOnlySpan<char> data)
    {
        var bar = data.LastIndexOf('|');
        if (bar < 0) throw new ArgumentException("The data string is not in the correct format.", nameof(data));
        var field = data[(bar + 1)..];
        data = data[..bar];
        return field;
    }
}
