namespace Engine.Objects;

/// <summary>A group of root objects that are loaded and unloaded together.</summary>
public sealed class Scene(string name)
{
    private readonly List<SceneObject> roots = [];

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
}

public static class Scenes
{
    private static readonly List<Scene> loaded = [];

    /// <summary>The scene that new root objects join.</summary>
    public static Scene Active { get; private set; } = new("Start");

    public static IReadOnlyList<Scene> Loaded => loaded;

    internal static void Install()
    {
        loaded.Clear();
        loaded.Add(Active = new Scene("Start"));
    }
}
