using System.Net;
using System.Security.Cryptography;
using Engine.Time;
using Engine.Web;

namespace Engine.Machine;

/// <summary>
/// Leads the browser to a private address. Every user of the machine can read the arguments of running programs, so the browser is started
/// with an address of this class instead, which leads there only for the user of this program.
/// </summary>
internal sealed class BrowserDoor : IDisposable
{
    private const int Attempts = 20;
    private readonly HttpListener listener;
    private readonly Uri destination;

    private BrowserDoor(HttpListener listener, int port, Uri destination)
    {
        this.listener = listener;
        this.destination = destination;
        Address = new($"http://127.0.0.1:{port}/{RandomNumberGenerator.GetHexString(32, lowercase: true)}");
        Task.Run(Serve).Unawaited();
    }

    public Uri Address { get; }

    /// <summary>Opens a door that stays open until it is disposed, because browsers may load a page twice.</summary>
    public static BrowserDoor To(Uri destination)
    {
        for (var attempt = 1; ; attempt++)
        {
            var port = RandomNumberGenerator.GetInt32(49152, 65536);
            var listener = new HttpListener { Prefixes = { $"http://127.0.0.1:{port}/" } };
            try
            {
                listener.Start();
                return new(listener, port, destination);
            }
            catch (HttpListenerException)
            {
                listener.Close();
                if (attempt == Attempts) throw;
            }
        }
    }

    public void Dispose() => listener.Close();

    private async Task Serve()
    {
        try
        {
            while (true)
            {
                var visit = await listener.GetContextAsync();
                using var answer = visit.Response;
                answer.Headers["Referrer-Policy"] = "no-referrer";
                answer.Headers["Cache-Control"] = "no-store";
                if (visit.Request.RawUrl == Address.AbsolutePath
                    && LocalConnection.IsFromThisUser(visit.Request.RemoteEndPoint, visit.Request.LocalEndPoint))
                    answer.Redirect(destination.AbsoluteUri);
                else answer.StatusCode = (int)HttpStatusCode.NotFound;
            }
        }
        catch (Exception error) when (error is HttpListenerException or ObjectDisposedException) { } // the door is closed
    }
}
