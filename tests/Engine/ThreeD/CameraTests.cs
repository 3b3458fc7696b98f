using System.Numerics;
using Engine.Devices;
using Engine.Objects;
using Engine.ThreeD;

namespace Engine.Tests.ThreeD;

public sealed class CameraTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    [Fact]
    public void The_middle_of_the_screen_lies_ahead_and_up_is_up()
    {
        var camera = Make();
        camera.Place.Position = new(1, 2, 3);
        Assert.Equal(new(640, 400, 5), Rounded(camera.WorldToScreen(new(1, 2, 8))));
        // The field of view is 60 degrees high: at distance 5 the upper edge is 5 · tan 30° away.
        var edge = 5 * MathF.Tan(MathF.PI / 6);
        Assert.Equal(new(640, 800, 5), Rounded(camera.WorldToScreen(new(1, 2 + edge, 8))));
        Assert.True(camera.WorldToScreen(new(2, 2, 8)).X > 640);
        Assert.Equal(-1, camera.WorldToScreen(new(1, 2, 2)).Z, 0.001f);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Points_of_the_screen_find_their_way_back(bool orthographic)
    {
        var camera = Make();
        (camera.IsOrthographic, camera.Viewport) = (orthographic, new(0.25f, 0, 0.5f, 1));
        camera.Place.Position = new(4, 5, -6);
        camera.Place.LookAt(new(0, 1, 0));
        var point = new Vector3(0.5f, 1.5f, 0.2f);
        Assert.Equal(point, camera.ScreenToWorld(camera.WorldToScreen(point)), Nearly);

        var pixel = camera.WorldToScreen(point);
        var ray = camera.RayThrough(new(pixel.X, pixel.Y));
        Assert.Equal(point, ray.At(Vector3.Dot(point - ray.From, ray.Direction)), Nearly);
    }

    [Fact]
    public void A_set_projection_holds_until_it_is_reset()
    {
        var camera = Make();
        var computed = camera.Projection;
        camera.Projection = Matrix4x4.Identity;
        camera.FieldOfView = 30;
        Assert.Equal(Matrix4x4.Identity, camera.Projection);
        camera.ResetProjection();
        camera.FieldOfView = 60;
        Assert.Equal(computed, camera.Projection);
        // In clip space the near plane is at −1 and the far plane at 1.
        Assert.Equal(-1, Depth(camera.Near), 0.001f);
        Assert.Equal(1, Depth(camera.Far), 0.001f);

        float Depth(float distance)
        {
            var clip = Vector4.Transform(new Vector4(0, 0, -distance, 1), computed);
            return clip.Z / clip.W;
        }
    }

    [Fact]
    public void A_camera_for_the_user_interface_maps_pixel_to_pixel()
    {
        Device.Choose(DeviceModel.Phone, 2);
        var camera = Camera.ForUi("Ui");
        Assert.Equal(new(300, 500, 1000), Rounded(camera.WorldToScreen(new(300, 500, 0))));
    }

    [Fact]
    public void Cameras_stand_in_their_order()
    {
        var (first, second, third) = (Make(), Make(), Make());
        (first.Order, second.Order) = (2, -1);
        Assert.Equal([second, third, first], Camera.All);
        third.Object.Active = false;
        Assert.Equal([second, first], Camera.All);
    }

    internal static bool Nearly(Vector3 a, Vector3 b) => (a - b).Length() < 0.001f;

    private static Camera Make() => new SceneObject("Camera").Add<Camera>();

    private static Vector3 Rounded(Vector3 v) => new(MathF.Round(v.X, 1), MathF.Round(v.Y, 1), MathF.Round(v.Z, 2));
}
