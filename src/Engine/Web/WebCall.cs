using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Engine.Devices;
using Engine.Time;

namespace Engine.Web;

public enum WebResult
{
    Pending,
    Success,

    /// <summary>There was no answer: no network, time-out, cancellation, or a file that could not be written.</summary>
    ConnectionError,

    /// <summary>The server answered with a status of 400 or more.</summary>
    ProtocolError,

    /// <summary>The answer is too large.</summary>
    DataError,
}

/// <summary>
/// One request to a web or file address. It starts and ends on the main thread. Plain HTTP is allowed to this machine only.
/// </summary>
public sealed class WebCall(HttpMethod method, string address)
{
    private const int MostRedirects = 10;
    private const string CannotWrite = "Unable to write data", TooLate = "Request timeout";

    private static readonly TimeSpan handover = TimeSpan.FromSeconds(3);
    private static readonly HttpClient away = NewClient(new() { UseProxy = true });
    private static readonly HttpClient home = NewClient(new() { UseProxy = false, ConnectCallback = ConnectHere });

    private readonly CancellationTokenSource cancel = new();
    private string? whyCancelled;
    private RealWork.Count? ending;
    private long sent, received, expected = -1;

    public HttpMethod Method { get; } = method;
    public string Address { get; } = address;

    /// <summary>The headers, sent in this order and only to the address's own host; see <see cref="HeadersFor"/>.</summary>
    public List<(string Name, string Value)> Headers { get; } = [];

    /// <summary>Returns additional headers for each requested address, including redirects.</summary>
    public Func<Uri, IEnumerable<(string Name, string Value)>>? HeadersFor { get; set; }

    public byte[]? Body { get; set; }

    /// <summary>The time limit in seconds; 0 for none.</summary>
    public double TimeOut { get; set; }
    public bool FollowsRedirects { get; set; } = true;

    /// <summary>The file that receives the answer, instead of <see cref="Bytes"/>. It appears only when it is complete.</summary>
    public string? IntoFile { get; set; }

    /// <summary>The largest answer in bytes that is accepted; null for 512 MB in memory, and 4 GB in a file.</summary>
    public long? MostBytes { get; set; }

    public WebResult Result { get; private set; }
    public bool IsDone => Result != WebResult.Pending;

    /// <summary>The HTTP status; 0 for files and for calls without an answer.</summary>
    public int Status { get; private set; }
    public string Error { get; private set; } = "";
    public bool TookTooLong => Result == WebResult.ConnectionError && Error == TooLate;
    public IReadOnlyDictionary<string, string> AnswerHeaders { get; private set; } = Answer.NoHeaders;
    public byte[] Bytes { get; private set; } = [];
    public string Text => new StreamReader(new MemoryStream(Bytes), Encoding.UTF8).ReadToEnd();

    public long BytesReceived => Volatile.Read(ref received);

    /// <summary>The received part, from 0 to 1; 0 while the length is unknown.</summary>
    public float Progress => Result == WebResult.Success ? 1 : Part(BytesReceived, Volatile.Read(ref expected));
    public float UploadProgress => Result == WebResult.Success ? 1 : Part(Volatile.Read(ref sent), Body?.Length ?? 0);

    public static WebCall Get(string address) => new(HttpMethod.Get, address);
    public static WebCall Head(string address) => new(HttpMethod.Head, address);
    public static WebCall Post(string address, byte[] body) => new(HttpMethod.Post, address) { Body = body };
    public static WebCall Put(string address, byte[] body) => new(HttpMethod.Put, address) { Body = body };
    public static WebCall Delete(string address) => new(HttpMethod.Delete, address);

    /// <summary>
    /// Returns the HTTP client behind all calls, for code on other threads. It has no time limit and does not follow redirects.
    /// </summary>
    public static HttpClient ClientFor(Uri address) => address.IsLoopback ? home : away;

    /// <summary>Sends the request. The task ends when <see cref="Result"/> is known; it never throws.</summary>
    public async Task Send()
    {
        using var work = RealWork.Begin();
        var timer = TimeOut > 0 ? Routine.Start(GiveUpLater()) : null;
        var answer = await Task.Run(Exchange);
        timer?.Stop();
        ending?.Dispose();
        Status = answer.Status;
        Error = answer.Error;
        Bytes = answer.Bytes;
        AnswerHeaders = answer.Headers;
        Result = answer.Result;
    }

    public void Abort() => GiveUp("Request aborted");

    /// <summary>Releases the answer's bytes; all other properties stay.</summary>
    public void Release() => Bytes = [];

    private System.Collections.IEnumerator GiveUpLater()
    {
        yield return Wait.RealSeconds(TimeOut);
        GiveUp(TooLate);
    }

