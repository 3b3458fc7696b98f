namespace Engine.Objects;

/// <summary>Which of two objects comes first when all scenes are read from top to bottom.</summary>
internal static class ScenePlace
{
    public static bool IsBefore(SceneObject one, SceneObject other)
    {
        if (one == other) return false;
        var (oneDepth, otherDepth) = (Depth(one), Depth(other));
        // A parent comes before everything below it.
        var ifRelated = oneDepth < otherDepth;
        for (; oneDepth > otherDepth; oneDepth--) one = one.Parent!;
        for (; otherDepth > oneDepth; otherDepth--) other = other.Parent!;
        if (one == other) return ifRelated;
        while (one.Parent != other.Parent) (one, other) = (one.Parent!, other.Parent!);
        return one.Parent is not null ? one.ChildIndex < other.ChildIndex : RootIndex(one) < RootIndex(other);
    }

    private static int Depth(SceneObject of)
    {
        var depth = 0;
        for (var at = of.Parent; at is not null; at = at.Parent) depth++;
        return depth;
    }

    private static int RootIndex(SceneObject root)
    {
        var before = 0;
        foreach (var scene in Scenes.All)
        {
            for (var i = 0; i < scene.Roots.Count; i++)
                if (scene.Roots[i] == root) return before + i;
            before += scene.Roots.Count;
        }
        return before;
    }
}
