using System.Numerics;
using Engine;
using Engine.Objects;
using ModelToolkit.Rendering;

namespace InstructionsPlatform.Utilities;

public static class TransformExtensions
{
    /// <summary>Returns the first direct child whose name contains <paramref name="name"/>.</summary>
    public static SceneObject? FindChildIfItContains(this SceneObject parent, string name)
    {
        foreach (var child in parent.Children)
            if (child.Name.Contains(name, StringComparison.Ordinal)) return child;
        return null;
    }

    /// <summary>Returns all descendants, depth first.</summary>
    public static List<SceneObject> GetRecursiveChildren(this SceneObject parent)
    {
        var found = new List<SceneObject>();
        Add(parent);
        return found;

        void Add(SceneObject at)
        {
            foreach (var child in at.Children)
            {
                found.Add(child);
                Add(child);
            }
        }
    }

    /// <summary>Returns the object and all its descendants, level by level.</summary>
    public static List<SceneObject> GetAllChildrenDeep(this SceneObject parent)
    {
        var found = new List<SceneObject> { parent };
        for (var i = 0; i < found.Count; i++)
            foreach (var child in found[i].Children) found.Add(child);
        return found;
    }

    /// <summary>Sets the layer of the object and all its active descendants.</summary>
    public static void SetRenderingLayer(this SceneObject target, RenderingLayer layer)
    {
        target.Layer = layer;
        foreach (var child in target.Children)
            if (child.ActiveInScene) child.SetRenderingLayer(layer);
    }
}

/// <summary>Saves the world positions of objects, and restores them for those that still exist.</summary>
public sealed class PlaceStore
{
    private readonly List<(SceneObject Object, Vector3 Position, Quaternion Rotation)> stored = [];

    public void StoreInitialTransformations(IEnumerable<SceneObject> objects)
    {
        foreach (var one in objects) stored.Add((one, one.Place.Position, one.Place.Rotation));
    }

    public void RevertToInitialTransformations()
    {
        foreach (var (one, position, rotation) in stored)
            if (one.Exists()) (one.Place.Position, one.Place.Rotation) = (position, rotation);
    }
}
