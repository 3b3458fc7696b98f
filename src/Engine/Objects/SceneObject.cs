using System.Diagnostics.CodeAnalysis;

namespace Engine.Objects;

/// <summary>A named object in a scene: a place, ordered children and components.</summary>
public sealed class SceneObject : IMortal
{
    [OutlivesRun("no number comes twice")] private static int lastId;

    private readonly List<Component> components = [];
    private SceneObject[] children = [];
    private int childCount;
    private bool childrenAreOut; // whether the array has been handed out and may be enumerated at the moment
    private bool active = true;
    private int layer;
    private Scene rootOf = Scenes.Active;

    /// <summary>Makes an object. Children of a rectangle get a rectangle too.</summary>
    public SceneObject(string name, SceneObject? parent = null) : this(name, parent, parent?.Place is UiRect) { }

    internal SceneObject(string name, SceneObject? parent, bool isUi)
    {
        Name = name;
        Id = ++lastId;
        Place = isUi ? new UiRect(this) : new Place(this);
        ActiveInScene = parent?.ActiveInScene ?? true;
        (IsEnding, IsGone) = (parent?.IsEnding ?? rootOf.IsEnding, parent is { IsGone: true });
        if (parent is null) rootOf.Add(this);
        else
        {
            layer = parent.layer;
            Parent = parent;
            parent.Insert(this, parent.childCount);
            parent.ChildrenAreOther();
        }
    }

    public string Name { get; set; }

    /// <summary>The object's number, unique within a run.</summary>
    public int Id { get; }
    public Place Place { get; }
    public UiRect Rect => (UiRect)Place;
    public SceneObject? Parent { get; private set; }
    public Scene Scene => Parent?.Scene ?? rootOf;
    public bool IsGone { get; internal set; }

    /// <summary>Whether the object has been destroyed, but still exists until the frame ends.</summary>
    public bool IsLeaving { get; internal set; }

    /// <summary>
    /// Whether the end of its components has begun. Objects and components added below it from now on never come to life.
    /// </summary>
    internal bool IsEnding { get; set; }

    /// <summary>Whether nothing of the user interface on the object and below it can be seen.</summary>
    internal bool IsClear { get; set; }

    public int Layer
    {
        get => layer;
        set
        {
            ArgumentOutOfRangeException.ThrowIfGreaterThan((uint)value, 31u);
            layer = value;
            Redraw.Ask();
        }
    }

    /// <summary>The object's own switch; <see cref="ActiveInScene"/> also takes the objects above into account.</summary>
    public bool Active
    {
        get => active;
        set
        {
            if (active == value) return;
            active = value;
            RefreshActivity();
        }
    }

    /// <summary>Whether the object and all objects above it are switched on.</summary>
    public bool ActiveInScene { get; private set; }

    public ChildList Children
    {
        get
        {
            childrenAreOut = true;
            return new(children, childCount);
        }
    }

    public int ChildCount => childCount;
    public IReadOnlyList<Component> Components => components;

    /// <summary>
    /// The same list as <see cref="Components"/>, for code that runs in each frame: a loop over the interface would allocate memory.
    /// </summary>
    internal List<Component> ComponentList => components;

    /// <summary>The object's index among its siblings; values out of range are clamped.</summary>
    public int ChildIndex
    {
        get => Parent is null ? 0 : Array.IndexOf(Parent.children, this, 0, Parent.childCount);
        set
        {
            if (Parent is not { } parent || !parent.Remove(this)) return;
            parent.Insert(this, value);
            parent.ChildrenAreOther();
        }
    }

    public static SceneObject NewUi(string name, SceneObject? parent = null) => new(name, parent, isUi: true);

    /// <summary>Adds a component; <paramref name="fill"/> sets its designed fields before any hook runs.</summary>
    public T Add<T>(Action<T>? fill = null) where T : Component, new()
    {
        var component = new T();
        Attach(component);
        fill?.Invoke(component);
        Lifecycle.Awaken(component);
        return component;
    }

    internal Component Add(Type type)
    {
        var component = (Component)Activator.CreateInstance(type, nonPublic: true)!;
        Attach(component);
        Lifecycle.Awaken(component);
        return component;
    }

    internal void Attach(Component component)
    {
        component.Object = this;
        components.Add(component);
    }

    internal void Detach(Component component) => components.Remove(component);

    public T? Get<T>() where T : class
    {
        foreach (var component in components)
            if (component is T found) return found;
        return null;
    }

    public bool TryGet<T>([NotNullWhen(true)] out T? found) where T : class => (found = Get<T>()) is not null;

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>Searches this object first, then everything below it, depth first.</summary>
    public T? FindBelow<T>(Inactive inactive = Inactive.Skip) where T : class
    {
        if (inactive == Inactive.Skip && !ActiveInScene) return null;
        if (Get<T>() is { } own) return own;
        foreach (var child in Children)
            if (child.FindBelow<T>(inactive) is { } found) return found;
        return null;
    }

