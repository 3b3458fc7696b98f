using Engine;
using Engine.Machine;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;
using ModelToolkit.Shaders;
using RenderingCore.Cameras;
using RenderingCore.Quality;
using RenderingCore.Settings;

namespace RenderingCore.Tests;

/// <summary>Effects that take several frames. With a hand-driven clock they would be complete at once.</summary>
public sealed class RealTimeTests : IDisposable
{
    private readonly EngineRun run = EngineRun.Start();
    private readonly ZekoRenderPipeline pipeline;
    private readonly ZRPCamera camera;

    public RealTimeTests()
    {
        Window.Open("Tests", offscreen: true);
        BrickShaders.Install();
        camera = new SceneObject("Camera").Add<Camera>(camera => camera.Target = new(64, 64)).Object.Add<ZRPCamera>();
        Pipeline.Current = pipeline = new ZekoRenderPipelineAsset().CreatePipeline();
    }

    public void Dispose()
    {
        pipeline.Dispose();
        run.Dispose();
    }

    [Fact]
    public void A_view_that_came_to_rest_unseen_is_finished_as_soon_as_it_is_shown_and_then_drawn_no_more()
    {
        var (pictures, framesAfter) = (0, 0);
        pipeline.PassEnded = pass => pictures += pass == RenderPassType.Opaque ? 1 : 0;
        Play(() =>
        {
            camera.StillFrames = 1000;
            return pictures < PipelineSettings.PicturesOfStillView || ++framesAfter < 10;
        });
        Assert.Equal(PipelineSettings.PicturesOfStillView, pictures);
    }

    [Fact]
    public void Shadows_fade_out_of_a_moving_picture_that_becomes_coarser()
    {
        camera.MainLight = new SceneObject("Sun", camera.Object).Add<Light>(static light => light.Shadows = new(1));
        camera.ShadowStrength = 1;
        List<float> strengths = [];
        pipeline.PassEnded = pass =>
        {
            if (pass == RenderPassType.Opaque) strengths.Add(Material.Global.Vector("_ShadowParams").X);
        };
        Play(() =>
        {
            camera.StillFrames = 0;
            Redraw.Ask();
            if (strengths.Count == 5) QualityManager.GraphicsTier = SrpGraphicsTier.Medium;
            return strengths.Count < 5 || strengths[^1] > 0;
        });
        Assert.All(strengths[..5], strength => Assert.Equal(1, strength));
        Assert.All(strengths.Zip(strengths.Skip(1)), pair => Assert.InRange(pair.First - pair.Second, 0, 0.51f));
        Assert.Equal(0, strengths[^1]);
    }

    private void Play(Func<bool> goesOn)
    {
        using var watch = Loop.Every(Phase.BeforeDraw, () =>
        {
            if (!goesOn() || Clock.RealNow > 20) Loop.Quit();
        });
        run.Play();
    }
}
