using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;
using InstructionsPlatform.Bricks;
using ModelToolkit.Model;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Snapshots;

/// <summary>Draws one brick in its rotation in the model, so that it fills the picture from edge to edge.</summary>
public abstract class EdgeToEdgeSnapshotController : SnapshotController
{
    private readonly Quaternion angle;
    private SceneBrick brick = null!;

    private protected EdgeToEdgeSnapshotController(ZRPCamera hostCamera, Camera? refCamera, float angle) : base(hostCamera, refCamera)
    {
        this.angle = Turn.FromAngles(angle, 0, 0);
        ApplyCustomConfig();
        Config.CustomCameraTransformProvider = PositionInitialScreenshotCamera;
    }

    private protected RenderTarget Take(SceneBrick brick, RenderTarget? texture, (int Width, int Height)? targetTextureSize)
    {
        this.brick = brick;
        Aim(texture, targetTextureSize);
        Config.EnableTransparentRendering = TransparencyOf(brick.IsTransparent);
        using (var layers = new BrickDataBackup())
        {
            layers.BackupAndChangeLayers(brick);
            TakeScreenshot();
        }
        return HandOut();
    }

    /// <param name="halfSize">Half the size of the brick in the camera's view.</param>
    private protected abstract void Seen(Vector2 halfSize);

    private void PositionInitialScreenshotCamera(Camera camera)
    {
        var box = BoundsUtils.CalculateBounds(brick.Renderers, includeSkin: true) ?? default;
        (camera.Place.Rotation, camera.Clear) = (angle, ClearMode.Color);
        StandBack(camera, box);
        var half = Vector2.Max(new(Vector3.Dot(Vector3.Abs(camera.Place.Right), box.HalfSize),
            Vector3.Dot(Vector3.Abs(camera.Place.Up), box.HalfSize)), new(0.001f));
        Seen(half);
        camera.HalfHeight = half.Y;
        camera.Projection = Camera.Orthographic(half.X, half.Y, camera.Near, camera.Far);
    }
}

/// <summary>Draws a brick from the front, for a picture in the size of the real brick.</summary>
public sealed class AlignmentElementsScreenshotController : EdgeToEdgeSnapshotController
{
    private float ratio;

    public AlignmentElementsScreenshotController(ZRPCamera hostCamera, Camera? refCamera)
        : base(hostCamera, refCamera, 0) => Config.Ground = Color.White;

    /// <summary>Also returns the height of the brick relative to its width.</summary>
    public (RenderTarget Picture, float Ratio) TakeBrickSnapshot(SceneBrick brick, RenderTarget? texture,
        (int Width, int Height)? targetTextureSize) =>
        (Take(brick, texture, targetTextureSize), ratio);

    private protected override void Seen(Vector2 halfSize) => ratio = halfSize.Y / halfSize.X;
}

/// <summary>Draws a brick from above. The height of the texture is adapted to the brick.</summary>
public sealed class ConflictingElementsScreenshotController(ZRPCamera hostCamera, Camera? refCamera, IExplosionsManager? explosionsManager)
    : EdgeToEdgeSnapshotController(hostCamera, refCamera, 31)
{
    private const float OrthoSize = 5;

    public (RenderTarget Picture, float OrthoSize) TakeBrickSnapshot(SceneBrick brick, RenderTarget? texture,
        (int Width, int Height)? targetTextureSize)
    {
        using (new PictureExplosions(explosionsManager, null, default)) return (Take(brick, texture, targetTextureSize), OrthoSize);
    }

    private protected override void Seen(Vector2 halfSize)
    {
        var (width, height) = Config.TargetTextureSize;
        Config.TargetTextureSize = (width, (int)(halfSize.Y / halfSize.X * Math.Max(width, height)));
        RegenerateRenderTexture();
    }
}
