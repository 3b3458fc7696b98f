using Engine.Objects;
using Engine.ThreeD;
using Foundation.Logging;

namespace ModelToolkit.Utilities;

public static class SceneObjectExtensions
{
    private const string LogName = "ModelSDK.Entities";

    public static UiRect? GetUiRect(this SceneObject target) => target.Place as UiRect;

    /// <summary>Gives the right one the left one's materials where their views have the same names.</summary>
    public static void MatchObjectsMaterials(this SceneObject left, SceneObject right)
    {
        var (from, to) = (left.AllBelow<MeshView>(), right.AllBelow<MeshView>());
        if (from.Count != to.Count)
        {
            ZEKOLogger.LogWarning(LogName, "Objects have different structure of MeshRenderers");
            return;
        }
        foreach (var (one, other) in from.Zip(to))
            if (one.Name == other.Name && one.Material != other.Material) other.Material = one.Material;
    }
}

public static class TransformExtensions
{
    public static UiRect? GetUiRect(this Place place) => place as UiRect;

    /// <summary>The first T of each object that has one, level by level.</summary>
    public static List<T> GetAllComponents<T>(this Place root) where T : class
    {
        var found = new List<T>();
        var waiting = new Queue<SceneObject>([root.Object]);
        while (waiting.TryDequeue(out var next))
        {
            if (next.Get<T>() is { } component) found.Add(component);
            foreach (var child in next.Children) waiting.Enqueue(child);
        }
        return found;
    }
}

/// <summary>Notes where in the order of frame hooks a component's class belongs. It has no effect: the engine does not read it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ScriptExecutionOrderAttribute(int order) : Attribute
{
    public int order { get; } = order;
}
