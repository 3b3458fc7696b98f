using System.Globalization;
using System.Net;
using Engine.Storage;

namespace Engine.Web;

/// <summary>Finds out which users have the two ends of a connection within this machine.</summary>
/// <remarks>Systems without a table of connections do not tell, and everybody counts as this user.</remarks>
public static class LocalConnection
{
    private const string Listening = "0A", NoFile = "0";
    private const uint Administrator = 0;
    private const int Attempts = 3;

    /// <summary>Lower numbers are no people but parts of the machine, such as a web server or what runs containers.</summary>
    private const uint FirstPerson = 1000;
    private static readonly string[] tables = ["/proc/self/net/tcp", "/proc/self/net/tcp6"];

    /// <summary>
    /// Returns false if the client belongs to another user. The administrator may connect: some systems pass on connections in that name.
    /// </summary>
    public static bool IsFromThisUser(IPEndPoint client, IPEndPoint server)
    {
        var (other, taker, listener) = FindUsers(client, server);
        if (other == (taker ?? listener) || other == Administrator) return true;
        EngineLog.Warning($"Another user's program, or one that had left already, was refused at port {server.Port}.");
        return false;
    }

    /// <summary>Returns false if another person has the port to which this program has connected.</summary>
    public static bool IsToThisUser(IPEndPoint client, IPEndPoint server)
    {
        var (own, taker, listener) = FindUsers(client, server);
        return MayHear(taker) && MayHear(listener);

        bool MayHear(uint? other) => other == own || other is null or < FirstPerson;
    }

    private static (uint? Caller, uint? Taker, uint? Listener) FindUsers(IPEndPoint client, IPEndPoint server)
    {
        var (near, far, anywhere) = (NameOf(client), NameOf(server), NameOf(new(IPAddress.Any, server.Port)));
        uint? caller = null, taker = null, listener = null;
        // The table changes while it is read, and a row can be missed.
        for (var attempt = 1; attempt <= Attempts && (caller is null || (taker ?? listener) is null); attempt++)
        {
            foreach (var row in Rows(far[^5..]))
            {
                var (from, to, state, user, file) = (row[1], row[2], row[3], uint.Parse(row[7], CultureInfo.InvariantCulture), row[9]);
                if (file == NoFile) continue; // closed, or not taken yet: many systems list that as the administrator's
                if (Is(from, near) && Is(to, far)) caller = user;
                else if (Is(from, far) && Is(to, near)) taker = user;
                // While somebody has the port at this address, another user can have it at [::].
                else if (state == Listening && (Is(from, far) || Is(from, anywhere) && listener is null)) listener = user;
            }
        }
        return (caller, taker, listener);

        static bool Is(string place, string name) => place.EndsWith(name, StringComparison.Ordinal);
    }

    private static string[][] Rows(string port)
    {
        try
        {
            return [.. tables.Where(File.Exists).SelectMany(File.ReadLines).Where(line => line.Contains(port, StringComparison.Ordinal))
                .Select(static line => line.Split(' ', StringSplitOptions.RemoveEmptyEntries))];
        }
        catch (Exception error) when (SafeFile.IsOutOfReach(error)) { return []; }
    }

    /// <summary>As in the table. The port alone is not enough: another user can have the same one at 127.0.0.2.</summary>
    private static string NameOf(IPEndPoint end) => $"{BitConverter.ToUInt32(end.Address.MapToIPv4().GetAddressBytes()):X8}:{end.Port:X4}";
}
