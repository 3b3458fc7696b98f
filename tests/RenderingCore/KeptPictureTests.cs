using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using RenderingCore.Settings;
using static RenderingCore.Settings.ZRPCameraRenderMode;

namespace RenderingCore.Tests;

public sealed class KeptPictureTests : Scene
{
    private static readonly Color red = new(1, 0, 0), green = new(0, 1, 0);

    [Fact]
    public void The_second_reuse_in_a_row_shows_the_kept_picture_until_a_new_one_is_wanted()
    {
        var box = Put(red);
        Assert.True(IsReddish(See()));
        Paint(green);
        Zrp.RenderMode = Reuse;
        Assert.True(IsGreenish(See()));
        Zrp.RenderMode = Reuse;
        Paint(red);
        Assert.True(IsGreenish(See()));

        // A kept picture cannot be reused at another size.
        Camera.Target!.Resize(32, 32);
        Assert.True(IsReddish(See(16, 16)));
        Paint(green);
        Zrp.RenderMode = Generate;
        Assert.True(IsGreenish(See(16, 16)));

        void Paint(Color color) => box.Material!.Set(Material.MainColor, color);
    }

    [Fact]
    public void A_still_view_becomes_finer_and_is_then_kept_until_it_moves()
    {
        var box = Put(red, size: 1.01f); // the box's left edge lies within a pixel
        Zrp.StillFrames = PipelineSettings.PicturesOfStillView;
        var mixed = Edge();
        Assert.InRange(mixed.B, 0.2f, 0.95f);

        box.Object.Active = false;
        Assert.Equal(mixed, Edge());
        Zrp.StillFrames = 0;
        Assert.Equal(1, Edge().B);

        Color Edge() => See(15);
    }

    [Fact]
    public void Only_cameras_with_a_pipeline_component_are_drawn()
    {
        Put(red);
        using var heard = new HeardLog();
        Asset.Settings = Asset.Settings with { RenderPassCameraConfigurations = [Asset.Settings.RenderPassCameraConfigurations[0]] };
        Assert.Equal(5, heard.Texts.Count(text => text.EndsWith("It will use the MainSceneCameraDP config by default")));
        Zrp.CameraType = ZRPCameraType.EOPCamera; // a camera type without a configuration of its own uses that of the main scene
        Assert.True(IsReddish(See()));
        var other = new SceneObject("Stranger").Add<Camera>(camera => camera.Target = new(8, 8));
        other.DrawNow();
        Assert.Equal(0, other.Target!.ToTexture()[4, 4].A);
        var canvases = Camera.ForUi("Canvases");
        canvases.Target = new(8, 8);
        canvases.DrawNow();
        Assert.EndsWith("Stranger", heard.Texts[^1]);
    }
}
