using Engine.Devices;
using Engine.Maths;
using RenderingCore.Cameras;
using RenderingCore.Passes;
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
        (Camera.Target, Zrp.upscaling.mode, Zrp.rendering.renderScale, Zrp.EnableOutline) = (null, mode, 0.5f, true);
        using var seen = SKBitmap.Decode(Window.DevicePicture());
        Assert.True(seen.GetPixel(640, 400).Red > 200 && seen.GetPixel(640, 400).Blue < 100);
        Assert.Equal((SKColors.Blue, SKColors.Blue), (seen.GetPixel(2, 2), seen.GetPixel(1270, 790)));
        Assert.Equal(mode != UpscalingMode.FSR2, UpscalingPass.IsSupported(mode));
    }
}
