using Engine.Time;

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
    private static readonly List<(Component Owner, string Method, Action<string> Action)> addressees = [];
    private static Scene kept = new("Kept");

    /// <summary>The scene that new root objects join.</summary>
    public static Scene Active { get; private set; } = new("Start");

    public static IReadOnlyList<Scene> Loaded => loaded;

    /// <summary>Takes a root object out of its scene, so that it stays when the scene goes.</summary>
    public static void Keep(SceneObject root) => root.JoinScene(kept);

    /// <summary>Makes a method of the component's object known to native modules, which know both by name only.</summary>
    public static void Answer(Component owner, string method, Action<string> action)
    {
        addressees.RemoveAll(known => known.Owner.IsGone);
        addressees.Add((owner, method, action));
    }

    /// <summary>
    /// Calls that method of the object with that name, on the main thread and never inside this call; from any thread.
    /// A text that nobody answers is lost.
    /// </summary>
    public static void Tell(string objectName, string method, string text) => Loop.Post(() =>
    {
        foreach (var (owner, name, action) in addressees)
        {
            if (owner.IsGone || name != method || owner.Name != objectName) continue;
            action(text);
            return;
        }
    });

    internal static void Install()
    {
        loaded.Clear();
        addressees.Clear();
        loaded.Add(Active = new Scene("Start"));
        loaded.Add(kept = new Scene("Kept"));
    }
}
