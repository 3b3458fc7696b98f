using Engine.Time;

namespace Engine.Objects;

/// <summary>Decides when the hooks of each component are called.</summary>
public static class Lifecycle
{
    private static readonly List<SceneObject> leaving = [];
    private static readonly List<Component> leavingComponents = [];
    private static readonly List<SceneObject> unfinished = [];
    private static readonly HashSet<SceneObject> isUnfinished = [];
    private static readonly Queue<Action> afterwards = new();
    private static int building;

    static Lifecycle() => StaticState.Cleared += Forget;

    /// <summary>Injects a component's services; set by the container of the running scene.</summary>
    internal static Action<Component>? Inject { get; set; }

    /// <summary>
    /// Builds a tree as one unit: no hooks are called until it is complete; then all components are injected, then all created, then all
    /// enabled.
    /// </summary>
    public static T Build<T>(Func<T> make)
    {
        BeginBuild();
        try { return make(); }
        finally { EndBuild(); }
    }

    internal static void BeginBuild() => building++;

    internal static void EndBuild()
    {
        if (--building == 0) Finish();
    }

    /// <summary>Runs the action when all objects that are being built have come to life; at once if there are none.</summary>
    internal static void WhenBuilt(Action action)
    {
        if (building == 0) action();
        else afterwards.Enqueue(action);
    }

    internal static void Install() => Loop.Every(Phase.Cleanup, Clean);

    private static void Forget()
    {
        leaving.Clear();
        leavingComponents.Clear();
        unfinished.Clear();
        isUnfinished.Clear();
        afterwards.Clear();
        (building, Inject) = (0, null);
    }

    internal static void Awaken(Component component)
    {
        if (building > 0)
        {
            Remember(component.Object);
            return;
        }
        Prepare(component);
        if (!component.Object.ActiveInScene) return;
        Create(component);
        Refresh(component);
    }

    internal static void Awaken(SceneObject root)
    {
        if (building > 0)
        {
            Remember(root);
            return;
        }
        var all = root.AllBelow<Component>(Inactive.Include);
        foreach (var component in all) Prepare(component);
        foreach (var component in all)
            if (component.Object.ActiveInScene) Create(component);
        foreach (var component in all) Refresh(component);
    }

    internal static void PutToSleep(SceneObject root)
    {
        foreach (var component in root.AllBelow<Component>(Inactive.Include)) Refresh(component);
        Routine.StopInactive();
    }

    /// <summary>Enables or disables a component according to its switch and its object's activity.</summary>
    internal static void Refresh(Component component)
    {
        if (component.Stage is not (LifeStage.Created or LifeStage.Started)) return;
        var wanted = component is { IsActiveAndOn: true, Object.IsEnding: false };
        if (wanted == component.IsRunning) return;
        component.IsRunning = wanted;
        Redraw.AskInNewOrder();
        if (wanted)
        {
            HookLists.Join(component);
            component.Call(Hook.Enabled);
        }
        else
        {
            HookLists.Leave(component);
            component.Call(Hook.Disabled);
        }
    }

    internal static void Destroy(SceneObject gone)
    {
        if (gone.IsGone || gone.IsLeaving) return;
        gone.IsLeaving = true;
        leaving.Add(gone);
        gone.LeaveLists();
        Redraw.AskInNewOrder();
    }

    internal static void Destroy(Component gone)
    {
        if (gone.IsGone || gone.Object.IsGone || leavingComponents.Contains(gone)) return;
        gone.Object.Detach(gone);
        leavingComponents.Add(gone);
        Redraw.AskInNewOrder();
    }

    internal static void DestroyNow(SceneObject gone)
    {
        if (gone.IsGone) return;
        if (!gone.IsLeaving)
        {
            gone.IsLeaving = true;
            gone.LeaveLists();
        }
        End(gone);
        Redraw.AskInNewOrder();
    }

    private static void Remember(SceneObject made)
    {
        if (isUnfinished.Add(made)) unfinished.Add(made);
    }

    private static void Finish()
    {
        while (unfinished.Count > 0)
        {
            // A child is awakened together with the tree that contains it.
            var roots = unfinished.Where(one => !one.IsGone && !IsPart(one)).ToArray();
            unfinished.Clear();
            isUnfinished.Clear();
            foreach (var root in roots) Awaken(root);
        }
        while (building == 0 && afterwards.TryDequeue(out var action)) Guard.Run(action);
    }

    private static bool IsPart(SceneObject one)
    {
        for (var above = one.Parent; above is not null; above = above.Parent)
            if (isUnfinished.Contains(above)) return true;
        return false;
    }

    private static void Prepare(Component component)
    {
        if (component.IsInjected || component.Stage != LifeStage.New || Inject is not { } inject) return;
        component.IsInjected = true;
        Guard.Run(inject, component, component);
    }

    private static void Create(Component component)
    {
        if (component.Stage != LifeStage.New || component.Object.IsEnding) return;
        component.Stage = LifeStage.Created;
        component.Call(Hook.Created);
        // From here on it is told of each change, also of one that happens while it is off, as soon as it is on again.
        if (component.Object.Place is UiRect rect) (component.KnownSize, component.KnownVersion) = (rect.Size, rect.Version);
    }

    private static void Clean()
    {
        if (leavingComponents.Count + leaving.Count == 0) return;
        // Components that are destroyed by these hooks end in the same loop.
        for (var i = 0; i < leavingComponents.Count; i++) End(leavingComponents[i]);
        leavingComponents.Clear();
        for (var i = 0; i < leaving.Count; i++) End(leaving[i]);
        leaving.Clear();
        Redraw.AskInNewOrder(); // the last frame still showed the objects, and so do the lists made for it
    }

    private static void End(SceneObject gone)
    {
        if (gone.IsGone) return;
        BeginEnd(gone);
        var all = gone.AllBelow<Component>(Inactive.Include);
        foreach (var component in all)
        {
            if (!component.IsRunning) continue;
            component.IsRunning = false;
            HookLists.Leave(component);
            component.Call(Hook.Disabled);
        }
        foreach (var component in all) End(component);
        Bury(gone);
        Routine.StopInactive();

        static void BeginEnd(SceneObject at)
        {
            at.IsEnding = true;
            foreach (var child in at.Children) BeginEnd(child);
        }

        static void Bury(SceneObject at)
        {
            at.IsGone = true;
            foreach (var child in at.Children) Bury(child);
        }
    }

    private static void End(Component component)
    {
        if (component.IsGone) return;
        var isCreated = component.Stage is LifeStage.Created or LifeStage.Started;
        component.Stage = LifeStage.Ended; // the component's last hooks cannot revive it
        if (component.IsRunning)
        {
            component.IsRunning = false;
            HookLists.Leave(component);
            component.Call(Hook.Disabled);
        }
        // Destroyed is not called for components that were never created.
        if (isCreated) component.Call(Hook.Destroyed);
        component.IsGone = true;
        component.ReleaseOwned();
        Routine.StopAllOf(component);
    }
}
