using Engine.Objects;
using Engine.ThreeD;
using RenderingCore.Settings;

namespace RenderingCore.Tests;

/// <summary>A small box before a large one, on which its shadow falls.</summary>
public sealed class ShadowTests : Scene
{
    public ShadowTests()
    {
        Put(new(0.8f, 0.8f, 0.8f), away: 6, size: 2);
        Put(new(1, 0, 0), size: 0.4f).Place.Position = new(0, 0.6f, 4);
        Zrp.MainLight = new SceneObject("Sun", Camera.Object).Add<Light>(light => light.Shadows = new(1));
        Zrp.MainLight.Place.LocalAngles = new(40, 0, 0);
    }

    [Fact]
    public void A_brick_darkens_what_lies_in_its_shadow_if_the_light_casts_any_and_it_is_near_enough()
    {
        var light = Column(0);
        var dark = Column(0.65f);
        Assert.InRange(Darker(light, dark), 5, 25);

        // The large box begins 5 units away from the camera.
        Settings(new() { MaxDistance = 5, DistanceFade = 0.5f });
        Assert.Equal(0, Darker(light, Column(0.65f)));
        Settings(new() { MaxDistance = 8, DistanceFade = 0.5f });
        var faint = Column(0.65f);
        Assert.InRange(Darker(light, faint), 5, 25);
        Assert.InRange(Darker(faint, dark), 5, 25);
    }

    [Theory]
    [InlineData(2, ShadowFilter.PCF2x2)]
    [InlineData(3, ShadowFilter.PCF3x3)]
    [InlineData(4, ShadowFilter.PCF5x5)]
    public void Cascades_keep_near_shadows_sharp_in_a_wide_scene(int count, ShadowFilter filter)
    {
        var wanted = Shadow();
        Assert.InRange(wanted.Sum(), 0.5f, 2);
        Put(new(1, 1, 1), away: 400);
        var blurred = Distance(wanted, Shadow());
        Settings(new() { CascadeCount = count, Filter = filter, CascadeRatio1 = 0.02f });
        var sharp = Distance(wanted, Shadow());
        Assert.True(sharp < blurred / 3, $"{sharp} is not much less than {blurred}");

        float[] Shadow() => [.. Column(0).Zip(Column(0.65f), (light, dark) => light - dark)];
        static float Distance(float[] one, float[] other) => one.Zip(other, (a, b) => MathF.Abs(a - b)).Sum();
    }

    private void Settings(ShadowParameters shadows) => Asset.Settings = Asset.Settings with { ShadowParameters = shadows };

    private static int Darker(float[] one, float[] other) => one.Zip(other).Count(pair => pair.Second < pair.First - 0.02f);

    /// <summary>The middle of the picture from bottom to top.</summary>
    private float[] Column(float strength)
    {
        Zrp.ShadowStrength = strength;
        Camera.DrawNow();
        var seen = Camera.Target!.ToTexture();
        return [.. Enumerable.Range(0, 64).Select(y => seen[32, y].R)];
    }
}
