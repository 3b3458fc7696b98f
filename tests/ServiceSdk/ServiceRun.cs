using Engine;
using Engine.Storage;
using Engine.Time;
using LocalServices.Hosting;
using LocalServices.Identity;
using ServiceSdk.Configuration;

namespace ServiceSdk.Tests;

/// <summary>
/// Runs the account service against the real back end, with a simulated user at the browser. Each start simulates a new process.
/// </summary>
internal sealed class ServiceRun : IDisposable
{
    private readonly string userFolder = Directory.CreateTempSubdirectory("user-").FullName;
    private EngineRun engine = null!;

    public ServiceRun(params ILocalService[] others)
    {
        Start(initialize: false);
        Host = Task.Run(() => ServiceHost.Start(ServicesFolder, others)).Result;
        Find();
    }

    public ServiceHost Host { get; private set; }

    public string ServicesFolder { get; } = Directory.CreateTempSubdirectory("services-").FullName;

    public AccountStore Accounts => Host.Find<IdentityService>().Accounts;

    /// <summary>What the user does in the browser once a page has opened.</summary>
    public Func<Visitor, Task> InBrowser { get; set; } = static _ => Task.CompletedTask;

    public Visitor Visitor { get; private set; } = new();

    public Account Account(string nickname) => Accounts.All.Single(account => account.Nickname == nickname);

    /// <summary>Starts the service, and waits until it reports that it is ready.</summary>
    public void Initialize(bool fromSetup = false)
    {
        ZEKORoot.Initialize(fromSetup: fromSetup);
        Assert.True(HandClock.AdvanceUntil(() => ZEKORoot.IsInitialized));
    }

    /// <summary>Ends the program and starts it again on the same files.</summary>
    public void Restart(bool fromSetup = false)
    {
        engine.Dispose();
        Start(initialize: true, fromSetup);
    }

    /// <summary>Ends the services and starts them again on the same files.</summary>
    public void RestartServices() => Host = Task.Run(async () =>
    {
        await Host.DisposeAsync();
        return await ServiceHost.Start(ServicesFolder);
    }).Result;

    /// <summary>Advances the clock until the task has ended, and returns its result.</summary>
    public static T Wait<T>(Task<T> task, double atMost = 60)
    {
        Assert.True(HandClock.AdvanceUntil(() => task.IsCompleted, atMost), "It does not end.");
        return task.GetAwaiter().GetResult();
    }

    /// <summary>Runs work that does not belong to the program, such as another device's, while the program goes on.</summary>
    public static void Beside(Func<Task> action)
    {
        var work = RealWork.Begin();
        var done = Task.Run(async () =>
        {
            await action();
            return true;
        });
        // Ending the work sooner would let the clock run on before the task is completed.
        done.ContinueWith(_ => work.Dispose(), TaskScheduler.Default);
        Wait(done);
    }

    public void Dispose()
    {
        engine.Dispose();
        Task.Run(async () => await Host.DisposeAsync()).Wait();
        ServiceHosts.Configuration = ServiceHosts.ContentKeys = "";
        Directory.Delete(ServicesFolder, recursive: true);
        Directory.Delete(userFolder, recursive: true);
    }

    private void Find()
    {
        ServiceHosts.Configuration = Host.AddressOf("configuration");
        ServiceHosts.ContentKeys = Host.AddressOf("content-keys");
    }

    private void Start(bool initialize, bool fromSetup = false)
    {
        engine = EngineRun.StartByHand(Clock.IsHandDriven && initialize ? Clock.UtcNow : null);
        Folders.User = userFolder;
        Engine.Machine.Host.Browser = page =>
        {
            var (visitor, act) = (Visitor = new(), InBrowser);
            var work = RealWork.Begin(); // the clock waits for the user's actions
            Task.Run(async () =>
            {
                using (work)
                {
                    await visitor.Open(page.AbsoluteUri);
                    await act(visitor);
                }
            }).Unawaited();
        };
        if (!initialize) return;
        Find();
        Initialize(fromSetup);
    }
}
