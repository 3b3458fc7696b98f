using Engine.Time;

namespace Engine.Objects;

/// <summary>Whether a scene replaces the loaded ones or is added to them.</summary>
public enum SceneMode { Alone, Beside }

/// <summary>The scenes that the program can load, each with a function that makes its objects, and everything in the loaded ones.</summary>
public static class Scenes
{
    private const string Extension = ".plovo";

    private static readonly List<(string Path, Action Make)> known = [];
    private static readonly List<Scene> loaded = [];
    private static readonly List<(Component Owner, string Method, Action<string> Action)> addressees = [];
    private static Scene kept = new("Kept");
    private static Scene active = new("Start");

    static Scenes() => StaticState.Cleared += Forget;

    /// <summary>Raised when a scene's objects exist and their first hooks have been called.</summary>
    public static event Action<Scene, SceneMode>? HasLoaded;

    /// <summary>The scenes that can be loaded, in their fixed order.</summary>
    public static IEnumerable<string> Paths => known.Select(one => one.Path);

    public static IReadOnlyList<Scene> Loaded => loaded;

    /// <summary>The scene to which new root objects are added.</summary>
    public static Scene Active
    {
        get => active;
        set => active = loaded.Contains(value) ? value : throw new InvalidOperationException($"The scene {value.Name} is not loaded.");
    }

    /// <summary>The loaded scenes, and the one with the objects that outlive them.</summary>
    internal static IEnumerable<Scene> All => kept.Roots.Count == 0 ? loaded : loaded.Append(kept);

    /// <summary>Registers a scene. Its path ends in ".plovo", its name is that of the file.</summary>
    public static void Add(string path, Action make)
    {
        if (!path.EndsWith(Extension, StringComparison.Ordinal)) throw new ArgumentException($"\"{path}\" does not end in {Extension}.");
        known.Add((path, make));
    }

    public static Scene? Find(string name) => loaded.FirstOrDefault(scene => scene.Name == name);
    public static bool IsLoaded(string name) => Find(name) is not null;

    /// <summary>Loads the scene in the next frame; a scene that is already loaded is made again.</summary>
    public static SceneLoad Load(string nameOrPath, SceneMode mode = SceneMode.Alone)
    {
        var (path, make) = known.Find(one => one.Path == nameOrPath || Path.GetFileNameWithoutExtension(one.Path) == nameOrPath);
        if (path is null) throw new ArgumentException($"There is no scene \"{nameOrPath}\".");
        var load = new SceneLoad();
        Loop.Next(Phase.Routines, () =>
        {
            var scene = new Scene(Path.GetFileNameWithoutExtension(path));
            try { Make(scene, make, mode); }
            catch (Exception error)
            {
                EngineLog.Error(error, scene.Name);
                load.Fail(error);
                return;
            }
            if (HasLoaded is { } listeners)
                foreach (var listener in Delegate.EnumerateInvocationList(listeners))
                    Guard.Run(() => listener(scene, mode), listener.Target);
            load.Finish(scene);
        });
        return load;
    }

    /// <summary>Unloads the scene with all its objects at the end of the frame.</summary>
    public static Task Unload(Scene scene)
    {
        var done = new TaskCompletionSource();
        Loop.Next(Phase.EndOfFrame, () =>
        {
            Remove(scene);
            done.SetResult();
        });
        return done.Task;
    }

    /// <summary>Keeps an object when its scene is unloaded.</summary>
    public static void Keep(SceneObject thing)
    {
        if (thing.Parent is not null) thing.MoveUnder(null);
        if (thing is { IsLeaving: false, IsEnding: false } && thing.Scene != kept) thing.JoinScene(kept);
    }

    /// <summary>Returns the first object of that name in all scenes, depth first.</summary>
    public static SceneObject? FindObject(string name, Inactive inactive = Inactive.Skip)
    {
        foreach (var scene in All)
            foreach (var root in scene.Roots)
                if (Below(root) is { } found) return found;
        return null;

        SceneObject? Below(SceneObject at)
        {
            if (inactive == Inactive.Skip && !at.ActiveInScene) return null;
            if (at.Name == name) return at;
            foreach (var child in at.Children)
                if (Below(child) is { } found) return found;
            return null;
        }
    }

    public static T? FindAny<T>(Inactive inactive = Inactive.Skip) where T : class
    {
        foreach (var scene in All)
            foreach (var root in scene.Roots)
                if (root.FindBelow<T>(inactive) is { } found) return found;
        return null;
    }

    public static List<T> FindAll<T>(Inactive inactive = Inactive.Skip) where T : class =>
        [.. All.SelectMany(scene => scene.Roots).SelectMany(root => root.AllBelow<T>(inactive))];

    /// <summary>Registers a method of the component's object for native modules, which refer to both by name only.</summary>
    public static void Answer(Component owner, string method, Action<string> action)
    {
        addressees.RemoveAll(known => known.Owner.IsGone);
        addressees.Add((owner, method, action));
    }

    /// <summary>
    /// Calls the method with that name on the object with that name. May be called from any thread; the method runs on the main thread,
    /// never within this call. A text without a registered method is lost.
    /// </summary>
    public static void Tell(string objectName, string method, string text) => Loop.Post(() =>
    {
        var (owner, _, action) = addressees.Find(known => !known.Owner.IsGone && known.Method == method && known.Owner.Name == objectName);
        if (action is not null) Guard.Run(action, text, owner);
    });

    internal static void Start() => loaded.Add(active);

    private static void Forget()
    {
        known.Clear();
        loaded.Clear();
        addressees.Clear();
        (kept, active, HasLoaded) = (new("Kept"), new("Start"), null);
    }

    private static void Make(Scene scene, Action make, SceneMode mode)
    {
        var before = active;
        var others = loaded.ToArray();
        loaded.Add(scene);
        if (mode == SceneMode.Alone)
            foreach (var old in others) Remove(old);
        active = scene;
        try
        {
            Lifecycle.Build(() =>
            {
                try { make(); }
                catch
                {
                    scene.Clear();
                    throw;
                }
                return scene;
            });
        }
        catch when (mode == SceneMode.Beside)
        {
            Remove(scene);
            throw;
        }
        finally
        {
            // Only a scene that replaces the others becomes the active one by itself.
            if (loaded.Contains(before)) active = before;
        }
    }

    private static void Remove(Scene scene)
    {
        scene.Clear();
        loaded.Remove(scene);
        if (loaded.Count == 0) loaded.Add(new Scene("Start"));
        if (active == scene) active = loaded[0];
    }
}
