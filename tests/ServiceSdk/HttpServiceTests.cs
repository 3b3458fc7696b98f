using System.Text;
using Engine.Time;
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
        SignIn("Mika");
    }

    public void Dispose() => run.Dispose();

    private void SignIn(string name)
    {
        run.InBrowser = visitor => visitor.Tap(name);
        ServiceRun.Wait(ZEKORoot.ZEKOIDService!.Login(adult: false, useTimeout: true, 100, hideExternalLogin: true));
    }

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

    /// <summary>The step at which the request waits while another child signs in, and what the service has heard of it then.</summary>
    public static TheoryData<string, string, bool, int, string[]> Waits => new()
    {
        { "mirror", "/say", false, 200, ["say"] },
        { "mirror", "/go", false, 200, ["go"] },
        { "identity", "/token", true, 200, [] }, // renews an expired token
        { "identity", "/token", false, 401, [] }, // after the service has refused the token
    };

    [Theory]
    [MemberData(nameof(Waits))]
    public void A_request_and_its_answer_stay_with_the_child_who_was_signed_in(string service, string path, bool hasExpired, int status,
        string[] heard)
    {
        if (hasExpired) HandClock.Advance(3601);
        if (status != 200) run.Host.Faults.On("mirror", "", new Fault.Status(status), times: 1);
        run.Host.Faults.On(service, path, new Fault.Slow(20), times: 1);
        var mikas = ZEKORoot.HttpService.Post(here + (path == "/go" ? path : "/say"), "Mika's", headers: new() { ["To"] = here + "/say" },
            authenticate: true);
        HandClock.Advance(0.1);
        SignIn("Noor");
        Assert.Equal(200, ServiceRun.Wait(ZEKORoot.Session.Refresh()).StatusCode); // Mika's may still be under way
        HandClock.Advance(30);
        var answer = ServiceRun.Wait(mikas, atMost: 0);
        Assert.Equal((0, null), (answer.StatusCode, answer.Data));
        Assert.IsType<SessionEndedException>(answer.Exception);
        Assert.Equal(heard, mirror.Heard.Select(static text => text == "go" ? text : "say"));
        Assert.EndsWith($"|Noor's|Bearer {ZEKORoot.Session.AccessToken}|",
            ServiceRun.Wait(ZEKORoot.HttpService.Post(here + "/say", "Noor's", authenticate: true)).Data);
    }

    [Fact]
    public void A_sign_out_waits_for_no_answer_and_a_renewed_token_loses_none()
    {
        run.Host.Faults.On("mirror", "/say", new Fault.Slow(20), times: 2);
        var answer = Ask();
        ServiceRun.Wait(ZEKORoot.Session.Refresh());
        Assert.Equal(200, ServiceRun.Wait(answer).StatusCode);

        answer = Ask();
        HandClock.Advance(1);
        ZEKORoot.ZEKOIDService!.Logout();
        Assert.IsType<SessionEndedException>(ServiceRun.Wait(answer, atMost: 1).Exception);
        Assert.Equal(2, mirror.Heard.Count);

        Task<Http.HttpResponse> Ask() => ZEKORoot.HttpService.Get(here + "/say", authenticate: true);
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
        Assert.True(HandClock.AdvanceUntil(() => answers.Count > 0));
        Assert.Equal([(true, true)], answers);
        HandClock.Advance(0.1); // the page is delivered after the answer
        Assert.Contains("User now authorized", run.Visitor.Page);

        var bricks = run.Host.AddressOf("content") + "/protected/api/v1/bricks/110402";
        Assert.NotEmpty(ServiceRun.Wait(ZEKORoot.HttpService.GetBytes(bricks))!);
        Assert.EndsWith("||", ServiceRun.Wait(ZEKORoot.HttpService.Get(elsewhere + "/say")).Data);
        Assert.Equal((Key, provider.GetOSTRELKeys["127.0.0.1"]), provider.GetAuthenticationToken(new("http://127.0.0.1/x")));
        Assert.Equal(("", ""), provider.GetAuthenticationToken(new("https://example.com/")));
    }
}
