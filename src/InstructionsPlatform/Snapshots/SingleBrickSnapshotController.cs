/*
 * Draws one brick in a fixed rotation, whatever its rotation in the model, and fits an
 * orthographic camera around it. TakeBrickSnapshot stores the brick, assembles the model, turns
 * the brick and renders; during rendering SetupSnapshotCamera is called back, measures the turned
 * brick and leaves the half height in a field, which is then returned. The order of these steps
 * matters.
 */
using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;
using InstructionsPlatform.Bricks;
using ModelToolkit.Model;
using ModelToolkit.Utilities;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Snapshots;

/// <summary>Draws a single brick from an angle that shows it well.</summary>
public sealed class SingleBrickSnapshotController : SnapshotController
{
    private static readonly Quaternion shown = Turn.FromAngles(0, -211, 0), fromAbove = Turn.FromAngles(31, 0, 0);

    private readonly IExplosionsManager? explosionsManager;
    private SceneBrick brick = null!;
    private float orthoSize;

    public SingleBrickSnapshotController(ZRPCamera hostCamera, Camera? refCamera, IExplosionsManager? explosionsManager)
        : base(hostCamera, refCamera)
    {
        this.explosionsManager = explosionsManager;
        ApplyCustomConfig();
        Config.CustomCameraTransformProvider = SetupSnapshotCamera;
    }

    /// <summary>Degrees about the camera's up and its right axis.</summary>
    public Vector2 ExtraRotation { get; set; }

    /// <summary>If it is above 0, all bricks are drawn at this scale, and the texture's size is adapted to the brick.</summary>
    public float FixedOrthoSize { get; set; }

    /// <param name="orthoSize">Half the height that the picture shows.</param>
    public RenderTarget TakeBrickSnapshot(SceneBrick brick, RenderTarget? texture, (int Width, int Height)? targetTextureSize,
        out float orthoSize)
    {
        this.brick = brick;
        Aim(texture, targetTextureSize);
        Config.EnableTransparentRendering = TransparencyOf(brick.IsTransparent);
        using (var layers = new BrickDataBackup())
        using (new PictureExplosions(explosionsManager, null, default))
        using (var places = new BrickTransformBackup())
        {
            layers.BackupAndChangeLayers(brick);
            // Has to come before the rotation is overwritten, since disposing the backup puts the
            // brick back.
            places.BackupTransforms([brick]);
            brick.Place.Rotation = shown;
            TakeFineScreenshot();
        }
        // Valid only now, because the camera callback writes the field during rendering.
        orthoSize = this.orthoSize;
        return HandOut();
    }

    private void SetupSnapshotCamera(Camera camera)
    {
        // A brick without bounds gives an empty box at the origin and thus a fitting of 0.
        var box = BoundsUtils.CalculateBounds(brick.Renderers, includeSkin: true) ?? default;
        camera.Place.Rotation = fromAbove * Turn.FromAngles(ExtraRotation.Y, ExtraRotation.X, 0);
        // Relies on the rotation set above, because the camera moves back along its viewing
        // direction.
        StandBack(camera, box);
        camera.Clear = ClearMode.Color;
        var fitting = GetOrthographicGroupFittingSize(camera, Utils.GetBoundsCorners(box));
        // The second condition prevents a division by zero for an empty box.
        if (FixedOrthoSize > 0 && fitting > 0)
        {
            var (factor, size) = (FixedOrthoSize / fitting, Config.TargetTextureSize);
            Config.TargetTextureSize = ((int)(factor * size.Width), (int)(factor * size.Height));
            // The target must have its new size before the brick is drawn. TakeFineScreenshot
            // later derives the final size from the resized large texture.
            RegenerateRenderTexture();
            fitting = FixedOrthoSize;
        }
        camera.HalfHeight = orthoSize = fitting;
    }
}
