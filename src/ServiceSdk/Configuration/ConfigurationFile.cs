using System.Text;
using Engine.Content;
using Engine.Storage;
using Foundation.Logging;

namespace ServiceSdk.Configuration;

/// <summary>A configuration's last good copy on disk, and the one that comes with the program.</summary>
internal sealed class ConfigurationFile<T>(string name, Func<string, T> parse) where T : class
{
    private static readonly ILog log = LogManager.GetLogger<ConfigurationManager>();

    private string CachePath => Path.Combine(ConfigurationManager.CacheFolder, name + ".json");

    /// <summary>Reads the text and, if that succeeds, stores it; returns what was read.</summary>
    public T Store(string text)
    {
        var read = parse(text);
        SafeFile.TryWriteReplaceable(CachePath, Encoding.UTF8.GetBytes(text));
        return read;
    }

    public T? Load()
    {
        var isCached = File.Exists(CachePath);
        if (isCached && SafeFile.TryRead(CachePath, bytes => parse(Encoding.UTF8.GetString(bytes))) is { } cached)
        {
            log.Info("Using cached configs");
            return cached;
        }
        if (isCached) log.Error("Cached configuration is corrupted");
        if (Packaged.File(name + ".json") is null) return null;
        log.Info("Using baked configs");
        return Packaged.Read(name, parse);
    }

    public void Forget() => File.Delete(CachePath);
}
