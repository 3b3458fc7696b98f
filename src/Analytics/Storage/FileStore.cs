using System.Security.Cryptography;
using Analytics.Logging;
using Analytics.Payloads;
using Engine.Storage;
using Newtonsoft.Json;

namespace Analytics.Storage;

/// <param name="CachePath">A folder below the app's data.</param>
/// <param name="Iv">Base64 of 16 bytes.</param>
/// <param name="Key">Base64 of 16, 24 or 32 bytes.</param>
public sealed record FileStoreConfig(string CachePath, bool UseEncryption, string Iv = "", string Key = "")
{
    private const string SecretName = "Analytics-FileStore";

    /// <summary>
    /// Encrypted with a key of this installation's own, made at the first start and kept with its other secrets.
    /// </summary>
    public static FileStoreConfig ForThisInstallation(string cachePath)
    {
        if (Credentials.Get(SecretName)?.Split(' ') is not [var iv, var key])
        {
            (iv, key) = (Random(16), Random(32));
            Credentials.Set(SecretName, $"{iv} {key}");
        }
        return new(cachePath, true, iv, key);

        static string Random(int bytes) => Convert.ToBase64String(RandomNumberGenerator.GetBytes(bytes));
    }
}

/// <summary>One file for each event; they outlast the program. Files that hold no event are deleted, or they would block the
/// rest.</summary>
public sealed class FileStore(FileStoreConfig config) : IStore
{
    private readonly PersistentAppData persistentAppData = config.UseEncryption
        ? new(config.CachePath, config.Iv, config.Key) : new(config.CachePath);

    // The names in order, so that thousands of waiting events are not listed again for every twenty that go.
    private List<string>? names;

    private List<string> Names => names ??= [.. persistentAppData.GetFileNames(FileSort.Date)];

    public bool AddEvent(TrackerPayload payload)
    {
        var name = Guid.NewGuid().ToString();
        persistentAppData.Save(name, payload.ToString());
        names?.Add(name);
        return true;
    }

    public bool DeleteEvents(IReadOnlyList<Guid> rowIds)
    {
        var gone = rowIds.Select(id => id.ToString()).ToHashSet();
        // The sent events leave the list first, so that they are not sent again even if their files cannot be deleted.
        names?.RemoveAll(gone.Contains);
        foreach (var name in gone) persistentAppData.Delete(name);
        return true;
    }

    public void ClearAllEvents()
    {
        names = null;
        persistentAppData.DeleteAll();
    }

    public long GetEventCount() => Names.Count;

    public List<EventRow> GetEvents(int range)
    {
        var rows = new List<EventRow>();
        for (var i = 0; i < Names.Count && rows.Count < range;)
        {
            var name = Names[i];
            if (Read(name) is { } row)
            {
                rows.Add(row);
                i++;
                continue;
            }
            Log.Error($"EventStore: The file {name} holds no event and is deleted");
            persistentAppData.Delete(name);
            Names.RemoveAt(i);
        }
        return rows;
    }

    private EventRow? Read(string name)
    {
        if (!Guid.TryParseExact(name, "D", out var id)) return null;
        try { return new(id, new TrackerPayload(persistentAppData.Load(name).data)); }
        catch (Exception error) when (error is JsonException or FormatException || SafeFile.IsBroken(error)) { return null; }
    }
}