    private void GiveUp(string why)
    {
        if (IsDone) return;
        whyCancelled ??= why;
        // The server may have excluded its own work from the count to wait for the clock, but the call is about to end.
        ending ??= RealWork.Begin();
        cancel.Cancel();
    }

    private async Task<Answer> Exchange()
    {
        try
        {
            if (!Uri.TryCreate(Address, UriKind.Absolute, out var uri)) return Answer.Failed("Malformed URL");
            if (uri.IsFile) return await ReadFile(uri.LocalPath);
            return Device.HasNetwork ? await Ask(uri) : Answer.Failed("There is no network");
        }
        catch (OperationCanceledException) when (cancel.IsCancellationRequested)
        {
            if (Clock.IsHandDriven) await RealWork.Settle(own: 2); // the call itself and its end
            return Answer.Failed(whyCancelled!);
        }
        catch (WriteException) { return Answer.Failed(CannotWrite); }
        catch (TooLargeException) { return new(WebResult.DataError, 0, "The answer is too large", [], Answer.NoHeaders); }
        catch (Exception error) { return Answer.Failed(error.Message); }
    }

    private async Task<Answer> ReadFile(string path)
    {
        await using var file = File.OpenRead(path);
        var headers = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase) { ["Content-Length"] = $"{file.Length}" };
        return new(WebResult.Success, 0, "", Method == HttpMethod.Head ? [] : await Take(file, file.Length, IntoFile), headers);
    }

    private async Task<Answer> Ask(Uri uri)
    {
        var (first, verb, body) = (uri, Method, Body);
        for (var step = 0; ; step++)
        {
            if (uri.Scheme != Uri.UriSchemeHttps && !(uri.Scheme == Uri.UriSchemeHttp && uri.IsLoopback))
                return Answer.Failed($"Insecure address refused: {uri.Scheme}://{uri.Host}");
            using var request = Request(verb, uri, body, (IsFirstHost(uri) ? Headers : []).Concat(await AskForHeaders(uri)));
            using var response = await ClientFor(uri).SendAsync(request, HttpCompletionOption.ResponseHeadersRead, cancel.Token);
            var status = (int)response.StatusCode;
            if (FollowsRedirects && status is 301 or 302 or 303 or 307 or 308 && response.Headers.Location is { } location)
            {
                if (step == MostRedirects) return Answer.Failed("Redirect limit exceeded");
                var next = new Uri(uri, location);
                if (uri.Scheme == Uri.UriSchemeHttps && next.Scheme != Uri.UriSchemeHttps)
                    return Answer.Failed("Insecure redirect refused");
                // As in browsers: after these status codes the answer is fetched with GET, and the body is not sent again.
                if (verb != HttpMethod.Head && status is 303 || verb == HttpMethod.Post && status is 301 or 302)
                {
                    verb = HttpMethod.Get;
                    body = null;
                }
                if (body is not null && !IsFirstHost(next)) return Answer.Failed("Redirect of a body to another server refused");
                uri = next;
                continue;
            }
            // The networks of hotels and trains answer every request with a page of their own until the user has logged in.
            if (IntoFile is not null && response is { IsSuccessStatusCode: true, Content.Headers.ContentType.MediaType: "text/html" })
                return Answer.Failed("A page came in place of the file");
            var failed = status >= 400;
            var headers = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
            foreach (var (name, values) in response.Headers.Concat(response.Content.Headers)) headers[name] = string.Join(", ", values);
            await using var stream = await response.Content.ReadAsStreamAsync(cancel.Token);
            var bytes = Method == HttpMethod.Head
                ? []
                : await Take(stream, response.Content.Headers.ContentLength ?? -1, response.IsSuccessStatusCode ? IntoFile : null);
            return failed
                ? new(WebResult.ProtocolError, status, $"HTTP/1.1 {status} {response.ReasonPhrase}", bytes, headers)
                : new(WebResult.Success, status, "", bytes, headers);
        }

        bool IsFirstHost(Uri other) => other.Authority == first.Authority && other.Scheme == first.Scheme;
    }

    /// <summary>Calls the caller's function on the main thread, whichever thread the call is on.</summary>
    private Task<IEnumerable<(string, string)>> AskForHeaders(Uri uri)
    {
        var answer = new TaskCompletionSource<IEnumerable<(string, string)>>(TaskCreationOptions.RunContinuationsAsynchronously);
        if (HeadersFor is not { } ask) answer.SetResult([]);
        else Loop.Post(() =>
        {
            try { answer.SetResult(ask(uri)); }
            catch (Exception error) { answer.SetException(error); }
        });
        return answer.Task;
    }

    private HttpRequestMessage Request(HttpMethod verb, Uri uri, byte[]? body, IEnumerable<(string, string)> headers)
    {
        var request = new HttpRequestMessage(verb, uri);
        if (body is not null) request.Content = new CountedContent(body, count => Volatile.Write(ref sent, count));
        foreach (var (name, value) in headers)
        {
            if (request.Headers.TryAddWithoutValidation(name, value)) continue;
            request.Content ??= new ByteArrayContent([]);
            request.Content.Headers.Remove(name);
            request.Content.Headers.TryAddWithoutValidation(name, value);
        }
        return request;
    }

    private async Task<byte[]> Take(Stream from, long length, string? path)
    {
        Volatile.Write(ref expected, length);
        var atMost = MostBytes ?? (path is null ? 512L << 20 : 4L << 30);
        if (length > atMost) throw new TooLargeException();
        if (path is null)
        {
            var memory = new MemoryStream(length > 0 ? (int)length : 0);
            await Copy(from, memory, atMost);
            return memory.Length == memory.Capacity ? memory.GetBuffer() : memory.ToArray();
        }
        var beside = path + ".new";
        try
        {
            FileStream file = null!;
            Writing(() => file = File.Create(beside));
            await using (file) await Copy(from, file, atMost);
            Writing(() => File.Move(beside, path, overwrite: true));
            return [];
        }
        catch
        {
            try { File.Delete(beside); }
            catch (IOException) { } // the folder is gone, or the file was never created
            throw;
        }
    }

    private async Task Copy(Stream from, Stream to, long atMost)
    {
        var buffer = new byte[81920];
        while (await from.ReadAsync(buffer, cancel.Token) is > 0 and var count)
        {
            if (BytesReceived + count > atMost) throw new TooLargeException();
            Writing(() => to.Write(buffer, 0, count));
            Interlocked.Add(ref received, count);
        }
        Writing(to.Flush);
    }

    private static void Writing(Action write)
    {
        try { write(); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { throw new WriteException(); }
    }

    private static float Part(long done, long whole) => whole > 0 ? Math.Min((float)done / whole, 1) : 0;

    private static HttpClient NewClient(SocketsHttpHandler handler)
    {
        handler.MaxConnectionsPerServer = 20;
        handler.AllowAutoRedirect = false; // each host gets different headers
        handler.UseCookies = false;
        handler.ResponseDrainTimeout = TimeSpan.Zero; // the server should notice at once that a call was cancelled
        return new(handler) { Timeout = Timeout.InfiniteTimeSpan };
    }

    /// <summary>
    /// Connects to this machine. Several instances of the program may share a server: when the instance that runs it ends, another one
    /// takes over its port a moment later. As nothing has been sent yet, a refused connection can be retried.
    /// </summary>
    private static async ValueTask<Stream> ConnectHere(SocketsHttpConnectionContext context, CancellationToken cancel)
    {
        var begun = Stopwatch.GetTimestamp(); // not Clock: the other program is not driven by this program's clock
        while (true)
        {
            var socket = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
            try
            {
                await socket.ConnectAsync(context.DnsEndPoint, cancel);
                // Another user of this machine may have taken the port, and must not hear what is private.
                if (!LocalConnection.IsToThisUser((IPEndPoint)socket.LocalEndPoint!, (IPEndPoint)socket.RemoteEndPoint!))
                    throw new SocketException((int)SocketError.ConnectionRefused, "Another user of this machine has the port");
                return new NetworkStream(socket, ownsSocket: true);
            }
            catch (SocketException error) when (error.SocketErrorCode == SocketError.ConnectionRefused
                && Stopwatch.GetElapsedTime(begun) < handover)
            {
                socket.Dispose();
            }
            catch
            {
                socket.Dispose();
                throw;
            }
            await Task.Delay(50, cancel);
        }
    }

    private sealed class WriteException : Exception;
    private sealed class TooLargeException : Exception;

    private sealed record Answer(WebResult Result, int Status, string Error, byte[] Bytes, IReadOnlyDictionary<string, string> Headers)
    {
        public static readonly IReadOnlyDictionary<string, string> NoHeaders = new Dictionary<string, string>();

        public static Answer Failed(string error) => new(WebResult.ConnectionError, 0, error, [], NoHeaders);
    }

    private sealed class CountedContent(byte[] bytes, Action<long> sent) : HttpContent
    {
        protected override async Task SerializeToStreamAsync(Stream stream, TransportContext? context)
        {
            for (var at = 0; at < bytes.Length;)
            {
                var count = Math.Min(65536, bytes.Length - at);
                await stream.WriteAsync(bytes.AsMemory(at, count));
                sent(at += count);
            }
        }

        protected override bool TryComputeLength(out long length)
        {
            length = bytes.Length;
            return true;
        }
    }
}
