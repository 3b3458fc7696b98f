using Engine.Storage;
using Foundation.Logging;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Foundation.Settings;

/// <summary>
/// Values that are known only to the owners of real devices, such as the keys that the devices demand before a firmware update. They are
/// read from settings.json in the user's folder and never packaged with the program.
/// </summary>
public static class OwnerSettings
{
    private static readonly ILog log = LogManager.GetLogger(typeof(OwnerSettings));

    private static string FilePath => Path.Combine(Folders.User, "settings.json");

    /// <summary>Returns the text of that name; null if the file or the name is missing.</summary>
    public static string? Text(string name)
    {
        try { return File.Exists(FilePath) ? (string?)JObject.Parse(File.ReadAllText(FilePath))[name] : null; }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or JsonException or ArgumentException)
        {
            log.Error($"{FilePath} cannot be read", error);
            return null;
        }
    }
}
