using System.Numerics;
using System.Reflection;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using RenderingCore.Cameras;
using RenderingCore.Quality;
using RenderingCore.Settings;

namespace RenderingCore.Tests;

public sealed class CameraTests : Scene
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void After_a_bag_has_opened_the_camera_draws_as_before_however_often_it_was_told(bool drewOrdinaryThings)
    {
        Zrp.RenderDefaultUnlit = drewOrdinaryThings;
        for (var i = 0; i < 2; i++) Zrp.SetBypassRenderingState(true);
        Assert.Equal((ZRPCameraType.SimpleBypassCamera, true), (Zrp.CameraType, Zrp.RenderDefaultUnlit));
        for (var i = 0; i < 2; i++) Zrp.SetBypassRenderingState(false);
        Assert.Equal((ZRPCameraType.MainSceneCameraDP, drewOrdinaryThings), (Zrp.CameraType, Zrp.RenderDefaultUnlit));
    }

    /// <summary>A still picture is drawn again only when this number changes, so no setting may be left out.</summary>
    [Fact]
    public void Each_setting_changes_the_look_and_its_old_value_brings_the_old_look_back()
    {
        string[] others = [nameof(Zrp.RenderMode), nameof(Zrp.StillFrames), nameof(Zrp.MainLight), nameof(Zrp.HasOutlinedElements)];
        using var texture = new Texture(1, 1);
        var before = Zrp.Look;
        foreach (var owner in (object[])[Zrp, Zrp.rendering, Zrp.tonemapping, Zrp.upscaling])
            foreach (var setting in (owner == Zrp ? typeof(ZRPCamera) : owner.GetType())
                .GetProperties(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly))
            {
                if (setting.SetMethod is not { IsPublic: true } || others.Contains(setting.Name)) continue;
                var old = setting.GetValue(owner);
                setting.SetValue(owner, Other(old, Nullable.GetUnderlyingType(setting.PropertyType) ?? setting.PropertyType));
                Assert.True(before != Zrp.Look, setting.Name);
                setting.SetValue(owner, old);
                Assert.True(before == Zrp.Look, setting.Name);
            }

        object Other(object? old, Type type) => old switch
        {
            bool isOn => !isOn,
            float number => number + 1,
            Color color => color with { R = 1 - color.R / 2 },
            Enum value => Enum.GetValues(type).Cast<Enum>().First(other => !other.Equals(value)),
            _ => type == typeof(int) ? 5 : texture,
        };
    }

    [Fact]
    public void The_light_stays_behind_while_it_is_let_go_and_finds_its_place_again()
    {
        var light = Zrp.MainLight = new SceneObject("Sun", Camera.Object).Add<Light>();
        light.Place.LocalPosition = new(0, 1, 0);
        Zrp.DeparentMainLight();
        Camera.Place.Position = new(5, 0, 0);
        Assert.Equal(new(0, 1, 0), light.Place.Position);
        for (var i = 0; i < 2; i++) Zrp.ReparentMainLight();
        Assert.Equal(new(5, 1, 0), light.Place.Position);
        Zrp.Object.DestroyNow();
        Assert.True(light.IsGone);
    }

    [Fact]
    public void Shaders_learn_which_part_of_the_screen_the_camera_covers()
    {
        Camera.Viewport = new(-0.5f, 0.25f, 1, 1);
        Zrp.SetViewport();
        Assert.Equal(new Vector4(0, 0.25f, 0.5f, 0.75f), Material.Global.Vector("_Viewport"));
    }

    [Fact]
    public void A_pattern_behind_the_model_keeps_its_size_in_every_tier()
    {
        using var texture = new Texture(320, 100) { WrapX = Wrap.Repeat };
        Zrp.BackgroundTexture = texture;
        foreach (var tier in Enum.GetValues<SrpGraphicsTier>())
        {
            QualityManager.GraphicsTier = tier;
            Assert.Equal(new(4, 1), Zrp.BackgroundTextureScale);
        }
    }
}
