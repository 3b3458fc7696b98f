namespace App.Data.Serialization;

/// <summary>Keeps one kind of record as a file. What cannot be read fails; what to do then is the caller's affair.</summary>
public interface ISerializer<T> where T : class
{
    /// <summary>None when there is no such file.</summary>
    T? Load(string filename, string path);

    /// <summary>
    /// Reads the file over a record, which may be of another kind: what the file does not name keeps its value. Without a
    /// record a new one is made.
    /// </summary>
    TRecord? LoadOverwrite<TRecord>(string filename, string path, TRecord? objectToOverwrite) where TRecord : class;
    void Save(T model, string filename, string path);
    void Delete(string filename, string path);
    T Deserialize(string rawJson);
    bool HasSave(string filename, string path);
}
