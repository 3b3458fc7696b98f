/*
 * Draws a list of bricks into a texture, through the camera stored with a view or through an
 * orthographic one fitted around a box. TakeBrickGroupSnapshot puts camera data, box and settings
 * into fields and Config, then renders; during rendering PositionCamera is called back and reads
 * them. They must therefore be complete before the screenshot, and one instance can take only one
 * picture at a time. Layers, positions and explosions are changed just for the rendering.
 */
using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;
using ModelToolkit.Rendering;
using ModelToolkit.Utilities;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Snapshots;

/// <summary>Draws bricks as in a view of a step, either from the view's own camera or as large as they fit.</summary>
public sealed class BrickGroupSnapshotController : SnapshotController
{
    private readonly IExplosionsManager? explosionsManager;
    private readonly int bricksAlone, withArrows;
    private StepCameraData view = null!;
    private Fitting? fitting;
    private bool isFilled;

    public BrickGroupSnapshotController(ZRPCamera hostCamera, Camera? refCamera, IExplosionsManager? explosionsManager)
        : base(hostCamera, refCamera)
    {
        this.explosionsManager = explosionsManager;
        ApplyCustomConfig();
        (bricksAlone, withArrows) = (Config.OpaqueLayers, Config.OpaqueLayers | Layers.Mask(RenderConstants.ARROW_LAYER));
        Config.CustomCameraTransformProvider = PositionCamera;
    }

    /// <inheritdoc cref="SingleBrickSnapshotController.ExtraRotation"/>
    public Vector2 ExtraRotation { get; set; }

    /// <exception cref="InvalidOperationException">Neither the view nor the settings have a camera.</exception>
    public RenderTarget TakeBrickGroupSnapshot(IReadOnlyList<SceneBrick> bricks, ViewInfo viewInfo, RenderTarget? texture,
        SnapshotSettings settings)
    {
        // The camera from the settings wins, so the view itself may lack one. The exception comes
        // before any state is changed.
        view = settings.OverrideStepCameraData ?? viewInfo.CameraData
            ?? throw new InvalidOperationException($"The view {viewInfo.Name} has no camera.");
        Aim(texture, GetTextureSize(settings.OverrideTextureSize));
        (Config.BackgroundData, Config.Ground) = settings.ClearBackground ? (GetClearBackgroundData(), Card) : (null, default);
        (Config.RenderNonOverlayUI, isFilled) = (settings.RenderNonOverlayUI, settings.IsFilled);
        Config.EnableTransparentRendering = TransparencyOf(bricks.Any(static brick => brick.IsTransparent));
        Config.OpaqueLayers = settings.RenderArrows ? withArrows : bricksAlone;
        // Without a mask, or without explosions in the view, PictureExplosions gets no view and
        // assembles the whole model instead.
        var isTakenApart = viewInfo.Explosions.Count > 0 && settings.OverrideExplosionMask is not null;
        using (var layers = new BrickDataBackup())
        using (var places = new BrickTransformBackup())
        {
            layers.BackupAndChangeLayers(bricks);
            places.BackupAndLand(bricks);
            using var explosions = new PictureExplosions(explosionsManager, isTakenApart ? viewInfo : null,
                settings.OverrideExplosionMask ?? default);
            // Measuring waits until the bricks are landed and exploded, because the box is taken
            // from their renderers. Recalculating beats a fitting type, which beats a ready
            // fitting.
            fitting = settings switch
            {
                { RecalculateFitting: true } => Around(bricks, settings.RecalculateFittingScalingOptions),
                { FittingType: { } type } => viewInfo.CameraData?.GetFittingForType(type),
                _ => settings.Fitting,
            };
            TakeFineScreenshot();
        }
        return HandOut();
    }

    /// <summary>Returns the target size, at least one pixel each way; if there is none, the size of the screen.</summary>
    public static (int Width, int Height) GetTextureSize((int Width, int Height)? targetTextureSize) =>
        targetTextureSize is var (width, height) ? (Math.Max(width, 1), Math.Max(height, 1)) : GetDefaultResolution();

    /// <summary>Enlarges the box around small models, so that they are drawn smaller.</summary>
    internal static Bounds Scale(Bounds box, SnapshotSettings.ScalingSettings options)
    {
        var largest = MathF.Max(box.Size.X, MathF.Max(box.Size.Y, box.Size.Z));
        // Rises from MinimumScale to 1 as the box nears the threshold. With a minimum of 0.5, a
        // threshold of 10 and a largest side of 4 it is 0.5 + 0.4 * 0.5 = 0.7, so the box grows
        // about 1.43 times; from 10 on it keeps its size.
        var scale = options.MinimumScale + Math.Clamp(largest / options.ScaleDownThreshold, 0, 1) * (1 - options.MinimumScale);
        return box with { HalfSize = box.HalfSize / scale };
    }

    /// <summary>
    /// Skips bricks without bounds. If no box is left, the result is null and PositionCamera falls
    /// back to the view's camera.
    /// </summary>
    private static Fitting? Around(IReadOnlyList<SceneBrick> bricks, SnapshotSettings.ScalingSettings? scaling)
    {
        Bounds? all = null;
        foreach (var brick in bricks)
            if (BoundsUtils.CalculateBounds(brick.Renderers, includeSkin: true) is { } box) all = all?.With(box) ?? box;
        return all is not { } around ? null : new(scaling is null ? around : Scale(around, scaling));
    }

    private void PositionCamera(Camera camera)
    {
        (camera.Place.Position, camera.Place.Rotation, camera.Clear) = (view.Position, view.Rotation, ClearMode.Color);
        if (fitting is { Bounds: var box } && box.Size.Length() > 0)
        {
            camera.IsOrthographic = true;
            camera.ResetProjection();
            // Needs the final rotation, because it moves back along the viewing direction; the
            // view's position is replaced.
            StandBack(camera, box);
            // If the box spans 3 by 4 in the viewport, a filled picture gets 4, the longer side;
            // otherwise it gets the diagonal, 5, which leaves room for turning.
            camera.HalfHeight = GetOrthographicGroupFittingSize(camera, Utils.GetBoundsCorners(box), isFilled);
            TurnAbout(camera, box.Center);
            return;
        }
        Config.Model = view.VisibleFitting.Bounds;
        (camera.IsOrthographic, camera.HalfHeight, camera.FieldOfView) = (view.Orthographic, view.OrthographicSize, view.Fov);
        if (view.ProjectionMatrix != default) camera.Projection = view.ProjectionMatrix;
        else camera.ResetProjection();
        TurnAbout(camera, view.RotationPoint);
    }

    private void TurnAbout(Camera camera, Vector3 point)
    {
        if (ExtraRotation == Vector2.Zero) return;
        camera.Place.TurnAround(point, camera.Place.Up, ExtraRotation.X);
        // The right axis is read after the first turn, so it has already turned with the camera.
        camera.Place.TurnAround(point, camera.Place.Right, -ExtraRotation.Y);
    }
}
