using System.Net;
using System.Net.Sockets;

/// <summary>A local web server that gives each answer on a thread of its own.</summary>
internal sealed class TestServer : IDisposable
{
    private readonly HttpListener server = new();
    private readonly Action<HttpListenerContext> answer;

    public TestServer(Action<HttpListenerContext> answer)
    {
        this.answer = answer;
        using (var probe = new TcpListener(IPAddress.Loopback, 0))
        {
            probe.Start();
            Port = ((IPEndPoint)probe.LocalEndpoint).Port;
        }
        server.Prefixes.Add($"http://127.0.0.1:{Port}/");
        server.Prefixes.Add($"http://localhost:{Port}/");
        Start();
    }

    public int Port { get; }
    public string Address => $"http://127.0.0.1:{Port}";

    public void Start()
    {
        server.Start();
        _ = Serve();
    }

    public void Stop() => server.Stop();
    public void Dispose() => server.Close();

    private async Task Serve()
    {
        while (server.IsListening)
        {
            HttpListenerContext context;
            try { context = await server.GetContextAsync().ConfigureAwait(false); }
            catch (Exception error) when (error is HttpListenerException or ObjectDisposedException) { return; }
            _ = Task.Run(() => answer(context));
        }
    }
}
