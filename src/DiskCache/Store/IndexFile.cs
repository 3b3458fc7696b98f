using System.Buffers;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using Engine.Storage;
using Microsoft.Win32.SafeHandles;

namespace DiskCache.Store;

/// <summary>A record as read from the document; either text may be missing in a damaged one.</summary>
internal readonly record struct IndexRecord(string? Key, string? Value);

/// <summary>
/// One JSON document of records. New records overwrite its closing brackets, so that it is a complete document after every write, without
/// being rewritten. A later record for a key replaces the earlier one.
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

    /// <summary>The number of records in the document, including replaced ones.</summary>
    public int Records { get; private set; }

    /// <summary>False if the document must be rewritten before records can be appended.</summary>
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
        CanGrow = false; // stays false if this write fails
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

    /// <summary>Reads all records; from a damaged document, those that are still readable.</summary>
    public List<IndexRecord> Read()
    {
        Forget();
        ReadOnlySpan<byte> document = SafeFile.Read(path, static bytes => bytes);
        length = document.Length;
        var records = new List<IndexRecord>(document.Length / 100);
        var isWhole = document.StartsWith(head) && document.EndsWith("]}"u8);
        if (isWhole) document = document[head.Length..];
        // Quotes inside texts are escaped, so the head of a record cannot occur within one.
        while (document.IndexOf(recordHead) is >= 0 and var start)
        {
            isWhole &= start == (records.Count == 0 ? 0 : 1);
            document = document[start..];
            if (ReadRecord(document, out var size) is { } record) records.Add(record);
            else isWhole = false;
            document = document[size..];
        }
        Records = records.Count;
        CanGrow = isWhole && document.Length == 2;
        return records;
    }

    /// <summary>Closes the file. It must be rewritten before records can be appended again.</summary>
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
        // Every record begins with a comma, which the first one of a document must not have.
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

    /// <summary>Reads the record at the beginning of the text; null if it is damaged.</summary>
    private IndexRecord? ReadRecord(ReadOnlySpan<byte> text, out int size)
    {
        var rest = text[recordHead.Length..];
        if (TakeText(ref rest, ",\"Key\":\""u8, out var key) && TakeText(ref rest, "\",\"Value\":\""u8, out var value)
            && rest.StartsWith("\"}"u8))
        {
            size = text.Length - rest.Length + 2;
            return new(key, value);
        }

        // Other programs may have written the record, with escaped characters or unknown members.
        var reader = new Utf8JsonReader(text, isFinalBlock: false, default);
        try
        {
            (key, value) = (null, null);
            Next(ref reader);
            while (Next(ref reader) == JsonTokenType.PropertyName)
            {
                var (isKey, isValue) = (reader.ValueTextEquals("Key"u8), reader.ValueTextEquals("Value"u8));
                Next(ref reader);
                if (isKey) key = reader.GetString();
                else if (isValue) value = reader.GetString();
                else if (!reader.TrySkip()) throw new JsonException();
            }
            size = (int)reader.BytesConsumed;
            return new(key, value);
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException)
        {
            size = recordHead.Length;
            return null;
        }
    }

    /// <summary>
    /// Reads <paramref name="head"/> and the text after it up to the closing quote; fails if the text contains escaped characters.
    /// </summary>
    private static bool TakeText(ref ReadOnlySpan<byte> rest, ReadOnlySpan<byte> head, out string? text)
    {
        text = null;
        if (!rest.StartsWith(head)) return false;
        var end = rest[head.Length..].IndexOfAny((byte)'"', (byte)'\\');
        if (end < 0 || rest[head.Length + end] != '"') return false;
        text = Encoding.UTF8.GetString(rest.Slice(head.Length, end));
        rest = rest[(head.Length + end)..];
        return true;
    }

    private static JsonTokenType Next(ref Utf8JsonReader reader) => reader.Read() ? reader.TokenType : throw new JsonException();
}
