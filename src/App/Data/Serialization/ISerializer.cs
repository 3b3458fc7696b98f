namespace App.Data.Serialization;

/// <summary>Stores one kind of record as a file. Throws if a file cannot be read; the caller decides how to continue.</summary>
public interface ISerializer<T> where T : class
{
    /// <summary>Returns null if the file does not exist.</summary>
    T? Load(string filename, string path);

    /// <summary>
    /// Reads the file into an existing record, which may be of another type: values that are missing in the file are not
    /// changed. Without a record a new one is created.
    /// </summary>
    TRecord? LoadOverwrite<TRecord>(string filename, string path, TRecord? objectToOverwrite) where TRecord : class;
    void Save(T model, string filename, string path);
    void Delete(string filename, string path);
    T Deserialize(string rawJson);
    bool HasSave(string filename, string path);
}
