using Engine;
using Engine.Storage;
using Engine.Time;
using LocalServices.Content;
using LocalServices.Hosting;
using ModelToolkit.Assets;
using ModelToolkit.Ostrel;
using ModelToolkit.Settings;
using ModelToolkit.Storage;

namespace ModelToolkit.Tests;

/// <summary>Runs the engine by hand, with a new content service and an empty data cache.</summary>
public abstract class ContentTest : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    protected ContentTest()
    {
        Services = Task.Run(() => ServiceHost.Start(Path.Combine(Folders.User, "services"))).Result;
        var address = Services.AddressOf("content");
        ContentHosts.Live = ContentHosts.Production = ContentHosts.Qa = address;
        ContentHosts.Protected = address + "/protected";
        DataDiskCache.CachePreferences = new() { CacheVersion = "1", CachePolicy = DataDiskCachePolicy.NeverDeletePolicy };
    }

    protected ServiceHost Services { get; }
    protected ContentService Content => Services.Find<ContentService>();
    protected static RequestOperator Operator => RequestOperator.Instance;

    public virtual void Dispose()
    {
        DataDiskCache.DestroyInstance();
        Task.Run(async () => await Services.DisposeAsync()).Wait();
        run.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>Puts a file onto the service and returns its address.</summary>
    protected string Serve(string name, string text)
    {
        File.WriteAllText(Path.Combine(Content.FilesFolder, name), text);
        return $"{Services.AddressOf("content")}/files/{name}";
    }

    protected static JsonAsset Json(string address, bool saved = true) => new(new() { FullUrl = address, SaveToDisk = saved });

    /// <summary>Loads one entity, and returns the status with which it ends.</summary>
    protected static EntityStatus Load(Entity entity)
    {
        EntityStatus? ended = null;
        Operator.ScheduleSingle(entity, (status, _) => ended = status, 1);
        Assert.True(HandClock.AdvanceUntil(() => ended is not null, atMost: 1000));
        return ended!.Value;
    }

    protected static T Await<T>(Task<T> task)
    {
        Assert.True(HandClock.AdvanceUntil(() => task.IsCompleted, atMost: 1000));
        return task.GetAwaiter().GetResult();
    }

    /// <summary>A provider that gives the same token for every address.</summary>
    protected sealed class OneKey(string token) : IContentKeyRoot, IOSTRELProvider
    {
        public bool IsInitialized { get; private set; }
        public IOSTRELProvider? OSTRELProvider { get; private set; }
        public event Action? OnInitializeDone;
        public int LogIns { get; private set; }
        public IReadOnlyDictionary<string, string>? GetOSTRELKeys { get; private set; }

        public void Initialize() => Loop.Post(() =>
        {
            IsInitialized = true;
            OnInitializeDone?.Invoke();
        });

        public void InitializeOSTREL() => OSTRELProvider = this;
        public void SetHTTPServiceOSTREL() { }

        public void Login(Action<bool, bool> whenDone, bool fromSetup)
        {
            LogIns++;
            if (token == "") return; // without a token the log-in never ends
            GetOSTRELKeys = new Dictionary<string, string> { ["127.0.0.1"] = token };
            Loop.Post(() => whenDone(true, false));
        }
    }
}
