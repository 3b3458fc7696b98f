using System.Security.Cryptography;
using System.Text;
using Engine;
using Engine.Storage;
using Microsoft.AspNetCore.Http;

namespace LocalServices.Hosting;

/// <summary>
/// Where the services answer. Every user of this machine can reach the port, but the first path segment is a secret that only
/// the programs of the folder's owner can read.
/// </summary>
internal sealed record PrivateAddress(int Port, string Secret)
{
    /// <summary>
    /// Reads the address that the last run has left in the file; null before the first run. An address without a secret gets
    /// one.
    /// </summary>
    public static PrivateAddress? Read(string file) =>
        Uri.TryCreate(SafeFile.Read(file, Encoding.UTF8.GetString), UriKind.Absolute, out var address) && address.IsLoopback
            ? new(address.Port, address.AbsolutePath[1..] is var secret && SecretSegment.IsOne(secret) ? secret : SecretSegment.New())
            : null;

    /// <summary>Without a slash at the end.</summary>
    public override string ToString() => $"http://127.0.0.1:{Port}/{Secret}";

    /// <summary>
    /// Whether the request's path begins with the secret, which is then taken off: routes and services know only what follows.
    /// </summary>
    public bool Opens(HttpRequest request)
    {
        var path = request.Path.Value ?? "";
        var end = path.IndexOf('/', Math.Min(1, path.Length));
        if (end < 0) end = path.Length;
        // The comparison takes the same time wherever a guess goes wrong.
        var (asked, right) = (Encoding.UTF8.GetBytes(path[..end]), Encoding.UTF8.GetBytes("/" + Secret));
        if (!CryptographicOperations.FixedTimeEquals(asked, right)) return false;
        request.Path = path[end..];
        return true;
    }
}
