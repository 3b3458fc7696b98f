using System.Text;
using DiskCache.Policies;
using DiskCache.Store;
using Engine;
using Engine.Pictures;
using Engine.Storage;
using Engine.Time;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ServiceSdk.Http;

namespace App.Creations.SocialContent;

/// <summary>Stores the community's content that was shown before, also in earlier runs. It is shown when there is no network.</summary>
internal static class SeenContent
{
    private const ulong MostBytes = 100_000_000;
    private static readonly Lock opening = new();
    private static DiskCache<string>? store;

    static SeenContent() => StaticState.Cleared += Close;

    public static void Keep<T>(string key, T content)
        where T : class => Work(() => Write(key, Encoding.UTF8.GetBytes(JsonConvert.SerializeObject(content)))).Unawaited();

    public static void Keep(string address, Texture picture) => Work(() => Write(address, picture.ToPng())).Unawaited();

    public static async Task<T?> Recall<T>(string key) where T : class
    {
        T? found = null;
        await Work(() =>
        {
            if (Read(key) is { } bytes)
                found = JsonConvert.DeserializeObject<T>(Encoding.UTF8.GetString(bytes), PrivateSettersContractResolver.Settings);
        });
        return found;
    }

    public static async Task<Sprite?> RecallPicture(string address)
    {
        byte[]? file = null;
        await Work(() => file = Read(address));
        return file is not null && await Texture.FromFileLater(file) is { } picture ? new(picture) : null;
    }

    /// <summary>
    /// Passes each of the documents to <paramref name="revise"/>, which may change it, or returns false to have it removed.
    /// </summary>
    public static Task Revise(Func<string, bool> isMeant, Func<JToken, bool> revise) => Work(() =>
    {
        foreach (var key in Open().EntryLookup.Keys.Where(isMeant).ToArray())
        {
            if (Read(key) is not { } bytes) continue;
            var before = Encoding.UTF8.GetString(bytes);
            var document = JsonConvert.DeserializeObject<JToken>(before, PrivateSettersContractResolver.Settings)!;
            if (!revise(document)) Open().Remove(key);
            else if (document.ToString(Formatting.None) is var after && after != before) Write(key, Encoding.UTF8.GetBytes(after));
        }
    });

    /// <summary>For <see cref="Revise"/>, which runs on a background thread.</summary>
    public static bool Has(string key) => Open().ContainsKey(key);

    public static Task Remove(IEnumerable<string> keys) => Work(() =>
    {
        foreach (var key in keys) Open().Remove(key);
    });

    private static void Write(string key, byte[] content) => Open().TrySetValue(key, new MemoryStream(content, writable: false));

    private static byte[]? Read(string key)
    {
        if (!Open().TryGetValue(key, out var stream) || stream is null) return null;
        using (stream)
        {
            var bytes = new byte[stream.Length];
            stream.ReadExactly(bytes);
            return bytes;
        }
    }

    private static DiskCache<string> Open()
    {
        lock (opening)
        {
            if (store is not null) return store;
            var folder = Directory.CreateDirectory(Path.Combine(Folders.Cache, "community"));
            var opened = new DiskCache<string>(folder, new LruCachePolicy<string>(), MostBytes) { ClearFilesOnDispose = false };
            opened.LoadAndRepair(static report => EngineLog.Warning(report));
            return store = opened;
        }
    }

    private static void Close()
    {
        lock (opening)
        {
            store?.Dispose();
            store = null;
        }
    }

    /// <summary>
    /// Runs on a background thread. Errors such as a full disk or a damaged file are ignored, as if nothing had been stored.
    /// </summary>
    private static async Task Work(Action work)
    {
        using (RealWork.Begin())
            await Task.Run(() =>
            {
                try { work(); }
                catch (Exception error) { EngineLog.Warning($"What the community has shown cannot be kept or found: {error.Message}"); }
            });
    }
}
