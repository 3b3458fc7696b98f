using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using ModelToolkit.Rendering;
using RenderingCore.Lighting;

namespace RenderingCore.Tests;

public sealed class LightingTests : Scene
{
    [Fact]
    public void Shaders_learn_of_eight_lights_and_of_the_last_that_shines_from_far_away()
    {
        Assert.Equal((Vector4.Zero, Color.Black), Sun());
        var lamp = Add(LightKind.Point, null);
        lamp.Place.Position = new(1, 2, 3);
        var red = Add(LightKind.Directional, null);
        var blue = Add(LightKind.Directional, null);
        (red.Color, blue.Color, blue.Intensity) = (new(1, 0, 0), new(0, 0, 1), 0.5f);
        var spot = Add(LightKind.Spot, null);
        (spot.SpotAngle, spot.Range) = (90, 2);
        Assert.Equal((new(0, 0, -1, 0), new(0, 0, 0.5f, 0.5f)), Sun());
        Assert.Equal([new(1, 2, 3, 10), new(0, 0, -1, 0), new(0, 0, -1, 0), new(0, 0, 0, 0.25f)], List("_LightDataArray")[..4]);
        Assert.Equal([-2, -1, -1], List("_LightColorArray")[..3].Select(color => color.W));
        Assert.Equal(1 / (MathF.Cos(MathF.Atan(0.71875f)) - MathF.Cos(MathF.PI / 4)), List("_LightSpotDirArray")[3].W, 0.001f);

        for (var i = 0; i < 6; i++) _ = Add(LightKind.Point, null);
        var ninth = Add(LightKind.Directional, null);
        Sun();
        Assert.Equal((true, false), (LightingUtils.IsLightVisible(red), LightingUtils.IsLightVisible(ninth)));

        // A camera may use only the lights below it.
        Zrp.HandleOnlyChildLights = true;
        var own = Add(LightKind.Point, Camera.Object);
        Assert.Equal((Vector4.Zero, Color.Black), Sun());
        Assert.Equal((true, false), (LightingUtils.IsLightVisible(own), LightingUtils.IsLightVisible(red)));
        Assert.Equal([new(0, 0, -1, 0), Vector4.Zero], List("_LightDataArray")[..2]);
    }

    [Fact]
    public void What_fades_in_beside_a_small_model_is_as_bright_as_without_it()
    {
        Put(new(1, 0, 0), RenderConstants.GHOST_LAYER, size: 1.8f);
        Zrp.HasGhosts = true;
        var alone = See(32, 8);
        Put(new(1, 0, 0), size: 0.05f).Place.Position = new(0, 0.95f, 5);
        Assert.InRange(See(32, 8).R, alone.R * 0.85f, alone.R * 1.15f);
    }

    private (Vector4, Color) Sun()
    {
        See();
        return (Material.Global.Vector("_WorldSpaceLightPos0"), Material.Global.Color("_LightColor0"));
    }

    private static Vector4[] List(string name) => [.. Material.Global.List<Vector4>(name)];

    private static Light Add(LightKind kind, SceneObject? parent) =>
        new SceneObject("Light", parent).Add<Light>(light => light.Kind = kind);
}
