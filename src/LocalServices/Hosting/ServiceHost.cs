using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Engine;
using Engine.Storage;
using Engine.Web;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Connections.Features;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;

namespace LocalServices.Hosting;

/// <summary>
/// The back end: all local services on one port of the loopback address. Programs that share a data folder share the
/// services too: the first one runs them, the others join, and when the first ends one of them takes over at the same
/// address. The address also stays the same from start to start if possible, because programs remember it. It contains a secret:
/// whoever does not know it is refused, whatever they ask for.
/// </summary>
public sealed class ServiceHost : IAsyncDisposable
{
    private const string AddressFile = "address", OwnerFile = "owner";
    private static readonly TimeSpan watchEvery = TimeSpan.FromMilliseconds(500), patience = TimeSpan.FromSeconds(10);

    private readonly string folder;
    private readonly ILocalService[] services;
    private readonly CancellationTokenSource ending = new();
    private FileStream? ownership;

    /// <summary>Why the folder cannot be taken although no other program has it, for example because it is read-only.</summary>
    private Exception? obstacle;
    private WebApplication? app;
    private Task watching = Task.CompletedTask;

    private ServiceHost(string folder, ILocalService[] services) => (this.folder, this.services) = (folder, services);

    /// <summary>The root of all services with its secret, without a slash at the end.</summary>
    public string Address { get; private set; } = "";

    /// <summary>True while another program runs the services.</summary>
    public bool HasJoined => app is null;

    /// <summary>Ends when this program has taken the services over from the one that ran them.</summary>
    internal Task TakenOver => watching;

    public Faults Faults { get; } = new();

    /// <summary>All routes of the running services, without the secret in front of them.</summary>
    internal IEnumerable<RouteEndpoint> Routes => ((IEndpointRouteBuilder)app!).DataSources.SelectMany(source => source.Endpoints)
        .OfType<RouteEndpoint>();

    private string AddressPath => Path.Combine(folder, AddressFile);

    public string AddressOf(string service) => $"{Address}/{service}";

    public T Find<T>() where T : ILocalService => services.OfType<T>().First();

    /// <summary>
    /// Runs the services of this project, and any others given, on the data in the folder, or joins the program that
    /// does so already.
    /// </summary>
    public static Task<ServiceHost> Start(string folder, params ILocalService[] others) => Start(folder, CancellationToken.None, others);

    /// <inheritdoc cref="Start(string, ILocalService[])"/>
    /// <param name="cancel">Ends the wait for a program that has the folder and does not answer.</param>
    public static async Task<ServiceHost> Start(string folder, CancellationToken cancel, params ILocalService[] others)
    {
        // The data that people have stored here must not be readable for other users.
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder);
        else Directory.CreateDirectory(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        var host = new ServiceHost(Path.GetFullPath(folder), [.. FindServices(), .. others]);
        // The owner writes its address a moment after it has taken the folder, or may be about to end.
        for (var begun = Stopwatch.GetTimestamp(); ;)
        {
            if (host.TryOwn())
            {
                try
                {
                    var (socket, address) = host.TakeAddress();
                    await host.Run(socket, address).ConfigureAwait(false);
                }
                catch
                {
                    await host.DisposeAsync().ConfigureAwait(false);
                    throw;
                }
                return host;
            }
            if (await host.TryJoin().ConfigureAwait(false)) return host;
            if (host.obstacle is { } error) throw new IOException(error.Message, error);
            if (Stopwatch.GetElapsedTime(begun) > patience)
                throw new IOException($"The services in {folder} are in use but do not answer.");
            await Task.Delay(50, cancel).ConfigureAwait(false);
        }
    }

    public async ValueTask DisposeAsync()
    {
        await ending.CancelAsync().ConfigureAwait(false);
        await watching.ConfigureAwait(false);
        if (app is { } running)
        {
            using var patience = new CancellationTokenSource(TimeSpan.FromSeconds(1));
            await running.StopAsync(patience.Token).ConfigureAwait(false);
            await running.DisposeAsync().ConfigureAwait(false);
        }
        ownership?.Dispose();
    }

    private static IEnumerable<ILocalService> FindServices() =>
        from type in typeof(ILocalService).Assembly.GetTypes()
        where type is { IsAbstract: false } && type.IsAssignableTo(typeof(ILocalService))
        orderby type.FullName
        select (ILocalService)Activator.CreateInstance(type, nonPublic: true)!;

