using System.Numerics;
using Engine;
using Engine.Devices;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.Storage;
using Engine.ThreeD;
using Engine.Time;
using ModelToolkit.Generator;
using ModelToolkit.Model;
using ModelToolkit.Providers;
using ModelToolkit.Utilities;
using RenderingCore;
using RenderingCore.Cameras;

namespace Benchmarks.RenderingCore;

/// <summary>
/// Turns finished models by a fifth of a pixel at a time, and counts the pixels that change and change back at once: they flicker while
/// somebody turns the model.
/// </summary>
internal sealed class SmallTurns : IBenchmark
{
    private const int Pictures = 16, Width = 1280, Height = 800;
    private const float Step = 0.02f, Visible = 0.08f;

    public void Run()
    {
        foreach (var (set, most) in (ReadOnlySpan<(string, int)>)[("81201", 10), ("81202", 10), ("81501", 50)])
        {
            using var run = EngineRun.StartByHand();
            Window.Open("Small turns", offscreen: true);
            using var pipeline = new ZekoRenderPipelineAsset { Settings = new() { AutomaticQualityAdjustments = false } }.CreatePipeline();
            Pipeline.Current = pipeline;
            foreach (var flickering in Turned(Load(set)))
                Limits.Check(flickering <= most, $"  {set}: {flickering:0} pixels flicker in each picture (wanted: {most} at most)");
        }
    }

    private static SceneObject Load(string set)
    {
        var service = ModelGeneratorService.CreateInstance(new()
        {
            BootstrapLoadMethod = LoadMethod.STREAMING_ASSETS,
            ModelResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
        }, null);
        SceneObject? model = null;
        service.PlaceModelOrder(new()
        {
            Url = Path.Combine(Folders.Packaged, "sets", set, set + "_model.xml"),
            Method = LoadMethod.STREAMING_ASSETS,
            SkuId = set,
            VxId = set + "M",
            FinishedModelCallback = (made, code) => model = made ?? throw new InvalidOperationException($"{code}"),
        });
        while (model is null) HandClock.Advance(0.1);
        return model;
    }

    private static IEnumerable<float> Turned(SceneObject model)
    {
        var camera = new SceneObject("Camera").Add<Camera>(static camera =>
        {
            (camera.Target, camera.FieldOfView) = (new(Width, Height), 16);
            (camera.Near, camera.Far) = (0.8f, 1000);
        });
        var zrp = camera.Object.Add<ZRPCamera>();
        zrp.ClearWithTexture = true;
        zrp.ShadowStrength = 0.65f;
        zrp.BloomIntensity = 0;
        zrp.MainLight = new SceneObject("Sun", camera.Object).Add<Light>(static light => light.Shadows = new(1));
        zrp.MainLight.Place.LocalAngles = new(30, 40, 0);
        ShadowPlane.New();
        var bounds = BoundsUtils.GetBounds([.. model.AllBelow<SceneBrick>()], BoundsUtils.BoundType.MeshBounds);
        var distance = bounds.HalfSize.Length() / MathF.Sin(camera.FieldOfView / 2 * Turn.ToRadians) * 0.8f;
        LookFrom(0);
        while (!MeshView.All.Any(static view => view.IsJoined)) camera.DrawNow(); // the look of a model that has stood still before

        foreach (var from in (float[])[225, 52])
        {
            var pictures = new Pixel[Pictures][];
            for (var i = 0; i < Pictures; i++)
            {
                LookFrom(from + i * Step);
                camera.DrawNow();
                using var picture = camera.Target!.ToTexture();
                pictures[i] = picture.Pixels().ToArray();
            }
            yield return Enumerable.Range(1, Pictures - 2).Sum(i => Flickering(pictures[i - 1], pictures[i], pictures[i + 1]))
                / (Pictures - 2f);
        }

        void LookFrom(float angle)
        {
            camera.Place.LocalAngles = new(25, angle, 0);
            camera.Place.Position = bounds.Center - camera.Place.Forward * distance;
        }
    }

    private static int Flickering(Pixel[] before, Pixel[] now, Pixel[] after)
    {
        var count = 0;
        for (var at = 0; at < now.Length; at++)
        {
            if (now[at] == before[at] || now[at] == after[at]) continue;
            var color = now[at].ToColor().AsVector;
            var (came, goes) = (color - before[at].ToColor().AsVector, color - after[at].ToColor().AsVector);
            if (Vector4.Dot(came, goes) > 0 && MathF.Min(came.Length(), goes.Length()) > Visible) count++;
        }
        return count;
    }
}
