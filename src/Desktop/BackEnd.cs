using App.Analytics;
using Engine;
using Engine.Storage;
using Engine.Time;
using LocalServices.Hosting;
using ModelToolkit.Settings;
using ModelToolkit.Utilities;
using ServiceSdk.Configuration;

namespace Desktop;

/// <summary>
/// The services that come with the program, and the settings that lead to them. They start beside the main thread; code that
/// needs them awaits <see cref="Ready"/>.
/// </summary>
public sealed class BackEnd : IDisposable
{
    private static readonly TimeSpan pause = TimeSpan.FromSeconds(2);

    private readonly CancellationTokenSource ending = new();
    private ServiceHost? host;
    private Task trying = Task.CompletedTask;

    /// <param name="folder">
    /// The folder of the services' data. Without one, all programs of this account share a folder, except that a hand-driven
    /// run has its own.
    /// </param>
    public BackEnd(string? folder = null)
    {
        folder ??= Clock.IsHandDriven ? Path.Combine(Folders.User, "services") : Path.Combine(Folders.Home, "companion-services");
        var work = RealWork.Begin(); // counted at once, as a thread may only be free later
        ServiceHosts.Ready = Ready = Task.Run(() => Start(folder, work));
    }

    /// <summary>
    /// Null when the services could not start: the program then runs as without a network, until a later attempt succeeds.
    /// </summary>
    public Task<ServiceHost?> Ready { get; }

    public void Dispose()
    {
        ending.Cancel();
        Ready.Wait();
        trying.Wait();
        if (host is { } running) Task.Run(async () => await running.DisposeAsync()).Wait();
    }

    private async Task<ServiceHost?> Start(string folder, IDisposable work)
    {
        using var counted = work;
        try { await Find(folder); }
        catch (OperationCanceledException) { }
        catch (Exception error)
        {
            if (SafeFile.IsOutOfReach(error))
                EngineLog.Error($"The services cannot start: {error.Message} The option --services names another folder.");
            else EngineLog.Error(error, this);
            trying = TryAgain(folder);
        }
        return host;
    }

    /// <summary>Tries until the services can be found: another program that has them may only be slow, or about to end.</summary>
    private async Task TryAgain(string folder)
    {
        while (host is null && !ending.IsCancellationRequested)
        {
            await Task.Delay(pause, ending.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            try { await Find(folder); }
            catch (Exception) { } // reported before, or the program ends
        }
    }

    private async Task Find(string folder)
    {
        host = await ServiceHost.Start(folder, ending.Token);
        var content = host.AddressOf("content");
        ContentHosts.Live = ContentHosts.WebQa = ContentHosts.Development = ContentHosts.Production = ContentHosts.Qa = content;
        ContentHosts.Protected = content + "/protected";
        Utils.ConnectivityProbe = content + "/configuration/2/android";
        ServiceHosts.Configuration = host.AddressOf("configuration");
        ServiceHosts.ContentKeys = host.AddressOf("content-keys");
        AnalyticsHosts.Collector = new Uri(host.AddressOf("collector")).GetComponents(UriComponents.HostAndPort | UriComponents.Path,
            UriFormat.Unescaped);
        AnalyticsHosts.Compliance = host.AddressOf("compliance");
    }
}
