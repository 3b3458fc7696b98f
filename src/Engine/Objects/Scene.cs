using Engine.Time;

namespace Engine.Objects;

/// <summary>A group of root objects that are loaded and unloaded together.</summary>
public sealed class Scene(string name)
{
    private const int MostRounds = 20;

    private readonly List<SceneObject> roots = [];
    private readonly Stack<IDisposable> owned = new();

    public string Name { get; } = name;
    public IReadOnlyList<SceneObject> Roots => roots;

    /// <summary>What is made in it from now on never comes to life.</summary>
    internal bool IsEnding { get; private set; }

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
        // Objects that end may leave others behind, which end too. Some would go on calling each other back for ever.
        for (var round = 0; roots.Count > 0; round++)
        {
            IsEnding = round >= MostRounds;
            foreach (var root in roots.ToArray()) root.DestroyNow();
        }
        IsEnding = false;
        while (owned.TryPop(out var thing)) Guard.Run(thing.Dispose, thing);
    }
}
