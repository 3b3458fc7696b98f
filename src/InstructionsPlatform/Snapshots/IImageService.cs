using System.Numerics;
using Engine.Pictures;
using Engine.ThreeD;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Snapshots;

/// <summary>
/// Takes pictures with the view's own camera, which stands as before when a call returns. A picture belongs to whoever asked
/// for it; given a texture, it is drawn into that.
/// </summary>
public interface IImageService
{
    ZRPCamera HostCamera { get; }

    /// <summary>Turns the camera for the next picture of a brick alone: degrees around its up and its right axis.</summary>
    Vector2 ExtraRotation { get; set; }

    RenderTarget GetBrickSnapshot(SceneBrick brick, RenderTarget? texture, (int Width, int Height)? targetTextureSize = null);

    /// <param name="orthoSize">Half the height that it shows, to draw others in the same size.</param>
    RenderTarget GetBrickSnapshot(SceneBrick brick, RenderTarget? texture, (int Width, int Height)? targetTextureSize, out float orthoSize);
    RenderTarget GetBrickSnapshot(SceneBrick brick, RenderTarget? texture, (int Width, int Height)? targetTextureSize, float fixedOrthoSize);
    RenderTarget GetSubBuildSnapshot(SubBuildInfo subBuildInfo, RenderTarget? texture, SnapshotSettings snapshotSettings);

    /// <summary>From above, with the half height that the picture shows. It is as wide as asked for, and as high as the brick needs.</summary>
    (RenderTarget Picture, float OrthoSize) GetConflictingElementSnapshot(SceneBrick brick, RenderTarget? texture, float inverseRootCanvasScale, (int Width, int Height)? targetTextureSize);

    /// <summary>From the front and from edge to edge, with how high the brick is for its width.</summary>
    (RenderTarget Picture, float Ratio) GetAlignmentElementSnapshot(SceneBrick brick, RenderTarget? texture, float inverseRootCanvasScale, (int Width, int Height)? targetTextureSize);
    RenderTarget GetCustomCameraTransformSnapshot(RenderTarget? texture, Vector4 targetRect, Vector3 cameraPosition, Quaternion cameraRotation, (int Width, int Height)? targetTextureSize);
    RenderTarget GetStepSnapshot(BiStep biStep, RenderTarget? texture, SnapshotSettings snapshotSettings);
    RenderTarget GetViewInfoSnapshot(ViewInfo selectedView, RenderTarget? texture, SnapshotSettings snapshotSettings);

    /// <summary>All groups in one picture, which stays the service's own and is good until the next such call.</summary>
    /// <param name="maximumOrthoSize">
    /// That of an earlier picture, for parts that turn to keep their size. Where they need more room than there was, the answer
    /// has a larger one.
    /// </param>
    /// <param name="rebuildBounds">Not needed: groups are always measured as they stand.</param>
    /// <param name="getPixelsOfUnit">
    /// Asked with the sizes of all groups, in units of the scene, how finely they are worth drawing. Without it they fill the picture.
    /// </param>
    BrickGroupBatchSnapshotResult GetBrickGroupBatchSnapshot(
        IReadOnlyList<BatchBrickEntry> bricks, BiStep? biStep, ViewInfo? viewInfo, float? maximumOrthoSize, bool rebuildBounds, Func<IReadOnlyList<Vector2>, float>? getPixelsOfUnit = null);
    void Cleanup();
}

/// <summary>Where a group has landed.</summary>
/// <param name="ScreenRect">x, y, width, height in pixels of the texture, from its lower left corner.</param>
/// <param name="UVRect">The same from 0 to 1.</param>
public sealed record SnapshotObjectEntry(BatchBrickEntry Data, Vector4 ScreenRect, Vector4 UVRect);

public sealed record BrickGroupBatchSnapshotResult(RenderTarget RenderTexture, IReadOnlyList<SnapshotObjectEntry> SnapshotObjectEntries, float OrthoSize);
