using App.Analytics;
using Engine;
using Engine.Storage;
using Engine.Time;
using LocalServices.Hosting;
using ModelToolkit.Providers;
using ModelToolkit.Utilities;
using ServiceSdk;

namespace Desktop;

/// <summary>
/// The services that the program brings along, and the settings that lead to them. They start beside the main thread;
/// whoever needs them waits for <see cref="Ready"/>.
/// </summary>
public sealed class BackEnd : IDisposable
{
    private ServiceHost? host;

    /// <param name="folder">Of the services' data. Without one, programs with other users' files share them, and a run by hand has its own.</param>
    public BackEnd(string? folder = null)
    {
        folder ??= Clock.IsHandDriven ? Path.Combine(Folders.User, "services") : Path.Combine(Folders.Home, "companion-services");
        ServiceHosts.Ready = Ready = Task.Run(() => Start(folder));
    }

    /// <summary>None when the services could not start: the program then runs as without a network.</summary>
    public Task<ServiceHost?> Ready { get; }

    public void Dispose()
    {
        Ready.Wait();
        if (host is { } running) Task.Run(async () => await running.DisposeAsync()).Wait();
    }

    private async Task<ServiceHost?> Start(string folder)
    {
        using var work = RealWork.Begin();
        try
        {
            host = await ServiceHost.Start(folder);
            var content = host.AddressOf("content");
            ContentHosts.Live = ContentHosts.WebQa = ContentHosts.Development = ContentHosts.Production = ContentHosts.Qa = content;
            ContentHosts.Protected = content + "/protected";
            Utils.ConnectivityProbe = content + "/configuration/2/android";
            ServiceHosts.Configuration = host.AddressOf("configuration");
            ServiceHosts.ContentKeys = host.AddressOf("content-keys");
            AnalyticsHosts.Collector = new Uri(host.AddressOf("collector")).GetComponents(UriComponents.HostAndPort | UriComponents.Path, UriFormat.Unescaped);
            AnalyticsHosts.Compliance = host.AddressOf("compliance");
        }
        catch (Exception error) { EngineLog.Error(error, this); }
        return host;
    }
}
