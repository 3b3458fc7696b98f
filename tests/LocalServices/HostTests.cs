using System.Net;
using System.Net.Sockets;
using LocalServices.Hosting;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace LocalServices.Tests;

public sealed class HostTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("services").FullName;
    private readonly HttpClient client = new();

    public void Dispose()
    {
        client.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    private sealed class Counter(int faults = 0) : ILocalService
    {
        private int faults = faults;

        public sealed record Saved(int Count);

        public string Name => "counter";

        public void Map(IEndpointRouteBuilder routes, ServiceContext context)
        {
            if (faults-- > 0) throw new IOException("The disk is busy.");
            routes.MapGet("/next", () =>
            {
                var next = new Saved((context.Read<Saved>("count.json")?.Count ?? 0) + 1);
                context.Write("count.json", next);
                return next.Count.ToString();
            });
            routes.MapGet("/other", () => "other");
            routes.MapGet("/file", () => Results.File(Path.Combine(context.Folder, "count.json")));
        }
    }

    [Fact]
    public async Task A_second_program_joins_and_takes_over_with_the_same_data()
    {
        var first = await ServiceHost.Start(folder, new Counter());
        await using var second = await ServiceHost.Start(folder, new Counter(faults: 2));
        Assert.Equal(first.Address, second.Address);
        Assert.True(second.HasJoined);
        Assert.Equal("1", await client.GetStringAsync($"{first.AddressOf("counter")}/next"));
        await first.DisposeAsync();

        await second.TakenOver;
        Assert.Equal(first.Address, second.Address);
        Assert.Equal("2", await client.GetStringAsync($"{second.AddressOf("counter")}/next"));
        Assert.False(second.HasJoined);
        Assert.All(LoggedErrors.Take(), static error => Assert.Contains("The disk is busy.", error.Text));

        // As after a power cut.
        File.WriteAllText(Path.Combine(folder, "counter", "count.json"), "");
        Assert.Equal("3", await client.GetStringAsync($"{second.AddressOf("counter")}/next"));
    }

    [Fact]
    public async Task The_services_keep_their_address_unless_another_program_uses_it()
    {
        var address = await StartOnce();
        Assert.Equal(address, await StartOnce());
        var file = Path.Combine(folder, "address");
        if (!OperatingSystem.IsWindows()) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(file));
        using (var stranger = new TcpListener(IPAddress.Loopback, new Uri(address).Port))
        {
            stranger.Start();
            // Programs that remember the old address tell the stranger its secret.
            Assert.NotEqual(new Uri(address).AbsolutePath, new Uri(await StartOnce()).AbsolutePath);
        }
        // Earlier versions had an address without a secret.
        File.WriteAllText(file, new Uri(address).GetLeftPart(UriPartial.Authority));
        Assert.StartsWith(File.ReadAllText(file) + "/private-", await StartOnce());
        // The services start although their files are damaged.
        File.WriteAllText(file, "http://example.com:80");
        File.WriteAllText(Path.Combine(folder, "identity", "signing-key.json"), """{"Key": "damaged"}""");
        Assert.StartsWith("http://127.0.0.1:", await StartOnce());
        if (BadPlace.Exists)
        {
            foreach (var one in (string[])[file, Path.Combine(folder, "collector", "events.txt")]) BadPlace.Put(one);
            Assert.Equal(await StartOnce(), await StartOnce());
        }
        // They also start when the disk is full.
        Directory.CreateDirectory(Path.Combine(folder, "address.new"));
        await StartOnce();

        async Task<string> StartOnce()
        {
            await using var host = await ServiceHost.Start(folder, new Counter());
            Assert.Equal("other", await client.GetStringAsync($"{host.AddressOf("counter")}/other"));
            return host.Address;
        }
    }

    [Fact]
    public async Task Files_are_also_found_in_a_folder_that_is_relative_to_the_current_one()
    {
        await using var host = await ServiceHost.Start(Path.GetRelativePath(Environment.CurrentDirectory, folder), new Counter());
        await client.GetStringAsync($"{host.AddressOf("counter")}/next");
        Assert.Contains("1", await client.GetStringAsync($"{host.AddressOf("counter")}/file"));
    }

    [Fact]
    public async Task Settings_of_another_program_in_the_current_folder_do_not_matter()
    {
        var before = Environment.CurrentDirectory;
        Environment.CurrentDirectory = folder;
        try
        {
            File.WriteAllText("appsettings.json", "damaged");
            await using var host = await ServiceHost.Start(Path.Combine(folder, "services"));
        }
        finally { Environment.CurrentDirectory = before; }
    }

    [Fact]
    public async Task A_folder_that_cannot_be_written_is_reported_at_once()
    {
        if (OperatingSystem.IsWindows()) return;
        File.CreateSymbolicLink(Path.Combine(folder, "owner"), Path.Combine(folder, "missing", "file"));
        var error = await Assert.ThrowsAsync<IOException>(() => ServiceHost.Start(folder));
        Assert.Contains(Path.Combine(folder, "owner"), error.Message);
    }

    [Fact]
    public async Task Faults_hit_their_path_only_and_end_when_switched_off()
    {
        await using var host = await ServiceHost.Start(folder, new Counter());
        var address = host.AddressOf("counter");

        using (host.Faults.On("counter", "/next", new Fault.Status(503)))
        {
            Assert.Equal(HttpStatusCode.ServiceUnavailable, (await client.GetAsync($"{address}/next")).StatusCode);
            Assert.Equal("other", await client.GetStringAsync($"{address}/other"));
        }
        using (host.Faults.On("counter", "/other", new Fault.LogInPage(), times: 1))
        {
            Assert.StartsWith("<!DOCTYPE", await client.GetStringAsync($"{address}/other"));
            Assert.Equal("other", await client.GetStringAsync($"{address}/other"));
        }
        using (host.Faults.On("counter", "/other", new Fault.Cut(AfterBytes: 3)))
        {
            using var cut = await client.GetAsync($"{address}/other", HttpCompletionOption.ResponseHeadersRead);
            Assert.Equal(5, cut.Content.Headers.ContentLength);
            await Assert.ThrowsAnyAsync<Exception>(() => cut.Content.ReadAsStringAsync());
        }
        using (host.Faults.Offline())
            await Assert.ThrowsAsync<HttpRequestException>(() => client.GetStringAsync($"{address}/other"));
        Assert.Equal("other", await client.GetStringAsync($"{address}/other"));
    }
}
