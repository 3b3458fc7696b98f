using System.Numerics;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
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
