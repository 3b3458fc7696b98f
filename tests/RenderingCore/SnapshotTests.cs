using Engine.Devices;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using ModelToolkit.Rendering;
using RenderingCore.Cameras;
using RenderingCore.Settings;

namespace RenderingCore.Tests;

public sealed class SnapshotTests : Scene
{
    [Fact]
    public void A_snapshot_shows_what_it_is_asked_to_and_leaves_the_camera_as_it_was()
    {
        Put(new(1, 0, 0));
        Put(new(0, 1, 0), RenderConstants.SNAPSHOT_LAYER, away: 3);
        (Camera.Target, Zrp.EnableFinalBlur, Zrp.RenderMode) = (null, true, ZRPCameraRenderMode.Reuse);
        var place = Camera.Place.Position;
        using var picture = new RenderTarget(40, 20);
        var positioned = 0;
        var config = new SnapshotConfig(Camera)
        {
            TargetTexture = picture,
            TargetTextureSize = (40, 20),
            BackgroundData = new(backgroundColor: Color.Clear),
            OpaqueLayers = Layers.Mask(RenderConstants.SNAPSHOT_LAYER),
            FitMode = SnapshotFitMode.Custom,
            CustomCameraTransformProvider = camera => camera.Place.Position = new(0.2f, 0, 0),
            OnPositioned = _ => positioned++,
        };
        for (var i = 0; i < 2; i++) Zrp.RenderSnapshot(config, Camera);
        var seen = picture.ToTexture();
        Assert.True(IsGreenish(seen[20, 10]));
        Assert.Equal((0, 1), (seen[1, 1].A, positioned));
        AssertAsBefore();

        config.CustomCameraTransformProvider = _ => throw new InvalidOperationException("lost");
        Assert.Throws<InvalidOperationException>(() => Zrp.RenderSnapshot(config, Camera));
        AssertAsBefore();

        void AssertAsBefore()
        {
            Assert.Equal((place, null, true, null), (Camera.Place.Position, Camera.Target, Zrp.EnableFinalBlur, Zrp.OpaqueMaskOverride));
            Assert.Equal((ZRPCameraType.MainSceneCameraDP, ZRPCameraRenderMode.Reuse), (Zrp.CameraType, Zrp.RenderMode));
            // The camera's aspect ratio still follows the screen.
            Device.Choose(DeviceModel.Phone);
            Assert.Equal(Device.Pixels.X / Device.Pixels.Y, Camera.Aspect);
            Device.Choose(DeviceModel.Tablet);
        }
    }

    [Fact]
    public void A_part_has_the_same_shades_in_all_pictures_however_the_views_light_stands()
    {
        Put(new(1, 0, 0), RenderConstants.SNAPSHOT_LAYER);
        Zrp.MainLight = new SceneObject("Main light", Camera.Object).Add<Light>();
        using var picture = new RenderTarget(40, 20);
        var config = new SnapshotConfig(Camera)
        {
            TargetTexture = picture,
            TargetTextureSize = (40, 20),
            OpaqueLayers = Layers.Mask(RenderConstants.SNAPSHOT_LAYER),
        };
        Assert.Equal(Take(RenderConstants.PERSPECTIVE_MAIN_LIGHT_ROTATION), Take(RenderConstants.ORTHOGRAPHIC_MAIN_LIGHT_ROTATION));

        Color Take(float angle)
        {
            Zrp.MainLight!.Place.LocalAngles = new(angle, 40, 0);
            var before = Zrp.MainLight.Place.LocalRotation;
            Zrp.RenderSnapshot(config, Camera);
            Assert.Equal(before, Zrp.MainLight.Place.LocalRotation);
            return picture.ToTexture()[20, 10];
        }
    }
}
