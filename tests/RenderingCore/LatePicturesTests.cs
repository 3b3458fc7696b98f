using Engine;
using Engine.Devices;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;
using ModelToolkit.Materials.Shaders;
using RenderingCore.Cameras;
using RenderingCore.Passes;

namespace RenderingCore.Tests;

/// <summary>In real time: by hand all pictures of a still view are drawn at once.</summary>
public sealed class LatePicturesTests
{
    [Fact]
    public void A_view_that_came_to_rest_unseen_is_finished_as_soon_as_it_is_shown_and_then_drawn_no_more()
    {
        using var run = EngineRun.Start();
        Window.Open("Tests", offscreen: true);
        BrickShaders.Install();
        using var pipeline = new ZekoRenderPipelineAsset().CreatePipeline();
        var (pictures, framesAfter) = (0, 0);
        pipeline.PassEnded = pass => pictures += pass == RenderPassType.Opaque ? 1 : 0;
        var camera = new SceneObject("Camera").Add<Camera>(camera => camera.Target = new(64, 64)).Object.Add<ZRPCamera>();
        Pipeline.Current = pipeline;
        using var watch = Loop.Every(Phase.BeforeDraw, () =>
        {
            camera.StillFrames = 1000;
            if (pictures >= ZekoRenderPipeline.PicturesOfStillView && ++framesAfter > 10 || Clock.RealNow > 20) Loop.Quit();
        });
        run.Play();
        Assert.Equal(ZekoRenderPipeline.PicturesOfStillView, pictures);
    }
}
