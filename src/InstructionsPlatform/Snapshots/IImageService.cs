using System.Numerics;
using Engine.Pictures;
using Engine.ThreeD;
using InstructionsPlatform.PartsPanel;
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

    /// <summary>Also the height of the picture in points of the canvas.</summary>
    (RenderTarget Picture, float Height) GetConflictingElementSnapshot(SceneBrick brick, RenderTarget? texture, float inverseRootCanvasScale, (int Width, int Height)? targetTextureSize);

    /// <inheritdoc cref="GetConflictingElementSnapshot"/>
    (RenderTarget Picture, float Height) GetAlignmentElementSnapshot(SceneBrick brick, RenderTarget? texture, float inverseRootCanvasScale, (int Width, int Height)? targetTextureSize);
    RenderTarget GetCustomCameraTransformSnapshot(RenderTarget? texture, Vector4 targetRect, Vector3 cameraPosition, Quaternion cameraRotation, (int Width, int Height)? targetTextureSize);
    RenderTarget GetStepSnapshot(BiStep biStep, RenderTarget? texture, SnapshotSettings snapshotSettings);
    RenderTarget GetViewInfoSnapshot(ViewInfo selectedView, RenderTarget? texture, SnapshotSettings snapshotSettings);

    /// <summary>All groups in one picture, which stays the service's own and is good until the next such call.</summary>
    /// <param name="maximumOrthoSize">Small parts are not drawn larger than this makes them.</param>
    BrickGroupBatchSnapshotResult GetBrickGroupBatchSnapshot(IReadOnlyList<BatchBrickEntry> bricks, BiStep? biStep, ViewInfo? viewInfo, float? maximumOrthoSize, bool rebuildBounds);
    void Cleanup();
}

/// <summary>One group of bricks to draw.</summary>
/// <param name="Rotation">Degrees around the x and the y axis.</param>
public sealed record BatchBrickEntry(ElementOverviewGroupEntry? GroupEntry, IReadOnlyList<SceneBrick> Bricks, ElementOverviewGroupType GroupType, int Count = 1, Vector2 Rotation = default);

/// <summary>Where a group has landed.</summary>
/// <param name="ScreenRect">x, y, width, height in pixels of the texture, from its lower left corner.</param>
/// <param name="UVRect">The same from 0 to 1.</param>
public sealed record SnapshotObjectEntry(BatchBrickEntry Data, Vector4 ScreenRect, Vector4 UVRect);

public sealed record BrickGroupBatchSnapshotResult(RenderTarget RenderTexture, IReadOnlyList<SnapshotObjectEntry> SnapshotObjectEntries, float OrthoSize);
