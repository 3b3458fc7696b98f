using System.Numerics;
using Engine.Machine;
using Engine.Maths;
using Engine.ThreeD;
using RenderingCore.Settings;
using SkiaSharp;

namespace RenderingCore.Tests;

public sealed class EffectsTests : Scene
{
    [Theory]
    [InlineData(TonemappingMode.ACES)]
    [InlineData(TonemappingMode.Filmic)]
    [InlineData(TonemappingMode.Lottes)]
    [InlineData(TonemappingMode.Reinhard)]
    [InlineData(TonemappingMode.Reinhard2)]
    [InlineData(TonemappingMode.Uchimura)]
    [InlineData(TonemappingMode.Uncharted2)]
    [InlineData(TonemappingMode.Unreal)]
    public void Tone_curves_keep_the_order_of_light_and_dark(TonemappingMode mode)
    {
        Zrp.tonemapping.mode = mode;
        Zrp.BloomIntensity = 0;
        var last = -1f;
        foreach (var light in (float[])[0, 0.25f, 0.5f, 0.75f, 1])
        {
            Camera.Background = new(light, light, light);
            var seen = See().R;
            Assert.True(seen > last, $"{light}: {seen} after {last}");
            last = seen;
        }
    }

    [Fact]
    public void Only_bright_places_glow()
    {
        Camera.Background = Color.Black;
        Put(new(1, 1, 1));
        var (beside, far) = ((X: 49, Y: 32), (X: 62, Y: 62));
        Zrp.BloomIntensity = 0;
        Assert.Equal(0, See(beside.X, beside.Y).R);
        Zrp.BloomIntensity = 2;
        Assert.True(See(beside.X, beside.Y).R > 0.02f);
        Assert.Equal(0, See(far.X, far.Y).R);
    }

    [Theory]
    [InlineData(UpscalingMode.None)]
    [InlineData(UpscalingMode.ImageScaling)]
    [InlineData(UpscalingMode.FSR)]
    [InlineData(UpscalingMode.FSR2)]
    public void A_camera_that_is_drawn_small_fills_the_screen_all_the_same(UpscalingMode mode)
    {
        Put(new(1, 0, 0));
        Camera.Target = null;
        Zrp.upscaling.mode = mode;
        Zrp.rendering.renderScale = 0.5f;
        Zrp.EnableOutline = true;
        using var seen = SKBitmap.Decode(Window.DevicePicture());
        Assert.True(seen.GetPixel(640, 400).Red > 200 && seen.GetPixel(640, 400).Blue < 100);
        Assert.Equal((SKColors.Blue, SKColors.Blue), (seen.GetPixel(2, 2), seen.GetPixel(1270, 790)));
    }

    [Fact]
    public void Small_pictures_of_a_moving_view_become_a_sharp_large_one_together()
    {
        for (var i = 0; i < 6; i++)
        {
            var bar = Put(new(1, 0, 0), size: 0.1f);
            (bar.Place.Position, bar.Place.LocalAngles) = (new(i * 0.3f - 0.8f, 0, 5), new(0, 0, 10 + 5 * i));
            bar.Mesh = Shapes.Box(new(0.02f + 0.005f * i, 1.4f, 0.1f));
        }
        (Camera.Target, Zrp.BloomIntensity) = (null, 0);
        Assert.InRange(Error(UpscalingMode.FSR2), 0, 0.85 * Error(UpscalingMode.ImageScaling));

        // The difference between the last of several pictures and the exact one, while the camera moves.
        double Error(UpscalingMode mode)
        {
            (Zrp.StillFrames, Zrp.upscaling.mode, Zrp.upscaling.quality) = (0, mode, UpscalingQuality.Performance);
            Zrp.rendering.renderScale = mode == UpscalingMode.FSR2 ? 1 : 0.5f;
            for (var i = 0; i < 12; i++)
            {
                Camera.Place.Position += new Vector3(0.003f, 0.001f, 0);
                _ = Seen();
            }
            var moving = Seen();
            Zrp.StillFrames = PipelineSettings.PicturesOfStillView;
            return Seen().Zip(moving, (one, other) => Math.Abs(one.Red - other.Red)).Average();
        }

        static SKColor[] Seen()
        {
            using var seen = SKBitmap.Decode(Window.DevicePicture());
            return seen.Pixels;
        }
    }
}
