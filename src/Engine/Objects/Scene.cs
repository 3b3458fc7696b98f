using Engine.Time;

namespace Engine.Objects;

/// <summary>A group of root objects that are loaded and unloaded together.</summary>
public sealed class Scene(string name)
{
    private readonly List<SceneObject> roots = [];
    private readonly Stack<IDisposable> owned = new();

    public string Name { get; } = name;
    public IReadOnlyList<SceneObject> Roots => roots;

    internal void Add(SceneObject root)
    {
        roots.Add(root);
        Redraw.AskInNewOrder();
    }

    internal void Remove(SceneObject root)
    {
        roots.Remove(root);
        Redraw.AskInNewOrder();
    }

    /// <summary>Ends the thing with this scene, after its objects.</summary>
    internal void Own(IDisposable thing) => owned.Push(thing);

    internal void Clear()
    {
        // An object that ends may leave others behind, which end too.
        while (roots.Count > 0) roots[0].DestroyNow();
        while (owned.TryPop(out var thing)) Guard.Run(thing.Dispose, thing);
    }
}
