using System.Net;
using System.Text;
using Engine.Time;
using Engine.Web;

namespace ServiceSdk.Native;

/// <summary>
/// The local address to which the browser comes back. It serves one visit to one path; the visit's query is handled before
/// the browser gets its page.
/// </summary>
internal sealed class BrowserReturn : IDisposable
{
    private readonly string path;
    private readonly Func<string, Task<string>> take;
    private readonly HttpListener listener;
    private volatile bool isTaken;

    private BrowserReturn(HttpListener listener, int port, string path, Func<string, Task<string>> take)
    {
        (this.listener, this.path, this.take) = (listener, path, take);
        Address = $"http://127.0.0.1:{port}{path}";
        Task.Run(Serve).Unawaited();
    }

    public string Address { get; }

    /// <summary>Takes the first port that is free; null if all are in use.</summary>
    /// <param name="take">Gets the visit's query without its question mark, on any thread, and gives the page to show.</param>
    public static BrowserReturn? Open(IEnumerable<int> ports, string path, Func<string, Task<string>> take)
    {
        foreach (var port in ports)
        {
            var listener = new HttpListener { Prefixes = { $"http://127.0.0.1:{port}/" } };
            try
            {
                listener.Start();
                return new(listener, port, path, take);
            }
            catch (HttpListenerException) { listener.Close(); }
        }
        return null;
    }

    /// <summary>Stops waiting for the browser. A visit that has already begun still gets its page.</summary>
    public void Dispose()
    {
        if (!isTaken) listener.Close();
    }

    private async Task Serve()
    {
        try
        {
            while (true)
            {
                var visit = await listener.GetContextAsync();
                using var work = RealWork.Begin();
                var isOurs = isTaken = visit.Request.HttpMethod == "GET" && visit.Request.Url?.AbsolutePath == path
                    && visit.Request.Url.Query.Length > 1
                    && LocalConnection.IsFromThisUser(visit.Request.RemoteEndPoint, visit.Request.LocalEndPoint);
                if (isOurs) await Answer(visit.Response, await take(visit.Request.Url!.Query[1..]));
                else visit.Response.StatusCode = (int)HttpStatusCode.NotFound; // browsers ask for icons too
                visit.Response.Close();
                if (isOurs) break;
            }
        }
        catch (Exception error) when (error is HttpListenerException or ObjectDisposedException) { } // given up, or the browser is gone
        listener.Close();
    }

    private static async Task Answer(HttpListenerResponse response, string page)
    {
        var bytes = Encoding.UTF8.GetBytes(page);
        response.ContentType = "text/html; charset=utf-8";
        response.Headers["Cache-Control"] = "no-store";
        response.Headers["Referrer-Policy"] = "no-referrer"; // the address has a code in it
        response.ContentLength64 = bytes.Length;
        await response.OutputStream.WriteAsync(bytes);
    }
}
