using System.Net;
using System.Net.Sockets;
using Engine.Time;

namespace App.Tests.Training;

/// <summary>Hands out videos: whole ones, one that stops halfway ("slow" until it is told to go on, "cut" for good), and none for "missing".</summary>
internal sealed class VideoServer : IDisposable
{
    public const int Size = 1_250_000;

    private readonly HttpListener server = new();
    private readonly ManualResetEventSlim goesOn = new();

    public VideoServer()
    {
        using (var probe = new TcpListener(IPAddress.Loopback, 0))
        {
            probe.Start();
            Address = $"http://127.0.0.1:{((IPEndPoint)probe.LocalEndpoint).Port}/";
        }
        server.Prefixes.Add(Address);
        server.Start();
        _ = Serve();
    }

    public string Address { get; }
    public List<string> Seen { get; } = [];

    public void GoOn() => goesOn.Set();

    public void Dispose()
    {
        goesOn.Set();
        server.Close();
    }

    private async Task Serve()
    {
        while (server.IsListening)
        {
            HttpListenerContext context;
            try { context = await server.GetContextAsync().ConfigureAwait(false); }
            catch (Exception error) when (error is HttpListenerException or ObjectDisposedException) { return; }
            _ = Task.Run(() => Answer(context));
        }
    }

    private void Answer(HttpListenerContext context)
    {
        var (asked, answer) = (context.Request, context.Response);
        var path = asked.Url!.AbsolutePath;
        lock (Seen) Seen.Add($"{asked.HttpMethod} {path}");
        if (path.Contains("missing")) answer.StatusCode = 404;
        else
        {
            answer.ContentLength64 = Size;
            if (asked.HttpMethod != "HEAD") Send(path, answer);
        }
        try { answer.Close(); }
        catch (Exception) { } // the caller has gone, or the answer was never whole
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
                using (RealWork.WaitForClock()) goesOn.Wait(TimeSpan.FromSeconds(20));
            answer.OutputStream.Write(new byte[Size / 2]);
        }
        catch (Exception) { } // given up by the caller
    }
}
