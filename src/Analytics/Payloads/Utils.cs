using System.Net;
using System.Text;
using Engine.Time;

namespace Analytics.Payloads;

public static class Utils
{
    /// <summary>Whole milliseconds since 1970.</summary>
    public static long GetTimestamp() => (Clock.UtcNow - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;

    public static string GetGUID() => Guid.NewGuid().ToString();

    public static long GetUTF8Length(string text) => Encoding.UTF8.GetByteCount(text);

    public static string Base64EncodeString(string text) => Convert.ToBase64String(StringToBytes(text));

    public static byte[] StringToBytes(string text) => Encoding.UTF8.GetBytes(text);

    /// <summary>The map as a form-encoded query; all its values are texts.</summary>
    public static string ToQueryString(IEnumerable<KeyValuePair<string, object?>> map) =>
        "?" + string.Join('&', map.Select(entry => $"{WebUtility.UrlEncode(entry.Key)}={WebUtility.UrlEncode((string?)entry.Value)}"));

    public static void CheckArgument(bool condition, string message)
    {
        if (!condition) throw new ArgumentException(message);
    }
}