    private bool TryOwn()
    {
        // The system releases the lock of a program that was killed.
        try { ownership = new FileStream(Path.Combine(folder, OwnerFile), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
        catch (Exception error) when (SafeFile.IsOutOfReach(error))
        {
            obstacle = SafeFile.IsInUse(error) ? null : error;
            return false;
        }
        return true;
    }

    private async Task<bool> TryJoin()
    {
        if (PrivateAddress.Read(AddressPath) is not { } address) return false;
        Address = $"{address}";
        if (!await Loopback.Answers(Address, TimeSpan.FromSeconds(2)).ConfigureAwait(false)) return false;
        watching = Task.Run(() => TakeOverWhenLeft(address));
        return true;
    }

    private async Task TakeOverWhenLeft(PrivateAddress address)
    {
        var hasFailed = false;
        while (!ending.IsCancellationRequested)
        {
            await Task.Delay(watchEvery, ending.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            if (ending.IsCancellationRequested || !TryOwn()) continue;
            if (TryTake(address.Port) is { } socket)
            {
                try
                {
                    await Run(socket, address).ConfigureAwait(false);
                    return;
                }
                catch (Exception error)
                {
                    if (!hasFailed) EngineLog.Error(error, this);
                    hasFailed = true;
                }
            }
            ownership!.Dispose(); // another program has the port, or the services cannot start here: let others own the folder
        }
    }

    private (Socket, PrivateAddress) TakeAddress()
    {
        if (PrivateAddress.Read(AddressPath) is { } last && TryTake(last.Port) is { } known) return (known, last);
        var socket = TryTake(port: 0) ?? throw new IOException("No port is free.");
        // The old secret is given up with the old port: programs that still use them tell it to whoever has the port now.
        return (socket, new(((IPEndPoint)socket.LocalEndPoint!).Port, SecretSegment.New()));
    }

    /// <summary>Takes the port. Connections made from now on wait until the server is ready.</summary>
    private static Socket? TryTake(int port)
    {
        var socket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        try
        {
            socket.Bind(new IPEndPoint(IPAddress.Loopback, port));
            socket.Listen();
            return socket;
        }
        catch (SocketException)
        {
            socket.Dispose();
            return null;
        }
    }

    private async Task Run(Socket socket, PrivateAddress address)
    {
        try { await Serve(socket, address).ConfigureAwait(false); }
        catch
        {
            socket.Dispose(); // otherwise connections would wait there for ever
            if (app is { } broken) await broken.DisposeAsync().ConfigureAwait(false);
            app = null;
            throw;
        }
    }

    private async Task Serve(Socket socket, PrivateAddress address)
    {
        // Services are told their address when they are mapped, before the server starts.
        Address = $"{address}";
        SafeFile.TryWrite(AddressPath, Encoding.UTF8.GetBytes(Address)); // on a full disk other programs miss it

        // The usual builders look for settings in the current folder, and watch all folders below it.
        var builder = WebApplication.CreateEmptyBuilder(new());
        builder.Services.AddRoutingCore();
        builder.WebHost.UseKestrelCore().ConfigureKestrel(server =>
        {
            server.AddServerHeader = false;
            server.Listen(socket.LocalEndPoint!);
        });
        builder.WebHost.UseSockets(sockets => sockets.CreateBoundListenSocket = _ => socket);
        builder.Services.AddSingleton<IHostLifetime, EndsWithItsOwner>();
        app = builder.Build();
        app.Use(next => call =>
        {
            call.Response.Headers["Referrer-Policy"] = "no-referrer"; // pages must not tell their address to others
            return ComesFromHere(call.Request) && address.Opens(call.Request) && IsOfThisUser(call)
                ? next(call)
                : Task.FromResult(call.Response.StatusCode = StatusCodes.Status404NotFound);
        });
        app.Use(next => call => Faults.Answer(call, next));
        app.UseRouting();
        app.MapGet("/", () => string.Join('\n', services.Select(service => service.Name)));
        foreach (var service in services)
            service.Map(app.MapGroup($"/{service.Name}"), new ServiceContext(this, service.Name, folder));
        await app.StartAsync().ConfigureAwait(false);
    }

    /// <summary>
    /// Web pages from elsewhere run in a browser of this machine. Such a page could direct its own host name here to read
    /// private data, and its links and frames could change something in the user's name.
    /// </summary>
    private static bool ComesFromHere(HttpRequest request) =>
        request.Host.Host is "127.0.0.1" or "localhost" && request.Headers["Sec-Fetch-Site"] != "cross-site";

    /// <summary>
    /// Another user of this machine may have heard the secret: browsers tell it to whoever has the port while no program runs. Each
    /// connection is looked up once.
    /// </summary>
    private static bool IsOfThisUser(HttpContext call)
    {
        var (ends, known) = (call.Connection, call.Features.GetRequiredFeature<IConnectionItemsFeature>().Items);
        if (!known.TryGetValue(nameof(IsOfThisUser), out var answer))
            known[nameof(IsOfThisUser)] = answer = LocalConnection.IsFromThisUser(
                new(ends.RemoteIpAddress!, ends.RemotePort), new(ends.LocalIpAddress!, ends.LocalPort));
        return answer is true;
    }

    /// <summary>Leaves process signals to the program.</summary>
    private sealed class EndsWithItsOwner : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancel) => Task.CompletedTask;
        public Task StopAsync(CancellationToken cancel) => Task.CompletedTask;
    }
}
