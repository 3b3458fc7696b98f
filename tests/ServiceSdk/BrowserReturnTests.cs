using System.Net;
using System.Net.Sockets;
using System.Text;
using ServiceSdk.Native;

namespace ServiceSdk.Tests;

public sealed class BrowserReturnTests
{
    [Fact]
    public async Task Foreign_connections_do_not_keep_the_browser_from_returning()
    {
        var taken = new List<string>();
        using var way = BrowserReturn.Open(Enumerable.Range(50_900, 50), "/back", query =>
        {
            taken.Add(query);
            return Task.FromResult("Welcome");
        })!;
        var address = new Uri(way.Address);
        foreach (var request in (string[])["", "GET", "nonsense\r\n\r\n", Get("/icon", address.Authority), Get("/back", address.Authority),
            Get("/back?code=1", "example.com")])
        {
            // Each client closes its connection before it has an answer.
            using var stranger = new Socket(SocketType.Stream, ProtocolType.Tcp) { LingerState = new(true, 0) };
            await stranger.ConnectAsync(IPAddress.Loopback, address.Port);
            await stranger.SendAsync(Encoding.ASCII.GetBytes(request));
        }
        using var client = new HttpClient();
        Assert.Equal(HttpStatusCode.NotFound, (await client.GetAsync(new Uri(address, "/icon"))).StatusCode);
        Assert.Equal("Welcome", await client.GetStringAsync(address + "?code=2"));
        Assert.Equal(["code=2"], taken);

        static string Get(string path, string host) => $"GET {path} HTTP/1.1\r\nHost: {host}\r\n\r\n";
    }

    [Fact]
    public async Task Another_user_cannot_answer_for_the_browser()
    {
        using var stranger = Stranger.NewSocket();
        using var way = BrowserReturn.Open(Enumerable.Range(50_900, 50), "/back", Task.FromResult)!;
        var address = new Uri(way.Address);
        await stranger.ConnectAsync(IPAddress.Loopback, address.Port);
        await stranger.SendAsync(Encoding.ASCII.GetBytes($"GET /back?error=1 HTTP/1.0\r\nHost: {address.Authority}\r\n\r\n"));
        Assert.StartsWith("HTTP/1.1 404", await new StreamReader(new NetworkStream(stranger)).ReadToEndAsync());
        using var client = new HttpClient();
        Assert.Equal("code=2", await client.GetStringAsync(address + "?code=2"));
    }
}
