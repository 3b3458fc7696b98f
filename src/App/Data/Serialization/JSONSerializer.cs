using Engine.Storage;
using Engine.Web;
using Foundation.Logging;
using Newtonsoft.Json;

namespace App.Data.Serialization;

/// <summary>Stores records as indented JSON. A file is always complete, even if the program is killed while it saves.</summary>
public sealed class JSONSerializer<T> : ISerializer<T> where T : class
{
    private readonly IMoskLogger logger = new MoskLogger<JSONSerializer<T>>();

    public T? Load(string filename, string path) => LoadOverwrite<T>(filename, path, null);

    public TRecord? LoadOverwrite<TRecord>(string filename, string path, TRecord? objectToOverwrite) where TRecord : class
    {
        var file = Path.Combine(path, filename);
        string text;
        if (file.Contains("://", StringComparison.Ordinal)) text = Download(file);
        else
        {
            // File.Exists would also say no while the disk is out of reach, and the file would then be replaced by an empty one.
            try { text = File.ReadAllText(file); }
            catch (Exception error) when (SafeFile.IsMissing(error))
            {
                logger.Info("No save data found to load. Path" + file);
                return null;
            }
        }
        if (objectToOverwrite is null) return Read<TRecord>(text);
        WithoutNulls.Fill(objectToOverwrite, text, PersistedFields.Settings);
        return objectToOverwrite;
    }

    public void Save(T model, string filename, string path) =>
        SafeFile.Write(Path.Combine(path, filename), JsonConvert.SerializeObject(model, PersistedFields.Settings));

    public void Delete(string filename, string path)
    {
        var file = Path.Combine(path, filename);
        if (!File.Exists(file))
        {
            logger.Warning("No save data found to delete. Path: " + file);
            return;
        }
        logger.Info("Deleting persistant data. Path: " + file);
        File.Delete(file);
    }

    public T Deserialize(string rawJson) => Read<T>(rawJson);

    public bool HasSave(string filename, string path)
    {
        var file = Path.Combine(path, filename);
        return File.Exists(file) && WithoutNulls.Read<T>(File.ReadAllText(file), PersistedFields.Settings) is not null;
    }

    private static TRecord Read<TRecord>(string text) where TRecord : class =>
        WithoutNulls.Read<TRecord>(text, PersistedFields.Settings) ?? throw new JsonSerializationException("The text holds no record.");

    /// <summary>The caller blocks until this returns, so the request must not need the main thread.</summary>
    private static string Download(string address)
    {
        var call = WebCall.Get(address);
        Task.Run(call.Send).Wait();
        return call.Result == WebResult.Success ? call.Text : throw new IOException(call.Error);
    }
}
