using System.Diagnostics;

/// <summary>A message bus of its own, which ends with this object.</summary>
internal sealed class PrivateBus : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("companion-bus-").FullName;
    private readonly Process daemon;

    /// <param name="forbidden">A service to which the bus passes no calls, as where the user is in no group that may use it.</param>
    public PrivateBus(string forbidden = "")
    {
        Address = $"unix:abstract={Path.GetFileName(folder)}"; // a path may be too long for a socket, or have a space
        var rules = Path.Combine(folder, "rules");
        // Programs stay anonymous: the bus refuses users that the system has no name for, as in some containers.
        File.WriteAllText(rules, $"""
            <busconfig>
              <type>session</type>
              <listen>{Address}</listen>
              <auth>ANONYMOUS</auth>
              <allow_anonymous/>
              <policy context="default">
                <allow send_destination="*" eavesdrop="true"/>
                <allow eavesdrop="true"/>
                <allow own="*"/>
                {(forbidden == "" ? "" : $"<deny send_destination=\"{forbidden}\"/>")}
              </policy>
            </busconfig>
            """);
        daemon = Process.Start(new ProcessStartInfo("dbus-daemon", ["--nofork", "--nopidfile", "--config-file=" + rules, "--print-address"])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        })!;
        daemon.StandardOutput.ReadLine(); // the bus prints its address once it accepts connections
    }

    public string Address { get; }

    public void Dispose()
    {
        daemon.Kill();
        daemon.WaitForExit();
        Directory.Delete(folder, recursive: true);
    }
}
