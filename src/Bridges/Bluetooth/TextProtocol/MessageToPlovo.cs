/*
 * Splits a text at '|' and converts a field only when it is asked for. Call AssertParameterCount
 * first: a missing field would otherwise throw IndexOutOfRangeException, which
 * NativeMessageInterpreter takes for a subscriber's failure.
 */
using System.Globalization;
using System.Text;
using Foundation.Logging;

namespace Bridges.Bluetooth.TextProtocol;

/// <summary>Reads a text of the native module. Index 0 is the event's name, its parameters begin at 1.</summary>
internal readonly struct MessageToPlovo(string message)
{
    private const string Absent = "%";
    private static readonly ILog log = LogManager.GetLogger(typeof(MessageToPlovo));

    private readonly string[] parts = message.Split('|');

    public string MessageType => parts[0];

    public void AssertParameterCount(int expectedCount)
    {
        // The name counts as a part: "MtuSizeChanged|a|23" has 3 parts for 2 parameters. The
        // number in the exception includes the name.
        if (parts.Length != expectedCount + 1)
            throw new FormatException($"Message has the wrong number of arguments: {MessageType}/{parts.Length}");
    }

    public string Token(int index) => parts[index];

    /// <summary>
    /// Lower case lets UUIDs be compared as texts, however the module spells them.
    /// </summary>
    public string UUID(int index) => parts[index].ToLowerInvariant();

    public string? String(int index) => Bytes(index) is { } bytes ? Encoding.UTF8.GetString(bytes) : null;

    /// <summary>
    /// "%" cannot occur in Base64, so it is distinct from an empty field, which gives an empty
    /// array.
    /// </summary>
    public byte[]? Bytes(int index) => parts[index] == Absent ? null : Convert.FromBase64String(parts[index]);

    public int Int(int index) => int.Parse(parts[index], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture);

    public Guid? OptionalGuid(int index)
    {
        var text = parts[index];
        if (text is "" or Absent) return null;
        // An unreadable GUID costs only this field; the rest of the event is still delivered.
        try { return Guid.Parse(text); }
        catch (FormatException error)
        {
            log.Warn($"Not a valid GUID: '{text}'", error);
            return null;
        }
    }

    /// <summary>Parses the parameter as an enum member, given by its exact name or its number.</summary>
    public T Member<T>(int index) where T : struct, Enum =>
        Enum.TryParse<T>(parts[index], out var member) && Enum.IsDefined(member)
            ? member
            : throw new FormatException($"'{parts[index]}' is no {typeof(T).Name}");
}
