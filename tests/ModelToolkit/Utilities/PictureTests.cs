using System.Numerics;
using Engine;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using ModelToolkit.Utilities;

namespace ModelToolkit.Tests.Utilities;

public sealed class PictureTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    [Fact]
    public void Empty_margins_are_measured_and_cut_off()
    {
        var texture = new Texture(8, 8);
        Assert.Null(texture.CreateCroppedTexture());
        Assert.Same(texture, Utils.TrimImage(texture));
        texture[2, 5] = Color.White;
        Assert.Equal((new Vector4(2, 5, 5, 2), new Vector4(0, 2, 2, 0)), (texture.GetPadding(0), texture.GetPadding(3)));
        Assert.Equal(new Vector2(6, 6), texture.CreateCroppedTexture()!.Size);
        var sprite = texture.CreateSpriteAndBoundsData(out var info);
        Assert.Equal((new Vector2(2, 5), Vector2.One, new Vector2(-1.5f, 1.5f)), (sprite.Low, info.Size, info.Offset));

        var trimmed = Utils.TrimImage(texture);
        Assert.Equal((1, 1, Color.White, true), (trimmed.Width, trimmed.Height, trimmed[0, 0], texture.IsGone));
    }

    [Fact]
    public void Textures_are_copied_and_scaled()
    {
        var red = Utils.CreateTextureForColor(new(1, 0, 0, 0.5f), 4, 2);
        Assert.Equal((new Color(1, 0, 0), false), (red[3, 1], red.HasAlpha()));
        var copy = Utils.CopyTexture(red);
        copy[0, 0] = Color.Clear;
        Assert.Equal((new Color(1, 0, 0), true), (red[0, 0], copy.HasAlpha()));
        Assert.Equal((new Vector2(8, 3), new Color(1, 0, 0)), (red.ScaleTexture(8, 3).Size, red.ScaleTexture(8, 3)[7, 2]));
        Assert.Equal((false, true), (new Texture(100, 10).IsFitForCompression(), new Texture(99, 10).IsFitForCompression()));
    }

    [Fact]
    public void A_material_paints_an_opaque_copy()
    {
        Engine.Machine.Window.Open("Tests", offscreen: true);
        var source = new Texture(4, 2);
        source[3, 1] = new(1, 0, 0, 0.6f);
        var blitted = Utils.BlitTextures(source, new(PlainShaders.Copy));
        Assert.Equal((new Vector2(4, 2), 1f, 1f), (blitted.Size, blitted[3, 1].R, blitted[3, 1].A));
        Assert.False(blitted.HasAlpha());
    }

    [Fact]
    public void Boxes_around_turned_and_shrunk_things()
    {
        var parent = new SceneObject("Parent");
        var view = new SceneObject("Cube", parent).Add<MeshView>();
        view.Mesh = new Mesh { Positions = Utils.GetBoundsCorners(new(new(5, 0, 0), new(5))) };
        Assert.Equal([new(0, -5, -5), new(0, -5, 5)], view.Mesh.Positions[..2]);

        parent.Place.Rotation = Turn.About(Vector3.UnitZ, 90);
        var turned = Utils.GetObjectBoundsWithOffset(parent, out var offset);
        Assert.Equal(new Vector3(-5, 0, 0), offset);
        Assert.True(Vector3.Distance(new(0, 5, 0), turned.Center) < 1e-4, $"{turned}");

        Utils.ScaleDownTransform(parent, 1);
        Assert.True(Vector3.Distance(new(9), Utils.GetAABounds<MeshView>(parent).Size) < 1e-4);

        view.Mesh.Positions = [new(0, 0, 2), new(4, 4, 2)];
        Utils.ScaleDownTransform(parent, 1);
        Assert.True(Vector3.Distance(new(3, 3, 0), Utils.GetAABounds<MeshView>(parent).Size) < 1e-4);
    }

    [Fact]
    public void A_camera_at_the_fitting_distance_sees_the_whole_box()
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Object.Place.Position = new(1, 2, 3);
        var box = new Bounds(new(3, 1, 0), new(2, 1, 1));
        var distance = Utils.GetBoundsDistance(box, camera, 30, 40);
        Assert.Equal(new Vector3(1, 2, 3), camera.Object.Place.Position);
        camera.Object.Place.Position = Utils.CalculatePosition(30, 40, distance, box.Center);
        camera.Object.Place.LookAt(box.Center);
        Assert.True(Utils.AreBoundsWithinFrustrum(box, camera, 1));
        Assert.False(Utils.AreBoundsWithinFrustrum(box, camera, 5));
    }
}
