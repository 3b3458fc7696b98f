/*
 * Times the loading of bricks and documents, mostly from the disk cache. Run starts a local
 * content service, points the endpoints at it, loads the bundle list and fills the cache with 200
 * documents. Four rounds then load the same content through Load, which schedules the entities and
 * advances the clock by hand until the callback reports the end.
 */
using System.Diagnostics;
using Engine;
using Engine.Storage;
using Engine.Time;
using LocalServices.Hosting;
using ModelToolkit.Assets;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Storage;

namespace Benchmarks.ModelToolkit;

/// <summary>The main thread's work for content that is on disk already.</summary>
internal sealed class CachedContentBenchmark : IBenchmark
{
    public void Run()
    {
        using var run = EngineRun.StartByHand();
        // The service starts on a pool thread, because this one blocks on the result and could not
        // run its continuations.
        var host = Task.Run(() => ServiceHost.Start(Path.Combine(Folders.User, "services"))).Result;
        ContentHosts.Production = host.AddressOf("content");
        DataDiskCache.CachePreferences = new() { CacheVersion = "1", UseAssetBundleCache = true };
        var endpoints = new BaseEndpoints(ServiceBackend.PRODUCTION);
        endpoints.AddService(ServiceBackend.PRODUCTION, ContentHosts.Production);
        var manifest = new BundleManifest();
        var provider = new AssetProvider(LoadMethod.WEB, LoadMethod.WEB, WebBackend.LIVE, manifest, endpoints, true,
            new ZorvOstrelService(15, null!), true);
        var list = (JsonAsset)provider.BundleManifestAsset("81201", "1", "1")!;
        // The list has to be loaded before the manifest can take it over, and the bricks are
        // requested only after that.
        Load([list]);
        manifest.LoadSessionAdditive(list);
        // Each document is 10,000 spaces and a "1": valid JSON of 10,001 bytes with a single
        // number in it. The addresses are those that the rounds below request.
        for (var i = 0; i < 200; i++)
            DataDiskCache.Instance.SaveRawData($"http://127.0.0.1/{i}",
                new byte[10_000].Select(_ => (byte)' ').Append((byte)'1').ToArray());

        string[] designs = ["110101", "110201", "110401", "110202", "110402", "120101", "120201", "120301", "120401", "120202", "120606",
            "120808", "130101", "140202", "170201", "180401", "190201", "190202"];
        for (var round = 0; round < 4; round++)
        {
            var bricks = designs.Select(id => (Entity)provider.BundleAsset<BrickGeometryAsset>((id, "1"), true)!).ToArray();
            // New objects in each round, so that every round has to load the documents again.
            var documents = Enumerable.Range(0, 200)
                .Select(i => (Entity)new JsonAsset(new() { FullUrl = $"http://127.0.0.1/{i}" })).ToArray();
            Console.WriteLine(
                $"  {designs.Length} bricks {Load(bricks):0.0} ms, 200 documents {Load(documents):0.0} ms" +
                    $"{(round == 0 ? " (bricks from the service)" : "")}");
        }
        DataDiskCache.DestroyInstance();
        Task.Run(async () => await host.DisposeAsync()).Wait();
    }

    private static double Load(Entity[] entities)
    {
        var done = false;
        var start = Stopwatch.GetTimestamp();
        RequestOperator.Instance.ScheduleMany(entities, null, 1, _ => done = true, false);
        HandClock.AdvanceUntil(() => done);
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}