    public List<T> AllBelow<T>(Inactive inactive = Inactive.Skip) where T : class
    {
        var found = new List<T>();
        Collect(this, inactive, found);
        return found;

        static void Collect(SceneObject at, Inactive inactive, List<T> found)
        {
            if (inactive == Inactive.Skip && !at.ActiveInScene) return;
            foreach (var component in at.components)
                if (component is T match) found.Add(match);
            foreach (var child in at.Children) Collect(child, inactive, found);
        }
    }

    /// <summary>Searches this object first, then those above it.</summary>
    public T? FindAbove<T>() where T : class
    {
        for (var at = this; at is not null; at = at.Parent)
            if (at.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>Returns a child by name, or a descendant by its path "A/B".</summary>
    public SceneObject? Child(string path)
    {
        var at = this;
        foreach (var name in path.Split('/'))
        {
            SceneObject? next = null;
            foreach (var child in at.Children)
            {
                if (child.Name != name) continue;
                next = child;
                break;
            }
            if (next is null) return null;
            at = next;
        }
        return at;
    }

    public bool IsUnder(SceneObject other)
    {
        for (var at = this; at is not null; at = at.Parent)
            if (at == other) return true;
        return false;
    }

    /// <summary>Changes the parent. The local position stays, so the object may move in the world.</summary>
    public void MoveUnder(SceneObject? parent)
    {
        if (parent == Parent || IsLeaving || IsEnding) return;
        if (parent is { IsEnding: true })
        {
            Destroy();
            return;
        }
        if (parent is not null && parent.IsUnder(this))
            throw new InvalidOperationException($"{Name} cannot move under its own child {parent.Name}.");
        var before = Parent;
        TakeOut();
        rootOf = (parent ?? this).Scene;
        Parent = parent;
        if (parent is null) rootOf.Add(this);
        else parent.Insert(this, parent.childCount);
        Place.Moved();
        RefreshActivity();
        before?.ChildrenAreOther();
        parent?.ChildrenAreOther();
    }

    /// <summary>Changes the parent. The position in the world stays.</summary>
    public void MoveUnderInPlace(SceneObject? parent)
    {
        var (position, rotation, scale) = (Place.Position, Place.Rotation, Place.WorldScale);
        MoveUnder(parent);
        Place.Rotation = rotation;
        Place.Position = position;
        var above = parent?.Place.WorldScale ?? System.Numerics.Vector3.One;
        Place.LocalScale = new(Part(scale.X, above.X), Part(scale.Y, above.Y), Part(scale.Z, above.Z));

        static float Part(float wished, float above) => above == 0 ? 0 : wished / above;
    }

    /// <summary>Removes the object from all lists now, and destroys it with everything below it when the frame ends.</summary>
    public void Destroy() => Lifecycle.Destroy(this);

    public void DestroyNow() => Lifecycle.DestroyNow(this);

    public override string ToString() => Name;

    internal void LeaveLists()
    {
        if (TakeOut()) Parent?.ChildrenAreOther();
    }

    internal void JoinScene(Scene scene)
    {
        rootOf.Remove(this);
        rootOf = scene;
        scene.Add(this);
    }

    internal void RefreshActivity()
    {
        if (IsGone) return;
        var now = active && (Parent?.ActiveInScene ?? true);
        if (now == ActiveInScene) return;
        Spread(this, now);
        Redraw.AskInNewOrder();
        if (Parent?.Place is UiRect above) above.MarkLayout();
        if (now) Lifecycle.Awaken(this);
        else Lifecycle.PutToSleep(this);

        static void Spread(SceneObject at, bool now)
        {
            at.ActiveInScene = now;
            foreach (var child in at.Children)
                if (child.active) Spread(child, now);
        }
    }

    private void Insert(SceneObject child, int index)
    {
        index = Math.Clamp(index, 0, childCount);
        if (childCount == children.Length || childrenAreOut && index < childCount) Renew(childCount + 1);
        Array.Copy(children, index, children, index + 1, childCount - index);
        children[index] = child;
        childCount++;
    }

    private bool TakeOut()
    {
        if (Parent is not null) return Parent.Remove(this);
        rootOf.Remove(this);
        return true;
    }

    private bool Remove(SceneObject child)
    {
        var index = Array.IndexOf(children, child, 0, childCount);
        if (index < 0) return false;
        if (childrenAreOut) Renew(childCount);
        childCount--;
        Array.Copy(children, index + 1, children, index, childCount - index);
        children[childCount] = null!;
        return true;
    }

    private void Renew(int needed)
    {
        var fresh = new SceneObject[needed <= children.Length ? children.Length : Math.Max(4, children.Length * 2)];
        Array.Copy(children, fresh, childCount);
        children = fresh;
        childrenAreOut = false;
    }

    /// <summary>
    /// Reports a change of the children. Called when all of them are in their new place, because the hooks may change them again.
    /// </summary>
    private void ChildrenAreOther()
    {
        Redraw.AskInNewOrder();
        if (Place is UiRect rect) rect.MarkLayout();
        // The hook may add and remove components.
        for (var i = 0; i < components.Count; i++)
            if (components[i].Stage is LifeStage.Created or LifeStage.Started) components[i].Call(Hook.ChildrenChanged);
    }
}

/// <summary>Whether a search looks at objects that are switched off.</summary>
public enum Inactive { Skip, Include }
