using System.Diagnostics;
using Engine;
using Engine.Objects;
using Engine.Storage;
using Engine.ThreeD;
using Engine.Time;
using ModelToolkit.Generator;
using ModelToolkit.Materials;
using ModelToolkit.Model;
using ModelToolkit.Providers;
using ModelToolkit.Storage;
using ModelToolkit.Utilities;
using Kind = InstructionsLibrary.Bricks.SurfaceDescription.Shader;

namespace Benchmarks.ModelToolkit;

/// <summary>The time to build the largest set from its files, and to change many of its bricks.</summary>
internal sealed class CanalTown : IBenchmark
{
    private const int Changed = 200;

    public void Run()
    {
        using var run = EngineRun.StartByHand();
        var service = ModelGeneratorService.CreateInstance(new()
        {
            BootstrapLoadMethod = LoadMethod.STREAMING_ASSETS,
            ModelResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
        }, null);
        HandClock.Advance(0.1);
        foreach (var start in (string[])["the first time", "again"])
        {
            AssetCache.ClearCache(unloadAllDraftResources: true).Wait();
            GC.Collect();
            var before = GC.GetTotalMemory(forceFullCollection: true);
            var (whole, slowest, frames) = Build(service, out var model);
            var bricks = model.AllBelow<SceneBrick>();
            Limits.Check(whole <= 1500 && slowest <= 50,
                $"  {bricks.Count} bricks stand {start} after {whole:0} ms (wanted: 1500 at most); " +
                    $"the slowest of {frames} frames took {slowest:0.0} ms (50)");

            var views = model.AllBelow<MeshView>();
            var memory = GC.GetTotalMemory(forceFullCollection: true) - before;
            Console.WriteLine(
                $"  {views.Count} views of {views.Select(view => view.Mesh).Distinct().Count()} meshes " +
                    $"in {views.Select(view => view.Material).Distinct().Count()} materials, {memory / 1e6:0.0} MB");

            var some = bricks.Take(Changed).ToArray();
            var isHidden = false;
            var vanishing = Measure.Milliseconds(() =>
            {
                isHidden = !isHidden;
                foreach (var brick in some)
                    brick.SetVisibility(isHidden ? SceneBrickVisibility.Hidden : SceneBrickVisibility.Visible, force: false);
            }, 101);
            var color = 0;
            var recolouring = Measure.Milliseconds(() =>
            {
                var material = MaterialFactory.Instance.ConstructPlasticMaterial($"{++color % 2 + 2}", Kind.ShinyPlastic, "", null);
                foreach (var brick in some)
                    foreach (var view in brick.Renderers) view.Material = material;
            }, 101);
            Console.WriteLine(
                $"  {Changed} bricks vanish or come back in {vanishing:0.000} ms, and change colour in {recolouring:0.000} (1 each)");
            model.ZEKODestroy(unloadAssets: true, destroyAll: true);
            HandClock.Advance(0.1);
        }
    }

    private static (double Whole, double Slowest, int Frames) Build(ModelGeneratorService service, out SceneObject model)
    {
        SceneObject? built = null;
        var began = Stopwatch.GetTimestamp();
        service.PlaceModelOrder(new()
        {
            Url = Path.Combine(Folders.Packaged, "sets", "81501", "81501_model.xml"),
            Method = LoadMethod.STREAMING_ASSETS,
            SkuId = "81501",
            VxId = "81501M",
            FinishedModelCallback = (made, code) => built = made ?? throw new InvalidOperationException($"{code}"),
        });
        var (slowest, frames) = (0.0, 0);
        while (built is null)
        {
            // Work on other threads delays no frame, so it is not measured.
            while (RealWork.IsRunning) Loop.WaitForWork(TimeSpan.FromMilliseconds(1));
            var frame = Stopwatch.GetTimestamp();
            HandClock.Advance(1 / 60.0);
            slowest = Math.Max(slowest, Stopwatch.GetElapsedTime(frame).TotalMilliseconds);
            frames++;
        }
        model = built;
        return (Stopwatch.GetElapsedTime(began).TotalMilliseconds, slowest, frames);
    }
}
