using System.Text;
using Engine.Storage;
using Foundation.Logging;
using Newtonsoft.Json;

namespace ModelToolkit.Utilities;

/// <summary>Whole objects in files of their own. A file never says which type it becomes.</summary>
public static class FileSerializer
{
    // One object can stand in several places of what is kept.
    private static readonly JsonSerializerSettings settings = new() { PreserveReferencesHandling = PreserveReferencesHandling.Objects };

    /// <summary>Null if there is no such file or it cannot be read.</summary>
    public static T? Load<T>(string filename) where T : class
    {
        if (!File.Exists(filename)) return null;
        try { return JsonConvert.DeserializeObject<T>(File.ReadAllText(filename, Encoding.UTF8), settings); }
        catch (Exception error)
        {
            ZEKOLogger.LogDebug(ModelSDKLogCategories.FileSerializer, error.Message);
            return null;
        }
    }

    public static void Save<T>(string filename, T data)
        where T : class => SafeFile.Write(filename, JsonConvert.SerializeObject(data, settings));
}
