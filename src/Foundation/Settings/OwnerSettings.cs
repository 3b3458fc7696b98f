using Engine.Storage;
using Foundation.Logging;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Foundation.Settings;

/// <summary>
/// Values that only the owner of real devices has, such as what they want to hear before they take new firmware. They
/// stand in settings.json in the user's folder, never in the program.
/// </summary>
public static class OwnerSettings
{
    private static readonly ILog log = LogManager.GetLogger(typeof(OwnerSettings));

    private static string FilePath => Path.Combine(Folders.User, "settings.json");

    /// <summary>None when the file or the name is missing.</summary>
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
