using System.Collections.Concurrent;
using Engine.Time;

namespace DiskCache.Store;

/// <summary>
/// Saves the store's two maps, so that they survive restarts. Only changed entries are appended, until the documents hold more outdated
/// records than current ones.
/// </summary>
internal sealed class CacheIndex<TKey>(string folder, IEqualityComparer<TKey> keyComparer) : IDisposable where TKey : notnull
{
    public const string EntriesName = "entrylookups.json", FilesName = "filelookups.json";
    private const int SpareRecords = 1000;

    private readonly IndexFile entries = new(Path.Combine(folder, EntriesName), "EntryDictValue[]", "EntryDictValue");
    private readonly IndexFile files = new(Path.Combine(folder, FilesName), "FileDictValue[]", "FileDictValue");
    private readonly HashSet<TKey> changedEntries = new(keyComparer);
    // In the order of the changes: a file name that one key gave up may belong to another key by now.
    private readonly List<TKey> changedFiles = [];
    // The time on the running clock from which the offsets in the documents count back.
    private double moment;

    public void EntryChanged(TKey key) => changedEntries.Add(key);

    public void FileChanged(TKey key) => changedFiles.Add(key);

    public void Save(ConcurrentDictionary<TKey, CacheEntry<TKey>> entryLookup, ConcurrentDictionary<TKey, string> fileLookup)
    {
        var mayHold = 2 * entryLookup.Count + SpareRecords;
        var grows = entries.CanGrow && files.CanGrow && entries.Records <= mayHold && files.Records <= mayHold;
        if (grows)
        {
            // A removed key keeps its old entry record and gets an empty file name.
            foreach (var key in changedFiles) files.Add(CacheEntry<TKey>.TextOf(key), fileLookup.GetValueOrDefault(key, ""));
            foreach (var key in changedEntries)
                if (entryLookup.TryGetValue(key, out var entry)) entries.Add(CacheEntry<TKey>.TextOf(key), entry.SaveToString(moment));
            files.Append();
            entries.Append();
        }
        else
        {
            moment = Clock.Running;
            foreach (var (key, entry) in entryLookup) entries.Add(CacheEntry<TKey>.TextOf(key), entry.SaveToString(moment));
            foreach (var (key, name) in fileLookup) files.Add(CacheEntry<TKey>.TextOf(key), name);
            files.Replace();
            entries.Replace();
        }
        changedFiles.Clear();
        changedEntries.Clear();
    }

    /// <summary>
    /// Fills the maps from the documents; a map whose document is missing stays as it is. Unreadable records are passed to <paramref
    /// name="unreadable"/>, which may throw.
    /// </summary>
    public void Load(
        ref ConcurrentDictionary<TKey, CacheEntry<TKey>> entryLookup, ref ConcurrentDictionary<TKey, string> fileLookup,
        Action<IndexRecord, Exception> unreadable)
    {
        var isSound = true;
        Forget();
        if (!entries.Exists) return;
        var entryRecords = entries.Read();
        entryLookup = new(-1, entryRecords.Count, keyComparer);
        foreach (var record in entryRecords)
        {
            try
            {
                var key = KeyOf(record);
                entryLookup[key] = CacheEntry<TKey>.GenerateFromString(key, record.Value);
            }
            catch (Exception error) { Report(record, error); }
        }

        // Entries used after the documents' moment have negative offsets. All are shifted so that the latest use becomes now.
        var latest = 0L;
        foreach (var (_, entry) in entryLookup) latest = Math.Min(latest, entry.LastAccessedOffsetTicks);
        if (latest < 0)
            foreach (var (_, entry) in entryLookup) entry.LastAccessedOffsetTicks -= latest;
        moment = Clock.Running + latest / (double)TimeSpan.TicksPerSecond;

        if (!files.Exists) return;
        var fileRecords = files.Read();
        fileLookup = new(-1, fileRecords.Count, keyComparer);
        foreach (var record in fileRecords)
        {
            try { fileLookup[KeyOf(record)] = FileNameOf(record); }
            catch (Exception error) { Report(record, error); }
        }
        foreach (var (key, name) in fileLookup)
        {
            if (name != "") continue;
            fileLookup.TryRemove(key, out _);
            entryLookup.TryRemove(key, out _);
        }
        if (!isSound) Forget();

        void Report(IndexRecord record, Exception error)
        {
            isSound = false;
            unreadable(record, error);
        }
    }

    /// <summary>Marks the documents as outdated: the next <see cref="Save"/> writes them from scratch.</summary>
    public void Forget()
    {
        entries.Forget();
        files.Forget();
        changedEntries.Clear();
        changedFiles.Clear();
    }

    public void Dispose()
    {
        entries.Dispose();
        files.Dispose();
    }

    /// <summary>
    /// Returns the record's file name; empty for a removed key. Any other name is refused, as it would lead to a file that isn't the
    /// cache's own.
    /// </summary>
    private static string FileNameOf(IndexRecord record)
    {
        var name = Path.GetFileName(record.Value ?? throw new FormatException("A file record has no value."));
        return name == "" || ValueNames.IsValueName(name) ? name : throw new FormatException("A file record names no value file.");
    }

    private static TKey KeyOf(IndexRecord record) =>
        CacheEntry<TKey>.KeyFrom(record.Key ?? throw new FormatException("An index record has no key."));
}
