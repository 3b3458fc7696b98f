using System.Numerics;
using Engine.Objects;
using ModelToolkit.Model;
using ModelToolkit.Rendering;

namespace InstructionsPlatform.Snapshots;

/// <summary>Moves bricks to the layers for snapshots. Disposing restores their layers; afterwards the object can be used again.</summary>
public sealed class BrickDataBackup : IDisposable
{
    private readonly List<(SceneObject Object, int Layer)> layers = [];

    public void BackupAndChangeLayers(SceneBrick brick)
    {
        foreach (var view in brick.Renderers) layers.Add((view.Object, view.Object.Layer));
        brick.SetLayers(RenderConstants.SNAPSHOT_LAYER, RenderConstants.SNAPSHOT_TRANSPARENT_LAYER);
        if (brick.DieCut is not { Object: var flat }) return;
        layers.Add((flat, flat.Layer));
        flat.Layer = RenderConstants.SNAPSHOT_LAYER;
    }

    public void BackupAndChangeLayers(IReadOnlyList<SceneBrick> bricks)
    {
        for (var i = 0; i < bricks.Count; i++) BackupAndChangeLayers(bricks[i]);
    }

    public void Dispose()
    {
        // The order is reversed because a brick may be in the list twice: its first entry has the original layer.
        for (var i = layers.Count - 1; i >= 0; i--) layers[i].Object.Layer = layers[i].Layer;
        layers.Clear();
    }
}

/// <summary>Saves the positions of bricks and restores them when it is disposed, also for bricks that were flying.</summary>
public sealed class BrickTransformBackup : IDisposable
{
    private readonly List<(Place Place, Vector3 Position, Quaternion Rotation, Vector3 Scale)> places = [];

    public void BackupTransforms(IReadOnlyList<SceneBrick> bricks)
    {
        for (var i = 0; i < bricks.Count; i++)
        {
            var place = bricks[i].Place;
            places.Add((place, place.LocalPosition, place.LocalRotation, place.LocalScale));
        }
    }

    /// <summary>
    /// Saves and lands flying bricks, so that the picture shows them in their places. The other bricks are not touched, because
    /// their meshes may be combined.
    /// </summary>
    public void BackupAndLand(IReadOnlyList<SceneBrick> bricks)
    {
        SceneBrick[] flying = [.. bricks.Where(static brick => TransformData.FromTransformLocal(brick.Place) != brick.Home)];
        BackupTransforms(flying);
        foreach (var brick in flying)
        {
            brick.Home.ApplyToTransformLocal(brick.Place);
            brick.Place.LocalScale = Vector3.One; // it grows as its flight begins
        }
    }

    public void Dispose()
    {
        for (var i = places.Count - 1; i >= 0; i--)
        {
            var (place, position, rotation, scale) = places[i];
            (place.LocalPosition, place.LocalRotation, place.LocalScale) = (position, rotation, scale);
        }
        places.Clear();
    }
}
