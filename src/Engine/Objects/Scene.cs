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

    /// <summary>Whether the scene is being unloaded. Objects made in it from now on never come to life.</summary>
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

    /// <summary>Disposes of <paramref name="thing"/> together with this scene, after its objects.</summary>
    internal void Own(IDisposable thing) => owned.Push(thing);

    internal void Clear()
    {
        // Hooks of ending objects may create new ones, which end too. The number of rounds is limited, because some would go on for ever.
        for (var round = 0; roots.Count > 0; round++)
        {
            IsEnding = round >= MostRounds;
            foreach (var root in roots.ToArray()) root.DestroyNow();
        }
        IsEnding = false;
        while (owned.TryPop(out var thing)) Guard.Run(thing.Dispose, thing);
    }
}
