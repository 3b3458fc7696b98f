using System.Text;
using LocalServices.Hosting;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using ServiceSdk.Http;

namespace ServiceSdk.Tests;

public sealed class HttpServiceTests : IDisposable
{
    private const string Key = "X-ZEKO-EdgeAuth";

    private readonly Mirror mirror = new();
    private readonly ServiceRun run;
    private readonly string here, elsewhere;

    public HttpServiceTests()
    {
        run = new(mirror);
        run.Initialize();
        here = run.Host.AddressOf("mirror");
        elsewhere = here.Replace("127.0.0.1", "localhost"); // counts as another host when tokens are sent
        run.InBrowser = static visitor => visitor.Tap("Mika");
        ServiceRun.Wait(ZEKORoot.ZEKOIDService!.Login(adult: false, useTimeout: true, 100, hideExternalLogin: true));
    }

    public void Dispose() => run.Dispose();

    /// <summary>Answers with a description of the request that it received, and records it.</summary>
    private sealed class Mirror : ILocalService
    {
        public List<string> Heard { get; } = [];
        public string Name => "mirror";

        public void Map(IEndpointRouteBuilder routes, ServiceContext context)
        {
            routes.Map("/say", async (HttpRequest request) =>
            {
                var body = await new StreamReader(request.Body, Encoding.UTF8).ReadToEndAsync();
                var text = $"{request.Method} {request.QueryString}|{request.ContentType}|{body}|" +
                    $"{request.Headers.Authorization}|{request.Headers[Key]}";
                Heard.Add(text);
                return text;
            });
            routes.Map("/go", (HttpRequest request) =>
            {
                Heard.Add("go");
                return Results.Redirect(request.Headers["To"].ToString(), permanent: false, preserveMethod: false);
            });
        }
    }

    [Theory]
    [InlineData("?a=1&b=x%3Dy", "?a=2%26&b=x%3Dy")]
    [InlineData("", "?a=2%26")]
    public void Parameters_take_the_place_of_the_addresss_own(string own, string sent) =>
        Assert.StartsWith($"GET {sent}|", ServiceRun.Wait(ZEKORoot.HttpService.Get(here + "/say" + own, new() { ["a"] = "2&" })).Data);

    [Fact]
    public void A_post_arrives_once_after_a_redirect_and_the_token_stays_with_its_host()
    {
        var token = "Bearer " + ZEKORoot.Session.AccessToken;
        Assert.Equal($"POST |application/json|ä|{token}|", Post(here + "/say"));
        Assert.Equal(["go", $"POST |application/json|ä|{token}|"], mirror.Heard);
        Assert.Equal("POST |application/json|ä||", Post(elsewhere + "/say"));
        Assert.Equal("POST |application/x-www-form-urlencoded|a%3D=b%20c||",
            ServiceRun.Wait(ZEKORoot.HttpService.Post(here + "/say", null, form: new() { ["a="] = "b c" })).Data);
        Assert.Equal(302,
            ServiceRun.Wait(ZEKORoot.HttpService.Get(here + "/go", headers: new() { ["To"] = "ftp://example.com/" })).StatusCode);

        string? Post(string to)
        {
            mirror.Heard.Clear();
            return ServiceRun.Wait(ZEKORoot.HttpService.Post(here + "/go", "ä", headers: new() { ["To"] = to }, authenticate: true)).Data;
        }
    }

    [Fact]
    public void A_form_is_sent_on_within_its_own_host_only()
    {
        Http.HttpResponse Post(string to) =>
            ServiceRun.Wait(ZEKORoot.HttpService.Post(here + "/go", null, form: new() { ["refresh_token"] = "secret" },
                headers: new() { ["To"] = to }));
        Assert.Contains("|refresh_token=secret|", Post(here + "/say").Data);
        mirror.Heard.Clear();
        Assert.Equal(302, Post(elsewhere + "/say").StatusCode);
        Assert.Equal(["go"], mirror.Heard);
    }

    [Fact]
    public void A_request_without_an_answer_reports_its_error_without_secrets()
    {
        using (run.Host.Faults.On("mirror", "/say", new Fault.Slow(20)))
        {
            var late = ServiceRun.Wait(ZEKORoot.HttpService.Get(here + "/say?code=secret", timeoutInSeconds: 3.9f), atMost: 4);
            Assert.Equal((504, $"Request timed out after 3.9 seconds. Uri: {here}/say"), (late.StatusCode, late.Exception!.Message));
        }
        using (run.Host.Faults.Offline())
            Assert.IsType<CoreNetworkException>(ServiceRun.Wait(ZEKORoot.HttpService.Get(here + "/say")) is { StatusCode: 0 } lost
                ? lost.Exception
                : null);
        using (run.Host.Faults.On("mirror", "/say", new Fault.Status(404)))
            Assert.Equal((404, null), ServiceRun.Wait(ZEKORoot.HttpService.Get(here + "/say")) is var missing
                ? (missing.StatusCode, missing.Exception)
                : default);
        Assert.Null(ServiceRun.Wait(ZEKORoot.HttpService.GetTexture(here + "/say")));
    }

    [Fact]
    public void Protected_content_opens_after_a_log_in_and_no_other_host_gets_the_key()
    {
        ZEKORoot.InitializeOSTREL();
        ZEKORoot.SetHTTPServiceOSTREL();
        var provider = ZEKORoot.OSTRELProvider!;
        var answers = new List<(bool, bool)>();
        // The user closes the first three pages; that must not use up the ports.
        run.InBrowser = static _ => Task.CompletedTask;
        for (var i = 0; i < 3; i++) provider.Login((isIn, fromSetup) => answers.Add((isIn, fromSetup)), fromSetup: false);
        run.InBrowser = static visitor => visitor.Tap("Mika");
        provider.Login((isIn, fromSetup) => answers.Add((isIn, fromSetup)), fromSetup: true);
        Assert.True(Engine.Time.HandClock.AdvanceUntil(() => answers.Count > 0));
        Assert.Equal([(true, true)], answers);
        Engine.Time.HandClock.Advance(0.1); // the page is delivered after the answer
        Assert.Contains("User now authorized", run.Visitor.Page);

        var bricks = run.Host.AddressOf("content") + "/protected/api/v1/bricks/110402";
        Assert.NotEmpty(ServiceRun.Wait(ZEKORoot.HttpService.GetBytes(bricks))!);
        Assert.EndsWith("||", ServiceRun.Wait(ZEKORoot.HttpService.Get(elsewhere + "/say")).Data);
        Assert.Equal((Key, provider.GetOSTRELKeys["127.0.0.1"]), provider.GetAuthenticationToken(new("http://127.0.0.1/x")));
        Assert.Equal(("", ""), provider.GetAuthenticationToken(new("https://example.com/")));
    }
}
