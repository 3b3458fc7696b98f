/*
 * Offers one entry point for all kinds of pictures and passes each request to the controller for
 * its kind; all controllers share one host camera and its local camera. Requests for a sub-build,
 * a step or a view narrow down to a list of bricks plus a view and end in GetBrickGroupSnapshot. A
 * pending extra rotation is handed to the next picture of a single brick or a brick group. Cleanup
 * releases the memory that controllers hold between pictures.
 */
using System.Numerics;
using Engine.ThreeD;
using Foundation.Logging;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Snapshots;

public sealed class ImageService : IImageService
{
    private const string Category = "ImageService";

    private readonly SingleBrickSnapshotController bricks;
    private readonly BrickGroupSnapshotController groups;
    private readonly ConflictingElementsScreenshotController conflicting;
    private readonly AlignmentElementsScreenshotController alignment;
    private readonly CustomPositionScreenshotController custom;
    private readonly BrickGroupBatchSnapshotController batches;
    /// <summary>
    /// Waits here until a single-brick or group picture fetches it through the property. The other
    /// kinds of pictures neither use nor clear it.
    /// </summary>
    private Vector2 extraRotation;

    public ImageService(ZRPCamera hostCamera, IExplosionsManager? explosionsService)
    {
        (HostCamera, ReferenceCamera) = (hostCamera, hostCamera.LocalCamera);
        bricks = new(hostCamera, ReferenceCamera, explosionsService);
        groups = new(hostCamera, ReferenceCamera, explosionsService);
        conflicting = new(hostCamera, ReferenceCamera, explosionsService);
        // Gets no explosions manager: this controller draws the brick in whatever exploded or
        // assembled state it finds it.
        alignment = new(hostCamera, ReferenceCamera);
        custom = new(hostCamera, ReferenceCamera, explosionsService);
        batches = new(hostCamera, ReferenceCamera, explosionsService);
    }

    public ZRPCamera HostCamera { get; }

    /// <summary>Null after the clean-up.</summary>
    public Camera? ReferenceCamera { get; private set; }

    public Vector2 ExtraRotation
    {
        // Reading clears the value. After setting (30, 0), the first read returns (30, 0) and the
        // second (0, 0), so a rotation affects one picture only. Read it just once per picture;
        // even a read for logging would use it up.
        get
        {
            var once = extraRotation;
            extraRotation = default;
            return once;
        }
        set => extraRotation = value;
    }

    public RenderTarget GetBrickSnapshot(SceneBrick brick, RenderTarget? texture, (int Width, int Height)? targetTextureSize = null) =>
        GetBrickSnapshot(brick, texture, targetTextureSize, out _);

    public RenderTarget GetBrickSnapshot(SceneBrick brick, RenderTarget? texture, (int Width, int Height)? targetTextureSize,
        out float orthoSize)
    {
        // Assigned for every picture, also when it is zero, so that the controller does not keep
        // the rotation of the previous one.
        bricks.ExtraRotation = ExtraRotation;
        return bricks.TakeBrickSnapshot(brick, texture, targetTextureSize, out orthoSize);
    }

    /// <summary>
    /// A size of 0 or less does not fix the scale; the brick is then fitted to the picture as in
    /// the other overloads.
    /// </summary>
    public RenderTarget GetBrickSnapshot(SceneBrick brick, RenderTarget? texture, (int Width, int Height)? targetTextureSize,
        float fixedOrthoSize)
    {
        bricks.FixedOrthoSize = fixedOrthoSize;
        return GetBrickSnapshot(brick, texture, targetTextureSize, out _);
    }

    /// <summary>Draws the sub-build in its state after the last step.</summary>
    public RenderTarget GetSubBuildSnapshot(SubBuildInfo subBuildInfo, RenderTarget? texture, SnapshotSettings snapshotSettings)
    {
        // For a step with a special view this is its first extra view, otherwise the main view.
        var view = SelectViewForStep(subBuildInfo.LastBiStep
            ?? throw new InvalidOperationException($"The sub-build {subBuildInfo.Name} has no steps."));
        // With nothing to explode, the settings are used as they are; the additions below matter
        // only for exploded views.
        if (view.Explosions.Count == 0) return GetViewInfoSnapshot(view, texture, snapshotSettings);
        // Exploded parts can lie outside the box that the view's camera was made for, so the box
        // is measured again from the bricks as they are placed for the picture.
        if (snapshotSettings is { Fitting: null, RecalculateFitting: false })
        {
            ZEKOLogger.LogWarning(Category,
                "Trying to capture the Special EOP view without a custom fitting or Recalculate enabled, "
                + "will not guarantee visible bricks. Auto enabling recalculate");
            // The copy made by the with expression leaves the caller's settings unchanged.
            snapshotSettings = snapshotSettings with { RecalculateFitting = true };
        }
        // Without a mask, the group controller would ignore the view's explosions and assemble all
        // parts, which would hide again what this view is meant to show.
        if (snapshotSettings.OverrideExplosionMask is null)
        {
            ZEKOLogger.LogWarning(Category,
                "Trying to capture SubBuildSnapshots without explosion mask, will not guarantee Special EOP view explosions. "
                + "Auto setting ExplosionsMask to NoArrows");
            snapshotSettings = snapshotSettings with { OverrideExplosionMask = ExplosionMask.NoArrows };
        }
        return GetViewInfoSnapshot(view, texture, snapshotSettings);
    }

