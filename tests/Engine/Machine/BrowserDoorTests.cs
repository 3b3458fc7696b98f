using System.Diagnostics;
using System.Net;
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
        Assert.SkipUnless(Environment.UserName == "root" && File.Exists("/usr/bin/setpriv"),
            "Only the administrator can act as another user.");
        Assert.Contains("302", VisitAs(0));
        var refusal = VisitAs(65534);
        Assert.Contains("404", refusal);
        Assert.DoesNotContain("private", refusal);
    }

    private string VisitAs(int user)
    {
        var visit = $"""
            exec 3<>/dev/tcp/127.0.0.1/{door.Address.Port}
            printf 'GET {door.Address.AbsolutePath} HTTP/1.0\r\nHost: 127.0.0.1\r\n\r\n' >&3
            cat <&3
            """;
        using var program = Process.Start(new ProcessStartInfo("setpriv", [$"--reuid={user}", "--clear-groups", "bash", "-c", visit])
        {
            RedirectStandardOutput = true,
        })!;
        return program.StandardOutput.ReadToEnd();
    }
}
