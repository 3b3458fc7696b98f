namespace Engine.Machine;

/// <summary>Finds out which user of this machine has connected to a port of this program.</summary>
internal static class LocalConnection
{
    private const string Loopback = "0100007F", Listening = "0A", Administrator = "0";
    private const int Attempts = 3;
    private static readonly string[] tables = ["/proc/self/net/tcp", "/proc/self/net/tcp6"];

    /// <summary>
    /// Returns false if the client belongs to another user. The administrator may connect: some systems pass on connections in that name.
    /// Systems without such a table do not tell, and all clients count as this user's.
    /// </summary>
    public static bool IsOfThisUser(int clientPort, int serverPort)
    {
        for (var attempt = 1; ; attempt++)
        {
            var (own, client) = FindUsers(clientPort, serverPort);
            if (own is null) return true;
            // The table changes while it is read, and a row can be missed.
            if (client is not null || attempt == Attempts) return client == own || client == Administrator;
        }
    }

    private static (string? Own, string? Client) FindUsers(int clientPort, int serverPort)
    {
        var (server, client) = ($"{Loopback}:{serverPort:X4}", $"{Loopback}:{clientPort:X4}");
        string? own = null, other = null;
        foreach (var line in tables.Where(File.Exists).SelectMany(File.ReadLines)
            .Where(line => line.Contains(server, StringComparison.Ordinal)))
        {
            var row = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            var from = row[1];
            var to = row[2];
            var state = row[3];
            var user = row[7];
            if (state == Listening) own = user;
            else if (from.EndsWith(client, StringComparison.Ordinal) && to.EndsWith(server, StringComparison.Ordinal)) other = user;
        }
        return (own, other);
    }
}