    public (RenderTarget Picture, float OrthoSize) GetConflictingElementSnapshot(SceneBrick brick, RenderTarget? texture,
        float inverseRootCanvasScale, (int Width, int Height)? targetTextureSize) =>
        conflicting.TakeBrickSnapshot(brick, texture, targetTextureSize);

    public (RenderTarget Picture, float Ratio) GetAlignmentElementSnapshot(SceneBrick brick, RenderTarget? texture,
        float inverseRootCanvasScale, (int Width, int Height)? targetTextureSize)
    {
        var made = alignment.TakeBrickSnapshot(brick, texture, targetTextureSize);
        // This also renames a texture that the caller passed in, since the picture is then that
        // same object.
        made.Picture.Name = $"Alignment element RT for: {brick.Name}";
        return made;
    }

    public RenderTarget GetCustomCameraTransformSnapshot(RenderTarget? texture, Vector4 targetRect, Vector3 cameraPosition,
        Quaternion cameraRotation, (int Width, int Height)? targetTextureSize)
    {
        (custom.CameraPosition, custom.CameraRotation) = (cameraPosition, cameraRotation);
        // The whole model is assembled for this picture, and no clear background is set. The
        // position and rotation must be in the controller before this call, because its camera
        // callback reads them.
        return custom.TakeCustomScreenshot(texture, targetRect, targetTextureSize, undoExplosions: true, clearBackground: false);
    }

    /// <summary>
    /// Takes the view that is current in the step, unlike GetSubBuildSnapshot, which selects one by
    /// the step's content.
    /// </summary>
    public RenderTarget GetStepSnapshot(BiStep biStep, RenderTarget? texture, SnapshotSettings snapshotSettings) =>
        GetViewInfoSnapshot(biStep.CurrentView, texture, snapshotSettings);

    public RenderTarget GetViewInfoSnapshot(ViewInfo selectedView, RenderTarget? texture, SnapshotSettings snapshotSettings) =>
        GetBrickGroupSnapshot(selectedView.ActiveBricks, selectedView, texture, snapshotSettings);

    /// <summary>
    /// The list alone decides which bricks are drawn; the view supplies the camera, the explosions
    /// and the stored fittings. A caller can thus draw only some of a view's bricks.
    /// </summary>
    public RenderTarget GetBrickGroupSnapshot(IReadOnlyList<SceneBrick> bricks, ViewInfo selectedView, RenderTarget? texture,
        SnapshotSettings snapshotSettings)
    {
        groups.ExtraRotation = ExtraRotation;
        return groups.TakeBrickGroupSnapshot(bricks, selectedView, texture, snapshotSettings);
    }

    public BrickGroupBatchSnapshotResult GetBrickGroupBatchSnapshot(
        IReadOnlyList<BatchBrickEntry> bricks, BiStep? biStep, ViewInfo? viewInfo, float? maximumOrthoSize, bool rebuildBounds,
        Func<IReadOnlyList<Vector2>, float>? getPixelsOfUnit = null) =>
        batches.TakeGroupBatchSnapshot(bricks, biStep, viewInfo, maximumOrthoSize, getPixelsOfUnit);

    public void Cleanup()
    {
        ReferenceCamera = null;
        // The conflicting, alignment and custom controllers are left out because they never draw
        // at twice the size, so their large intermediate texture stays at one pixel.
        foreach (var controller in (ReadOnlySpan<SnapshotController>)[bricks, groups, batches]) controller.GiveBack();
    }

    /// <summary>
    /// Selects the view that shows best what the step has built. It is an extra view if parts are hidden in the main one.
    /// </summary>
    public static ViewInfo SelectViewForStep(BiStep biStep) =>
        biStep is { HasSpecialEop: true, ExtraViews: [var special, ..] } ? special : biStep.MainView;
}
