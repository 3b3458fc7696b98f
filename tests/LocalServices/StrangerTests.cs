using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Text.RegularExpressions;
using LocalServices.Hosting;
using LocalServices.Identity;
using Microsoft.AspNetCore.Routing;

namespace LocalServices.Tests;

/// <summary>What others on this machine get from the services: they can reach the port, but cannot read the address.</summary>
public sealed class StrangerTests : IAsyncLifetime
{
    private readonly string folder = Directory.CreateTempSubdirectory("services").FullName;
    private readonly HttpClient client = new(new SocketsHttpHandler { AllowAutoRedirect = false });
    private ServiceHost host = null!;

    public async ValueTask InitializeAsync() => host = await ServiceHost.Start(folder);

    public async ValueTask DisposeAsync()
    {
        client.Dispose();
        await host.DisposeAsync();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public async Task Every_route_is_refused_like_one_that_does_not_exist()
    {
        var (port, secret) = (new Uri(host.Address).GetLeftPart(UriPartial.Authority), new Uri(host.Address).AbsolutePath.Trim('/'));
        var wrong = secret[..^1] + (secret.EndsWith('0') ? '1' : '0');
        var account = host.Find<IdentityService>().Accounts.All[0];
        var visitor = new Visitor(host, client);
        var token = (string)(await visitor.Tokens(("code", await visitor.Code(account))))["access_token"]!;
        var routes = host.Routes.ToArray();
        Assert.InRange(routes.Length, 60, 1000);
        foreach (var route in routes)
        {
            var path = Regex.Replace("/" + route.RoutePattern.RawText!.TrimStart('/'), "{[^}]*}", account.Id);
            foreach (var method in route.Metadata.GetMetadata<HttpMethodMetadata>()!.HttpMethods.Select(name => new HttpMethod(name)))
            {
                var refusal = await Ask(method, host.Address + "/no/such/route");
                Assert.StartsWith("404", refusal);
                foreach (var guess in (string[])["", $"/{wrong}", $"//{secret}", $"/{secret[..^1]}", $"/{secret}0"])
                {
                    var answer = await Ask(method, port + guess + path, ("Authorization", "Bearer " + token));
                    Assert.Equal((method, guess + path, refusal), (method, guess + path, answer));
                }
                // Web pages from elsewhere learn nothing either, should one of them know the address.
                foreach (var header in ((string, string)[])[("Host", "example.com"), ("Sec-Fetch-Site", "cross-site")])
                    Assert.Equal((method, path, refusal), (method, path, await Ask(method, host.Address + path, header)));
            }
        }
    }

    /// <summary>Browsers tell the address to whoever has the port while no program runs.</summary>
    [Fact]
    public void Another_user_is_refused_even_at_the_whole_address()
    {
        using var stranger = Stranger.NewSocket();
        var address = new Uri(host.Address);
        stranger.Connect(IPAddress.Loopback, address.Port);
        stranger.Send(Encoding.ASCII.GetBytes($"GET {address.AbsolutePath}/ HTTP/1.0\r\nHost: 127.0.0.1\r\n\r\n"));
        Assert.StartsWith("HTTP/1.1 404", new StreamReader(new NetworkStream(stranger)).ReadToEnd());
    }

    private async Task<string> Ask(HttpMethod method, string address, params (string Name, string Value)[] headers)
    {
        using var request = new HttpRequestMessage(method, address);
        if (method == HttpMethod.Post) request.Content = new StringContent("{}", Encoding.UTF8, "application/json");
        foreach (var (name, value) in headers) request.Headers.TryAddWithoutValidation(name, value);
        using var answer = await client.SendAsync(request);
        var told = answer.Headers.Concat(answer.Content.Headers).Where(header => header.Key != "Date")
            .Select(header => $"{header.Key}: {string.Join(", ", header.Value)}").Order();
        return $"{(int)answer.StatusCode} {answer.ReasonPhrase}\n{string.Join('\n', told)}\n{await answer.Content.ReadAsStringAsync()}";
    }
}
