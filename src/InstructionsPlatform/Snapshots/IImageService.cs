using System.Numerics;
using Engine.ThreeD;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Snapshots;

/// <summary>
/// Takes pictures with the view's own camera, which is restored before each call returns. The caller owns the returned picture;
/// if the caller passes a texture, the picture is drawn into it.
/// </summary>
public interface IImageService
{
    ZRPCamera HostCamera { get; }

    /// <summary>The rotation of the camera for the next picture of a single brick: degrees about its up and its right axis.</summary>
    Vector2 ExtraRotation { get; set; }

    RenderTarget GetBrickSnapshot(SceneBrick brick, RenderTarget? texture, (int Width, int Height)? targetTextureSize = null);

    /// <param name="orthoSize">Half the height that the picture shows, for drawing other bricks at the same scale.</param>
    RenderTarget GetBrickSnapshot(SceneBrick brick, RenderTarget? texture, (int Width, int Height)? targetTextureSize, out float orthoSize);
    RenderTarget GetBrickSnapshot(SceneBrick brick, RenderTarget? texture, (int Width, int Height)? targetTextureSize,
        float fixedOrthoSize);
    RenderTarget GetSubBuildSnapshot(SubBuildInfo subBuildInfo, RenderTarget? texture, SnapshotSettings snapshotSettings);

    /// <summary>
    /// Draws a brick from above and returns half the height that the picture shows. The width is the requested one, the height
    /// is adapted to the brick.
    /// </summary>
    (RenderTarget Picture, float OrthoSize) GetConflictingElementSnapshot(SceneBrick brick, RenderTarget? texture,
        float inverseRootCanvasScale, (int Width, int Height)? targetTextureSize);

    /// <summary>Draws a brick from the front and from edge to edge, and returns its height relative to its width.</summary>
    (RenderTarget Picture, float Ratio) GetAlignmentElementSnapshot(SceneBrick brick, RenderTarget? texture, float inverseRootCanvasScale,
        (int Width, int Height)? targetTextureSize);
    RenderTarget GetCustomCameraTransformSnapshot(RenderTarget? texture, Vector4 targetRect, Vector3 cameraPosition,
        Quaternion cameraRotation, (int Width, int Height)? targetTextureSize);
    RenderTarget GetStepSnapshot(BiStep biStep, RenderTarget? texture, SnapshotSettings snapshotSettings);
    RenderTarget GetViewInfoSnapshot(ViewInfo selectedView, RenderTarget? texture, SnapshotSettings snapshotSettings);

    /// <summary>Draws all groups into one picture. The service owns the picture, which is valid until the next call.</summary>
    /// <param name="maximumOrthoSize">
    /// The value of an earlier picture, so that parts that turn keep their size. If they need more room, the result has a larger
    /// value.
    /// </param>
    /// <param name="rebuildBounds">Not used: groups are always measured.</param>
    /// <param name="getPixelsOfUnit">
    /// Receives the sizes of all groups in scene units and returns the useful resolution in pixels per unit. If it is null, the
    /// groups fill the picture.
    /// </param>
    BrickGroupBatchSnapshotResult GetBrickGroupBatchSnapshot(
        IReadOnlyList<BatchBrickEntry> bricks, BiStep? biStep, ViewInfo? viewInfo, float? maximumOrthoSize, bool rebuildBounds,
        Func<IReadOnlyList<Vector2>, float>? getPixelsOfUnit = null);
    void Cleanup();
}

/// <summary>The position of a group in the picture.</summary>
/// <param name="ScreenRect">The area in pixels of the texture: x, y, width and height, from the lower left corner.</param>
/// <param name="UVRect">The same area in texture coordinates from 0 to 1.</param>
public sealed record SnapshotObjectEntry(BatchBrickEntry Data, Vector4 ScreenRect, Vector4 UVRect);

public sealed record BrickGroupBatchSnapshotResult(RenderTarget RenderTexture, IReadOnlyList<SnapshotObjectEntry> SnapshotObjectEntries,
    float OrthoSize);
