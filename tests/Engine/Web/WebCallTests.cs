using System.Net;
using System.Net.Sockets;
using System.Runtime.ExceptionServices;
using System.Text;
using Engine.Storage;
using Engine.Time;
using Engine.Web;

namespace Engine.Tests.Web;

public sealed class WebCallTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly TestServer server;
    private readonly List<string> seen = [];

    public WebCallTests() => server = new(Answer);

    public void Dispose()
    {
        server.Dispose();
        run.Dispose();
    }

    private void Answer(HttpListenerContext context)
    {
        var (asked, answer) = (context.Request, context.Response);
        var text = new StreamReader(asked.InputStream).ReadToEnd();
        lock (seen) seen.Add(
            $"{asked.HttpMethod} {asked.Url!.Host}{asked.Url.AbsolutePath} {asked.Headers["X-Own"]} {asked.Headers["X-Host"]} {text}");
        switch (asked.Url.AbsolutePath)
        {
            case "/away":
                answer.Redirect($"http://localhost:{server.Port}/there");
                break;
            case "/elsewhere":
                (answer.StatusCode, answer.RedirectLocation) = (307, $"http://localhost:{server.Port}/there");
                break;
            case "/moved":
                (answer.StatusCode, answer.RedirectLocation) = (308, "/there");
                break;
            case "/missing":
                answer.StatusCode = 404;
                break;
            case "/log-in":
                answer.ContentType = "text/html; charset=utf-8";
                break;
            case "/silent":
                // The server does not answer until the call has timed out by the program's clock.
                using (RealWork.WaitForClock()) Patience.Wait(TestContext.Current.CancellationToken);
                break;
            case "/never":
                return;
        }
        answer.Headers["X-Back"] = "yes";
        if (asked.HttpMethod != "HEAD") answer.OutputStream.Write(Encoding.UTF8.GetBytes("gr\u00fcn"));
        answer.Close();
    }

    private ManualResetEventSlim Patience { get; } = new();

    private string At(string path) => server.Address + path;

    private static WebCall Finish(WebCall call)
    {
        call.Send().Unawaited();
        Assert.True(HandClock.AdvanceUntil(() => call.IsDone));
        return call;
    }

    [Fact]
    public void An_answer_comes_with_status_headers_text_and_full_progress()
    {
        var call = Finish(WebCall.Post(At("/echo"), "body"u8.ToArray()));
        Assert.Equal((WebResult.Success, 200, "grün", "yes"), (call.Result, call.Status, call.Text, call.AnswerHeaders["x-back"]));
        Assert.Equal((1f, 1f), (call.Progress, call.UploadProgress));
        Assert.Equal("POST 127.0.0.1/echo   body", Assert.Single(seen));

        var missing = Finish(WebCall.Head(At("/missing")));
        Assert.Equal((WebResult.ProtocolError, 404), (missing.Result, missing.Status));
    }

    [Fact]
    public void A_redirect_chooses_headers_anew_for_each_host()
    {
        var call = WebCall.Post(At("/away"), "once"u8.ToArray());
        call.Headers.Add(("X-Own", "secret"));
        call.HeadersFor = uri => [("X-Host", uri.Host)];
        Finish(call);
        Assert.Equal(["POST 127.0.0.1/away secret 127.0.0.1 once", "GET localhost/there  localhost "], seen);

        // These redirects repeat the request with its body, which must not reach another host.
        seen.Clear();
        Assert.Equal(WebResult.ConnectionError, Finish(WebCall.Post(At("/elsewhere"), "secret"u8.ToArray())).Result);
        Assert.Equal(WebResult.Success, Finish(WebCall.Post(At("/moved"), "secret"u8.ToArray())).Result);
        Assert.Equal(["POST 127.0.0.1/elsewhere   secret", "POST 127.0.0.1/moved   secret", "POST 127.0.0.1/there   secret"], seen);

        var stays = WebCall.Get(At("/away"));
        stays.FollowsRedirects = false;
        Assert.Equal(302, Finish(stays).Status);
    }

    [Fact]
    public void A_file_appears_only_when_it_is_whole()
    {
        var path = Path.Combine(Folders.Cache, "clip");
        foreach (var place in (string[])["/missing", "/log-in"])
        {
            var call = WebCall.Get(At(place));
            call.IntoFile = path;
            Assert.NotEqual(WebResult.Success, Finish(call).Result);
            Assert.Empty(Directory.GetFiles(Folders.Cache));
        }
        var large = WebCall.Get(At("/clip"));
        (large.IntoFile, large.MostBytes) = (path, 4);
        Assert.Equal(WebResult.DataError, Finish(large).Result);
        Assert.Empty(Directory.GetFiles(Folders.Cache));

        var good = WebCall.Get(At("/clip"));
        good.IntoFile = path;
        Finish(good);
        Assert.Equal("grün", File.ReadAllText(path));
        Assert.Single(Directory.GetFiles(Folders.Cache));
        var again = Finish(WebCall.Get(new Uri(path).AbsoluteUri));
        Assert.Equal((WebResult.Success, 0, "grün"), (again.Result, again.Status, again.Text));

        var nowhere = WebCall.Get(At("/clip"));
        nowhere.IntoFile = Path.Combine(path, "below a file");
        Finish(nowhere);
        Assert.Equal((WebResult.ConnectionError, "Unable to write data"), (nowhere.Result, nowhere.Error));
    }

    [Fact]
    public void Time_outs_follow_the_programs_clock_and_an_abort_ends_at_once()
    {
        var call = WebCall.Get(At("/silent"));
        call.TimeOut = 30;
        call.Send().Unawaited();
        var begun = Clock.RealNow;
        Assert.True(HandClock.AdvanceUntil(() => call.IsDone));
        Assert.Equal("Request timeout", call.Error);
        Assert.InRange(Clock.RealNow - begun, 30, 31);
        Patience.Set();

        var aborted = WebCall.Get(At("/never"));
        aborted.Send().Unawaited();
        aborted.Abort();
        Assert.True(HandClock.AdvanceUntil(() => aborted.IsDone));
        Assert.Equal((WebResult.ConnectionError, "Request aborted"), (aborted.Result, aborted.Error));
    }

    [Fact]
    public void A_call_to_a_restarting_local_server_is_repeated()
    {
        server.Stop();
        AppDomain.CurrentDomain.FirstChanceException += OpenAgain;
        Assert.Equal(200, Finish(WebCall.Post(At("/echo"), "once"u8.ToArray())).Status);
        Assert.Equal("POST 127.0.0.1/echo   once", Assert.Single(seen));

        // The server starts again after the first connection attempt has been refused.
        void OpenAgain(object? sender, FirstChanceExceptionEventArgs thrown)
        {
            if (thrown.Exception is not SocketException { SocketErrorCode: SocketError.ConnectionRefused }) return;
            AppDomain.CurrentDomain.FirstChanceException -= OpenAgain;
            server.Start();
        }
    }

    /// <summary>What the machine itself runs, such as a web server or a container, may have it at all addresses.</summary>
    [Theory]
    [InlineData(Stranger.Person, "127.0.0.1", false)]
    [InlineData(Stranger.Person, "0.0.0.0", false)]
    [InlineData(Stranger.WebServer, "0.0.0.0", true)]
    public void Another_person_who_has_taken_the_port_hears_nothing(int user, string at, bool hears)
    {
        using var server = Stranger.NewSocket(user);
        server.Bind(new IPEndPoint(IPAddress.Parse(at), 0));
        server.Listen();
        var port = ((IPEndPoint)server.LocalEndPoint!).Port;
        using var beside = Stranger.NewSocket(family: AddressFamily.InterNetworkV6); // does not keep the program from the port's owner
        beside.Bind(new IPEndPoint(IPAddress.IPv6Any, port));
        beside.Listen();
        var call = WebCall.Get($"http://127.0.0.1:{port}/private");
        call.Send().Unawaited();
        using var heard = server.Accept();
        Assert.Equal(hears, heard.Receive(new byte[100]) > 0);
        call.Abort();
        Assert.True(HandClock.AdvanceUntil(() => call.IsDone));
    }

    [Theory]
    [InlineData("http://example.com/")]
    [InlineData("ftp://127.0.0.1/")]
    [InlineData("nothing")]
    public void Insecure_and_malformed_addresses_are_refused(string address) =>
        Assert.Equal(WebResult.ConnectionError, Finish(WebCall.Get(address)).Result);
}
