using System.Buffers.Text;
using System.Net;
using System.Net.Http.Headers;
using System.Text;
using LocalServices.Hosting;
using LocalServices.Identity;
using Newtonsoft.Json.Linq;

namespace LocalServices.Tests;

public sealed class IdentityServiceTests : IAsyncLifetime
{
    private readonly string folder = Directory.CreateTempSubdirectory("services").FullName;
    private readonly HttpClient client = new(new SocketsHttpHandler { AllowAutoRedirect = false });
    private ServiceHost host = null!;
    private Visitor visitor = null!;

    private IdentityService Identity => host.Find<IdentityService>();
    private string Address => host.AddressOf("identity");

    public async ValueTask InitializeAsync()
    {
        host = await ServiceHost.Start(folder);
        visitor = new(host, client);
    }

    public async ValueTask DisposeAsync()
    {
        client.Dispose();
        await host.DisposeAsync();
        Directory.Delete(folder, recursive: true);
    }

    [Theory]
    [InlineData("redirect_uri", "https://example.com/authresponse")]
    [InlineData("redirect_uri", "http://127.0.0.1:50123@example.com/authresponse")]
    [InlineData("redirect_uri", "http://127.0.0.1.example.com/authresponse")]
    [InlineData("client_id", "somebody")]
    [InlineData("code_challenge_method", "plain")]
    [InlineData("state", "")]
    public async Task Sign_in_requests_of_unknown_or_insecure_programs_are_refused(string parameter, string value)
    {
        using var answer = await client.GetAsync(visitor.AuthorizeAddress((parameter, value)));
        Assert.Equal(HttpStatusCode.BadRequest, answer.StatusCode);
        Assert.DoesNotContain("<form", await answer.Content.ReadAsStringAsync());
    }

    [Fact]
    public void Accounts_outlast_a_file_that_cannot_be_opened()
    {
        var (before, file) = (Identity.Accounts.All, Path.Combine(folder, "identity", "accounts.json"));
        using (new FileStream(file, FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        {
            Assert.Throws<IOException>(() => Identity.Accounts.All);
            Assert.Throws<IOException>(() => Identity.Accounts.Save(before[0]));
        }
        File.WriteAllText(file, "[null," + File.ReadAllText(file)[1..]);
        Assert.Equal(before.Select(account => account.Id), Identity.Accounts.All.Select(account => account.Id));
    }

    [Fact]
    public async Task A_code_works_once_and_only_for_the_program_that_requested_it()
    {
        Assert.Equal("invalid_grant", await Error(("code", await Code()), ("code_verifier", "another")));
        Assert.Equal("invalid_grant", await Error(("code", await Code()), ("redirect_uri", visitor.Return + "/x")));
        var code = await Code();
        Assert.NotNull((await Tokens(("code", code)))["access_token"]);
        Assert.Equal("invalid_grant", await Error(("code", code)));
    }

    [Fact]
    public async Task Only_a_true_access_token_of_a_sign_in_that_holds_opens_the_account()
    {
        var tokens = await Tokens(("code", await Code()));
        var access = (string)tokens["access_token"]!;
        Assert.Equal(HttpStatusCode.OK, await Try(access));
        var parts = access.Split('.');
        var claims = JObject.Parse(Encoding.UTF8.GetString(Base64Url.DecodeFromChars(parts[1])));
        claims["sub"] = Identity.Accounts.All[1].Id;
        var forged = Base64Url.EncodeToString(Encoding.UTF8.GetBytes($"{claims}"));
        Assert.Equal(HttpStatusCode.Unauthorized, await Try($"{parts[0]}.{forged}.{parts[2]}"));
        Assert.Equal(HttpStatusCode.Unauthorized, await Try($"{Base64Url.EncodeToString("""{"alg":"none"}"""u8)}.{forged}."));
        Assert.Equal(HttpStatusCode.Unauthorized, await Try((string)tokens["id_token"]!));

        using (var kept = await client.SendAsync(new(HttpMethod.Post, host.AddressOf("states") + "/api/v1/state")
        {
            Headers = { Authorization = new("Bearer", access) },
            Content = new StringContent("""{"experience":"a","stateType":"b","content":{}}"""),
        }))
            Assert.Equal(HttpStatusCode.OK, kept.StatusCode);
        var account = Identity.Accounts.All[0];
        var states = Path.Combine(folder, "states", account.Id + ".json");
        Assert.True(File.Exists(states));
        Identity.Accounts.Delete(account);
        Assert.False(File.Exists(states));
        Assert.Equal(HttpStatusCode.Unauthorized, await Try(access));
    }

    [Fact]
    public async Task A_refresh_token_gives_way_to_the_next_and_a_stolen_one_ends_the_sign_in()
    {
        var first = (string)(await Tokens(("code", await Code())))["refresh_token"]!;
        var lost = await Refresh(first);
        var second = await Refresh(first); // the client never received the answer with the next token
        var third = await Refresh(second);
        Assert.Equal(4, new[] { first, lost, second, third }.Distinct().Count());
        Assert.Equal("invalid_grant", await Error(("grant_type", "refresh_token"), ("refresh_token", first)));
        Assert.Equal("invalid_grant", await Error(("grant_type", "refresh_token"), ("refresh_token", third)));

        async Task<string> Refresh(string token) =>
            (string)(await Tokens(("grant_type", "refresh_token"), ("refresh_token", token)))["refresh_token"]!;
    }

    private async Task<HttpStatusCode> Try(string token)
    {
        using var request = new HttpRequestMessage(HttpMethod.Get,
            Address + "/userinfo")
        { Headers = { Authorization = new AuthenticationHeaderValue("Bearer", token) } };
        using var answer = await client.SendAsync(request);
        return answer.StatusCode;
    }

    private Task<string> Code() => visitor.Code(Identity.Accounts.All[0]);
    private async Task<string?> Error(params (string, string)[] values) => (string?)(await Tokens(values))["error"];

    private Task<JObject> Tokens(params (string, string)[] values) => visitor.Tokens(values);
}
