using System.Net.Sockets;
using System.Runtime.InteropServices;

/// <summary>Another user of this machine.</summary>
internal static class Stranger
{
    public const int Person = 65534, WebServer = 33;

    /// <summary>Makes a socket that belongs to that user; skips the test where that cannot be done.</summary>
    public static Socket NewSocket(int user = Person, AddressFamily family = AddressFamily.InterNetwork)
    {
        Assert.SkipUnless(OperatingSystem.IsLinux() && Environment.UserName == "root", "Only the administrator can act as another user.");
        ActAs(user);
        try { return new(family, SocketType.Stream, ProtocolType.Tcp); }
        finally { ActAs(0); }
    }

    /// <summary>What this thread makes from now on belongs to that user.</summary>
    [DllImport("libc", EntryPoint = "setfsuid")]
    private static extern int ActAs(int user);
}
