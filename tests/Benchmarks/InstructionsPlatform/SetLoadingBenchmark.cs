/*
 * Measures how long a set takes from request to usable timeline, with a limit on the loading and
 * another on the timeline. Run starts the asynchronous work and then plays the loop that carries
 * it on, until the last set is done and calls Loop.Quit. Each pass clears the asset cache, loads
 * the set's documents and a sub-build, builds the timeline and recalculates its cameras.
 */
using System.Diagnostics;
using Engine;
using Engine.Time;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Timeline;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;

namespace Benchmarks.InstructionsPlatform;

/// <summary>The time from the tap on a set to its first step, by the machine's clock.</summary>
internal sealed class SetLoadingBenchmark : IBenchmark
{
    public void Run()
    {
        using var run = EngineRun.Start();
        Measure().Unawaited();
        run.Play();
    }

    private static async Task Measure()
    {
        // Each set comes twice in a row, because a first load also pays for what happens once in a
        // process, such as compiling code.
        foreach (var (id, path) in new[] { ("81202", "Snow Cabin"), ("81202", "Snow Cabin"), ("81501", SubBuildLoader.MODULAR_PATH_NAME),
            ("81501", SubBuildLoader.MODULAR_PATH_NAME) })
        {
            // Otherwise the second load of a set could profit from assets of the first.
            await AssetCache.ClearCache(unloadAllDraftResources: true);
            using var manager = new BiLoadManager(new()
            {
                ConfigLoadMethod = LoadMethod.STREAMING_ASSETS,
                ModelLoadMethod = LoadMethod.STREAMING_ASSETS,
                ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
                WebEnvironment = WebBackend.LIVE, EnableConflictingElements = true,
            }, new ZorvOstrelService(15, new NoContentKeys()));
            var start = Stopwatch.GetTimestamp();
            var set = await (await manager.GetSkuLoader(new(id), default)).Load(null, default);
            // An interim time: the clock runs on, so the total below includes the documents.
            var documents = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            var loaded = await set.GetSubBuildLoader(set.SkuInfo.SubModels[0]).LoadSubBuild(path, null, default);
            var (bricks, time) = (loaded.SubBuildDraft.BricksMap.Count, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            // Up to 200 bricks may take one second, 201 or more two.
            var limit = bricks <= 200 ? 1000 : 2000;
            Limits.Check(time <= limit, $"  {id}: {bricks} bricks in {time:0} ms (at most {limit}), " +
                $"{documents:0} ms of them for the documents");
            start = Stopwatch.GetTimestamp();
            var timeline = TimelineDataBuilderDirector.CreateTimelineContext(
                TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], loaded))!;
            time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            Limits.Check(time <= 1000, $"    its timeline of {timeline.TimelineData.Steps.Count} steps in {time:0} ms (at most 1000)");
            start = Stopwatch.GetTimestamp();
            timeline.RecalculateCameraData(1000, 700);
            // Only printed: no limit applies to the cameras.
            Console.WriteLine($"    its cameras anew in {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0} ms");
            timeline.Cleanup();
        }
        Loop.Quit();
    }
}
