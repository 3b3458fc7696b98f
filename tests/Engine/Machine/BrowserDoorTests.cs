using System.Net;
using System.Net.Sockets;
using System.Text;
using Engine.Machine;

namespace Engine.Tests.Machine;

public sealed class BrowserDoorTests : IDisposable
{
    private static readonly Uri destination = new("http://127.0.0.1:1/private-0123456789abcdef0123456789abcdef/page?a=b#once");
    private readonly BrowserDoor door = BrowserDoor.To(destination);

    public void Dispose() => door.Dispose();

    [Fact]
    public async Task Leads_to_the_private_address_without_telling_it_to_those_who_only_try_the_port()
    {
        using var client = new HttpClient(new SocketsHttpHandler { AllowAutoRedirect = false });
        Assert.DoesNotContain("private", door.Address.AbsoluteUri);
        using var found = await client.GetAsync(door.Address, TestContext.Current.CancellationToken);
        Assert.Equal((HttpStatusCode.Redirect, destination.AbsoluteUri), (found.StatusCode, found.Headers.Location?.AbsoluteUri));
        using var guessed = await client.GetAsync(new Uri(door.Address, "/"), TestContext.Current.CancellationToken);
        Assert.Equal((HttpStatusCode.NotFound, null), (guessed.StatusCode, guessed.Headers.Location));
    }

    [Fact]
    public void Stays_closed_for_another_user_who_knows_the_address()
    {
        using var browser = new TcpClient("127.0.0.1", door.Address.Port);
        Assert.Contains("302", Visit(browser.Client));
        using var stranger = Stranger.NewSocket();
        stranger.Connect(IPAddress.Loopback, door.Address.Port);
        Assert.Contains("404", Visit(stranger));

        // Everybody can read which ports the user's connections have, and take the same one at another address.
        using var other = new TcpClient("127.0.0.1", door.Address.Port);
        using var disguised = Stranger.NewSocket();
        disguised.Bind(new IPEndPoint(IPAddress.Parse("127.0.0.2"), ((IPEndPoint)other.Client.LocalEndPoint!).Port));
        disguised.Connect(IPAddress.Loopback, door.Address.Port);
        Assert.Contains("404", Visit(disguised));
    }

    private string Visit(Socket visitor)
    {
        visitor.Send(Encoding.ASCII.GetBytes($"GET {door.Address.AbsolutePath} HTTP/1.0\r\nHost: 127.0.0.1\r\n\r\n"));
        return new StreamReader(new NetworkStream(visitor)).ReadToEnd();
    }
}
