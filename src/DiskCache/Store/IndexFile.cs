using System.Buffers;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using Microsoft.Win32.SafeHandles;

namespace DiskCache.Store;

/// <summary>A record as it was read; a damaged document may lack either text.</summary>
internal readonly record struct IndexRecord(string? Key, string? Value);

/// <summary>
/// One JSON document of records. It grows in place: new records overwrite its closing brackets, so that it is a whole
/// document after every write, whatever its size. A later record for a key replaces the earlier one.
/// </summary>
internal sealed class IndexFile(string path, string listType, string recordType) : IDisposable
{
    private static readonly JsonWriterOptions readable = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    private readonly byte[] head = Encoding.UTF8.GetBytes($$"""{"$type":"{{listType}}","$values":[""");
    private readonly byte[] recordHead = Encoding.UTF8.GetBytes($"{{\"$type\":\"{recordType}\"");
    private readonly ArrayBufferWriter<byte> text = new();
    private readonly Utf8JsonWriter json = new(Stream.Null, readable);
    private SafeFileHandle? file;
    private long length;
    private int added;

    public bool Exists => File.Exists(path);

    /// <summary>Records in the document, replaced ones included.</summary>
    public int Records { get; private set; }

    /// <summary>False when the document must be written anew before it can grow.</summary>
    public bool CanGrow { get; private set; }

    /// <summary>Prepares a record for the next <see cref="Append"/> or <see cref="Replace"/>.</summary>
    public void Add(string key, string value)
    {
        text.Write(","u8);
        json.Reset(text);
        json.WriteStartObject();
        json.WriteString("$type"u8, recordType);
        json.WriteString("Key"u8, key);
        json.WriteString("Value"u8, value);
        json.WriteEndObject();
        json.Flush();
        added++;
    }

    public void Append()
    {
        if (added == 0) return;
        CanGrow = false; // until this write has succeeded
        file ??= File.OpenHandle(path, FileMode.Open, FileAccess.ReadWrite, FileShare.ReadWrite | FileShare.Delete);
        Write(file, length - 2);
    }

    public void Replace()
    {
        CanGrow = false;
        Records = 0;
        file?.Dispose();
        file = null;
        var fresh = File.OpenHandle(path + ".new", FileMode.Create, FileAccess.ReadWrite, FileShare.ReadWrite | FileShare.Delete);
        try
        {
            RandomAccess.Write(fresh, head, 0);
            Write(fresh, head.Length);
            File.Move(path + ".new", path, overwrite: true);
            file = fresh;
        }
        catch
        {
            CanGrow = false;
            fresh.Dispose();
            throw;
        }
    }

    /// <summary>All records, or as many as a damaged document still holds.</summary>
    public List<IndexRecord> Read()
    {
        Forget();
        ReadOnlySpan<byte> document = File.ReadAllBytes(path);
        length = document.Length;
        if (document.StartsWith("\uFEFF"u8)) document = document["\uFEFF"u8.Length..];
        List<IndexRecord> records;
        try { records = ReadDocument(document); }
        catch (Exception error) when (error is JsonException or InvalidOperationException) { records = Salvage(document); }
        Records = records.Count;
        return records;
    }

    /// <summary>Lets go of the file; it is written anew before it grows again.</summary>
    public void Forget()
    {
        file?.Dispose();
        file = null;
        CanGrow = false;
        Records = 0;
    }

    public void Dispose() => Forget();

    private void Write(SafeFileHandle target, long at)
    {
        text.Write("]}"u8);
        // Only the first record of a document has no comma before it.
        var bytes = text.WrittenSpan[(Records == 0 && added > 0 ? 1 : 0)..];
        try
        {
            RandomAccess.Write(target, bytes, at);
            length = at + bytes.Length;
            Records += added;
            CanGrow = true;
        }
        finally
        {
            text.ResetWrittenCount();
            added = 0;
        }
    }

    private List<IndexRecord> ReadDocument(ReadOnlySpan<byte> document)
    {
        var records = new List<IndexRecord>();
        var reader = new Utf8JsonReader(document);
        Expect(ref reader, JsonTokenType.StartObject);
        while (Next(ref reader) == JsonTokenType.PropertyName)
        {
            if (reader.ValueTextEquals("$type"u8)) ExpectText(ref reader, listType);
            else if (reader.ValueTextEquals("$values"u8))
            {
                Expect(ref reader, JsonTokenType.StartArray);
                while (Next(ref reader) != JsonTokenType.EndArray) records.Add(ReadRecord(ref reader));
                // Others may have laid the document out in their own way.
                CanGrow = length == document.Length && document[(int)reader.BytesConsumed..].SequenceEqual("}"u8);
            }
            else reader.Skip();
        }
        if (reader.Read()) throw new JsonException();
        return records;
    }

    private List<IndexRecord> Salvage(ReadOnlySpan<byte> document)
    {
        CanGrow = false;
        var records = new List<IndexRecord>();
        // Inside a text the quotes are escaped, so a record's head is found nowhere else.
        while (document.IndexOf(recordHead) is >= 0 and var start)
        {
            document = document[start..];
            var reader = new Utf8JsonReader(document, isFinalBlock: false, default);
            try
            {
                Next(ref reader);
                records.Add(ReadRecord(ref reader));
            }
            catch (Exception error) when (error is JsonException or InvalidOperationException) { } // this one is lost
            document = document[recordHead.Length..];
        }
        return records;
    }

    private IndexRecord ReadRecord(ref Utf8JsonReader reader)
    {
        if (reader.TokenType != JsonTokenType.StartObject) throw new JsonException();
        string? key = null, value = null;
        while (Next(ref reader) == JsonTokenType.PropertyName)
        {
            if (reader.ValueTextEquals("$type"u8)) ExpectText(ref reader, recordType);
            else if (reader.ValueTextEquals("Key"u8)) key = Text(ref reader);
            else if (reader.ValueTextEquals("Value"u8)) value = Text(ref reader);
            else if (!reader.TrySkip()) throw new JsonException();
        }
        return new(key, value);
    }

    private static JsonTokenType Next(ref Utf8JsonReader reader) => reader.Read() ? reader.TokenType : throw new JsonException();

    private static string? Text(ref Utf8JsonReader reader)
    {
        Next(ref reader);
        return reader.GetString();
    }

    private static void Expect(ref Utf8JsonReader reader, JsonTokenType token)
    {
        if (Next(ref reader) != token) throw new JsonException();
    }

    private static void ExpectText(ref Utf8JsonReader reader, string text)
    {
        Next(ref reader);
        if (!reader.ValueTextEquals(text)) throw new JsonException();
    }
}
