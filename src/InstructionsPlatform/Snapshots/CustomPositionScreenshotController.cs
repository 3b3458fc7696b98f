using System.Numerics;
using Engine.ThreeD;
using InstructionsPlatform.Bricks;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Snapshots;

/// <summary>Draws the step as it is, from any position, into a part of a texture.</summary>
public sealed class CustomPositionScreenshotController : SnapshotController
{
    private readonly IExplosionsManager? explosionsManager;

    public CustomPositionScreenshotController(ZRPCamera hostCamera, Camera? refCamera, IExplosionsManager? explosionsManager)
        : base(hostCamera, refCamera)
    {
        this.explosionsManager = explosionsManager;
        Config.FitMode = SnapshotFitMode.Custom;
        Config.CustomCameraTransformProvider = PositionCamera;
    }

    public Vector3 CameraPosition { get; set; }
    public Quaternion CameraRotation { get; set; } = Quaternion.Identity;

    /// <param name="targetRect">The area of the texture as fractions of its size: x, y, width and height.</param>
    public RenderTarget TakeCustomScreenshot(RenderTarget? texture, Vector4 targetRect, (int Width, int Height)? targetTextureSize,
        bool undoExplosions, bool clearBackground)
    {
        Aim(texture, BrickGroupSnapshotController.GetTextureSize(targetTextureSize));
        (Config.TargetRect, Config.EnableTransparentRendering) = (targetRect, ZRPCamera.TransparentOverride.EnableTransparency);
        Config.BackgroundData = clearBackground ? GetClearBackgroundData() : null;
        if (undoExplosions)
            using (new PictureExplosions(explosionsManager, null, default)) TakeScreenshot();
        else TakeScreenshot();
        return HandOut();
    }

    private void PositionCamera(Camera camera)
    {
        (camera.Place.Position, camera.Place.Rotation) = (CameraPosition, CameraRotation);
        camera.ResetAspect(); // sets it to that of the target area
    }
}
