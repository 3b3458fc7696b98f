using System.Diagnostics.CodeAnalysis;
using System.Net;
using App.AccountService;
using Engine.Injection;
using Engine.Time;
using Newtonsoft.Json.Linq;

namespace App.Tests.Videos;

/// <summary>
/// Serves videos by name: "slow" pauses halfway until <see cref="GoOn"/>, "cut" breaks off halfway, "missing" is not found,
/// and all others are complete.
/// </summary>
internal sealed class VideoServer : IDisposable
{
    public const int Size = 1_250_000;

    private readonly TestServer server;
    private readonly ManualResetEventSlim goesOn = new();
    private int waiting;

    public VideoServer() => server = new(Answer);

    public string Address => server.Address + "/";
    public List<string> Seen { get; } = [];

    /// <summary>What a correction has added to all videos, in bytes.</summary>
    public int Correction { get; set; }

    /// <summary>
    /// Continues the paused downloads and returns once none waits any longer: until then the clock would run ahead of the
    /// answers.
    /// </summary>
    public void GoOn()
    {
        goesOn.Set();
        SpinWait.SpinUntil(() => Volatile.Read(ref waiting) == 0, TimeSpan.FromSeconds(20));
    }

    public void Dispose()
    {
        goesOn.Set();
        server.Dispose();
    }

    private void Answer(HttpListenerContext context)
    {
        var (asked, answer) = (context.Request, context.Response);
        var path = asked.Url!.AbsolutePath;
        lock (Seen) Seen.Add($"{asked.HttpMethod} {path}");
        if (path.Contains("missing")) answer.StatusCode = 404;
        else
        {
            answer.ContentLength64 = Size + Correction;
            if (asked.HttpMethod != "HEAD") Send(path, answer);
        }
        try { answer.Close(); }
        catch (Exception) { } // the client has disconnected, or the answer is incomplete
    }

    private void Send(string path, HttpListenerResponse answer)
    {
        try
        {
            answer.OutputStream.Write(new byte[Size / 2]);
            answer.OutputStream.Flush();
            if (path.Contains("cut"))
            {
                answer.Abort();
                return;
            }
            if (path.Contains("slow"))
            {
                Interlocked.Increment(ref waiting);
                using (RealWork.WaitForClock()) goesOn.Wait(TimeSpan.FromSeconds(20));
                Interlocked.Decrement(ref waiting);
            }
            answer.OutputStream.Write(new byte[Size / 2 + Correction]);
        }
        catch (Exception) { } // the client has disconnected
    }
}

/// <summary>Gives the app the address of the <see cref="VideoServer"/>.</summary>
internal sealed class VideoServerInstaller(string address) : Installer
{
    public override void InstallBindings() => Bind<Configuration>().ToInterfaces().With(address);
}

file sealed class Configuration(string address) : IConfigurationManagerFacade
{
    public bool GetCustomApplicationValue(string urlIdentifier, [NotNullWhen(true)] out JToken? url) =>
        (url = urlIdentifier == "videopath" ? (JToken)address : null) is not null;
    public bool GetApplicationEndpoint(string urlIdentifier, [NotNullWhen(true)] out JToken? url) => (url = null) is not null;
}
