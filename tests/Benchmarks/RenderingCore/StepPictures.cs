using System.Diagnostics;
using System.Numerics;
using Engine;
using Engine.Devices;
using Engine.Maths;
using Engine.Objects;
using Engine.Storage;
using Engine.ThreeD;
using Engine.Time;
using ModelToolkit.Generator;
using ModelToolkit.Materials.Shaders;
using ModelToolkit.Model;
using ModelToolkit.Providers;
using ModelToolkit.Rendering;
using ModelToolkit.Utilities;
using RenderingCore;
using RenderingCore.Cameras;
using RenderingCore.Passes;
using RenderingCore.Quality;

namespace Benchmarks.RenderingCore;

/// <summary>The time to draw a moving picture of the largest set in each tier, and its solid bricks alone against one bare draw.</summary>
internal sealed class StepPictures : IBenchmark
{
    private const int Bricks = 1000;

    public void Run()
    {
        using var run = EngineRun.StartByHand();
        Window.Open("Step pictures", offscreen: true);
        var service = ModelGeneratorService.CreateInstance(new()
        {
            BootstrapLoadMethod = LoadMethod.STREAMING_ASSETS,
            ModelResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
        }, null);
        SceneObject? model = null;
        service.PlaceModelOrder(new()
        {
            Url = Path.Combine(Folders.Packaged, "sets", "81501", "81501_model.xml"),
            Method = LoadMethod.STREAMING_ASSETS,
            SkuId = "81501",
            VxId = "81501M",
            FinishedModelCallback = (made, code) => model = made ?? throw new InvalidOperationException($"{code}"),
        });
        while (model is null) HandClock.Advance(0.1);
        var all = model.AllBelow<SceneBrick>();
        foreach (var brick in all.Skip(Bricks)) brick.SetVisibility(SceneBrickVisibility.Hidden, force: false);

        var camera = new SceneObject("Camera").Add<Camera>(camera => (camera.Target, camera.FieldOfView) = (new(1280, 800), 16));
        camera.Place.LocalAngles = new(30, 225, 0);
        var bounds = BoundsUtils.GetBounds([.. all.Take(Bricks)], BoundsUtils.BoundType.MeshBounds);
        var distance = bounds.HalfSize.Length() / MathF.Sin(camera.FieldOfView / 2 * Turn.ToRadians);
        (camera.Near, camera.Far) = (distance / 2, distance * 2);
        camera.Place.Position = bounds.Center - camera.Place.Forward * distance;
        var zrp = camera.Object.Add<ZRPCamera>();
        zrp.ClearWithTexture = true;
        zrp.EnableOutline = true;
        zrp.ShadowStrength = 0.65f;
        zrp.BloomIntensity = 0;
        zrp.MainLight = new SceneObject("Sun", camera.Object).Add<Light>(light => light.Shadows = new(1));
        zrp.MainLight.Place.LocalAngles = new(30, 40, 0);
        ShadowPlane.New();

        var seen = MeshView.All.Where(view => view.Object.Layer == RenderConstants.OPAQUE_LAYER.GetMask() && view.Mesh is not null
            && view.CastsShadows | view.Object.Name != "ShadowPlane").ToArray();
        Console.WriteLine(
            $"  {Bricks} bricks, {seen.Length} views, {seen.Sum(view => view.Mesh!.Triangles.Length / 3)} triangles, " +
                $"{seen.Select(view => (view.Mesh, view.Material)).Distinct().Count()} kinds");

        MeasureSolidBricks(camera, zrp, seen);
        MeasureTiers(camera, zrp);
    }

    private static void MeasureSolidBricks(Camera camera, ZRPCamera zrp, MeshView[] seen)
    {
        // The bare draw: one mesh, one colour, one call, in the same light.
        var joined = Mesh.Join("all", [.. seen.Select(view => (view.Mesh!, view.Place.ToWorld))]);
        var material = seen[0].Material!;
        using var pipeline = new ZekoRenderPipelineAsset
        {
            Settings = new()
            {
                RenderPassCameraConfigurations = [
            new(ZRPCameraType.MainSceneCameraDP, RenderPassType.Opaque)]
            }
        }.CreatePipeline();
        Pipeline.Current = pipeline;
        (zrp.ClearWithTexture, zrp.EnableOutline) = (false, false);
        while (!MeshView.All.Any(static view => view.IsJoined)) Draw(camera);
        using var target = new RenderTarget(1280, 800);
        var (ours, bare) = Measure.InTurns(() => Draw(camera), () => Painter.OutOfTurn(() =>
        {
            Painter.Into(target, target.Depth);
            Painter.Clear(Color.White);
            Painter.See(camera.View, camera.Projection);
            Painter.Draw(joined, material, Matrix4x4.Identity, BrickShaders.Lit);
            Gpu.Gl.Finish();
        }), 21, between: () => { });
        (zrp.ClearWithTexture, zrp.EnableOutline) = (true, true);
        Limits.Check(ours / bare <= 1.2,
            $"  solid bricks alone: {ours:0.0} ms, {bare:0.0} by one bare draw, {ours / bare:0.00} times as long (wanted: 1.2 at most)");
    }

    private static void MeasureTiers(Camera camera, ZRPCamera zrp)
    {
        using var pipeline = new ZekoRenderPipelineAsset { Settings = new() { AutomaticQualityAdjustments = false } }.CreatePipeline();
        Pipeline.Current = pipeline;
        while (!MeshView.All.Any(static view => view.IsJoined)) Draw(camera); // the meshes are joined once the model stands still
        foreach (var tier in Enum.GetValues<SrpGraphicsTier>())
        {
            QualityManager.GraphicsTier = tier;
            var time = Measure.Milliseconds(() => Draw(camera), 21);
            Limits.Check(time <= 33,
                $"  {tier}: {time:0.0} ms (wanted: 33 at most) = {PassesOf(pipeline, camera)}");
        }
        var before = GC.GetAllocatedBytesForCurrentThread();
        Draw(camera);
        Console.WriteLine($"  {GC.GetAllocatedBytesForCurrentThread() - before} bytes allocated a frame");
        zrp.RenderMode = ZRPCameraRenderMode.Reuse;
        Draw(camera);
        zrp.RenderMode = ZRPCameraRenderMode.Reuse;
        Console.WriteLine($"  kept picture: {Measure.Milliseconds(() => Draw(camera), 21):0.0} ms");
    }

    /// <summary>The shortest of several times for each pass, because other load on the machine only adds to them.</summary>
    private static string PassesOf(ZekoRenderPipeline pipeline, Camera camera)
    {
        var times = new OrderedDictionary<RenderPassType, double>();
        var began = 0L;
        pipeline.PassEnded = pass =>
        {
            Gpu.Gl.Finish();
            var time = Stopwatch.GetElapsedTime(began).TotalMilliseconds;
            times[pass] = Math.Min(times.GetValueOrDefault(pass, time), time);
            began = Stopwatch.GetTimestamp();
        };
        for (var i = 0; i < 21; i++)
        {
            began = Stopwatch.GetTimestamp();
            Draw(camera);
        }
        pipeline.PassEnded = null;
        return string.Join(" + ", times.Select(pass => $"{pass.Key} {pass.Value:0.0}"));
    }

    private static void Draw(Camera camera)
    {
        camera.DrawNow();
        Gpu.Gl.Finish();
    }
}
