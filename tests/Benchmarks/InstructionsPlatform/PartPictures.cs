/*
 * Times how long it takes to draw up to sixty different parts of a large set into one picture. Run
 * sets up an offscreen window, a camera and a render pipeline, loads the set while it advances the
 * clock by hand, and then measures Take in three ways: as large as fits, at the size the panel's
 * layout asks for, and at that same size while the parts turn. The size found by the second
 * measurement is the input of the third, so their order matters.
 */
using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Machine;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;
using InstructionsPlatform.Loading;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using RenderingCore;
using RenderingCore.Cameras;

namespace Benchmarks.InstructionsPlatform;

/// <summary>
/// The time to draw sixty parts of the largest set into one picture, as the full-screen parts panel shows them: at first,
/// while they turn, and in the largest size.
/// </summary>
internal sealed class PartPictures : IBenchmark
{
    private const int Count = 60;

    public void Run()
    {
        using var run = EngineRun.StartByHand();
        Window.Open("Part pictures", offscreen: true);
        var eye = new SceneObject("Eye");
        eye.Add<Camera>();
        var camera = eye.Add<ZRPCamera>();
        // With automatic adjustments off, the quality stays the same from run to run and the times
        // can be compared.
        using var pipeline = new ZekoRenderPipelineAsset { Settings = new() { AutomaticQualityAdjustments = false } }.CreatePipeline();
        Pipeline.Current = pipeline;

        var loading = Load();
        // Reading Result before the task is done would block the thread that has to advance the
        // clock.
        HandClock.AdvanceUntil(() => loading.IsCompleted, atMost: 200);
        var timeline = loading.Result;
        foreach (var brick in timeline.TimelineData.SceneBricksList) brick.SetVisibility(SceneBrickVisibility.Visible, force: false);
        // One brick stands for each group key, so equal parts are drawn once. A set with fewer
        // groups gives fewer entries, which is why the output prints the real count.
        BatchBrickEntry[] parts = [.. timeline.TimelineData.SceneBricksList.DistinctBy(SceneBrickExtensions.GetGroupKey).Take(Count)
            .Select(brick => new BatchBrickEntry(null, [brick], ElementOverviewGroupType.SingleBrick))];
        var (images, view, size) = (new ImageService(camera, timeline.ExplosionsManager), timeline.TimelineData.Steps[^1].MainView, 0f);

        var largest = Measure.Milliseconds(() => Take(null, null), 21);
        // The function works out the scale from the measured part sizes for a panel of 1028 by 616
        // and doubles the largest. Each run stores the resulting size for the next measurement.
        var first = Measure.Milliseconds(() =>
            size = Take(null, static sizes => PartsLayout.Of(sizes, 1, new(1028, 616), isWide: true).Scales.Max() * 2), 21);
        // The rotation changes between the runs, outside the timed span, so no run draws the same
        // view as the one before.
        var again = Measure.Milliseconds(() => Take(size, null), 21,
            () => Array.ForEach(parts, static part => part.Rotation += new Vector2(0, 1)));
        Limits.Check(first <= 60,
            $"  {parts.Length} parts out of {timeline.TimelineData.SceneBricksList.Count} bricks: {first:0.0} ms (wanted: 60 at most), " +
                $"{again:0.0} while they turn, {largest:0.0} as large as fits");

        float Take(float? maximum, Func<IReadOnlyList<Vector2>, float>? getPixelsOfUnit)
        {
            var made = images.GetBrickGroupBatchSnapshot(parts, null, view, maximum, maximum is null, getPixelsOfUnit);
            // Waits until the graphics processor is done; otherwise only the handing over of
            // commands would be timed.
            Gpu.Gl.Finish();
            return made.OrthoSize;
        }
    }

    private static async Task<TimelineContext> Load()
    {
        using var manager = new BiLoadManager(new()
        {
            ConfigLoadMethod = LoadMethod.STREAMING_ASSETS,
            ModelLoadMethod = LoadMethod.STREAMING_ASSETS,
            ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
            WebEnvironment = WebBackend.LIVE,
        }, new ZorvOstrelService(15, new NoContentKeys()));
        var set = await (await manager.GetSkuLoader(new("81501"), default)).Load(null, default);
        var path = await set.GetSubBuildLoader(set.SkuInfo.SubModels[0]).LoadSubBuild(SubBuildLoader.MODULAR_PATH_NAME, null, default);
        return TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path))!;
    }
}
