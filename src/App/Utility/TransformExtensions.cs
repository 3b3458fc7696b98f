using Engine.Objects;

namespace App.Utility;

public sealed class TransformHasNoChildrenException(string message) : Exception(message);

public static class TransformExtensions
{
    /// <summary>Destroys all children, the last one first.</summary>
    public static void DeleteChildren(this SceneObject transform)
    {
        for (var i = transform.ChildCount - 1; i >= 0; i--) transform.Children[i].Destroy();
    }

    public static SceneObject GetLastChild(this SceneObject transform) => transform.ChildCount > 0
        ? transform.Children[transform.ChildCount - 1]
        : throw new TransformHasNoChildrenException($"No children on transform {transform.Name}");
}
