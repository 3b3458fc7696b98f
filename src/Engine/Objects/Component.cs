using System.Collections;
using System.Numerics;
using Engine.Time;

namespace Engine.Objects;

/// <summary>Marks a component's field that templates set and copies take over.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class DesignedAttribute : Attribute;

/// <summary>
/// Behaviour of a <see cref="SceneObject"/>. Hooks are called in this order: designed fields set, injected, <see cref="Created"/>,
/// <see cref="Enabled"/>, <see cref="Started"/>, <see cref="EachFrame"/>, <see cref="Late"/>, <see cref="Disabled"/>,
/// <see cref="Destroyed"/>.
/// </summary>
public abstract class Component : IMortal, IRoutineOwner
{
    private bool on = true;
    private List<IDisposable>? owned;

    public SceneObject Object { get; internal set; } = null!;
    public Place Place => Object.Place;

    /// <summary>The object's place as a rectangle; only for objects of the user interface.</summary>
    public UiRect Rect => (UiRect)Object.Place;

    public string Name => Object.Name;

    /// <summary>The component's own switch. If off, the component gets no frame hooks; its routines continue.</summary>
    public bool On
    {
        get => on;
        set
        {
            if (on == value) return;
            on = value;
            if (Object is not null) Lifecycle.Refresh(this);
        }
    }

    public bool IsActiveAndOn => on && !IsGone && Object.ActiveInScene;
    public bool IsGone { get; internal set; }

    internal LifeStage Stage;
    internal bool IsInjected;

    /// <summary>Whether <see cref="Enabled"/> has been called, but not yet <see cref="Disabled"/>.</summary>
    internal bool IsRunning;

    /// <summary>The size last reported to the component, and the version of its place when that size was checked.</summary>
    internal Vector2 KnownSize;
    internal int KnownVersion;
    internal HookPositions Positions;

    bool IRoutineOwner.CanRunRoutines => !IsGone && Object.ActiveInScene;

    /// <summary>
    /// Starts a routine. Its first step runs at once; it ends when the object becomes inactive, but not when <see cref="On"/> is switched
    /// off.
    /// </summary>
    public Routine Run(IEnumerator steps) => Routine.Start(steps, this);

    public void StopRoutines() => Routine.StopAllOf(this);

    /// <summary>Disposes of <paramref name="thing"/>, such as a subscription, together with this component.</summary>
    public T Own<T>(T thing) where T : IDisposable
    {
        if (IsGone) thing.Dispose();
        else (owned ??= []).Add(thing);
        return thing;
    }

    public T? Get<T>() where T : class => Object.Get<T>();

    /// <summary>Changes one of the component's settings, and calls <see cref="SettingChanged"/> if it had another value before.</summary>
    protected void Set<T>(ref T setting, T value)
    {
        if (EqualityComparer<T>.Default.Equals(setting, value)) return;
        setting = value;
        SettingChanged();
    }

    /// <summary>Removes only this component, not its object, at the end of the frame.</summary>
    public void Destroy() => Lifecycle.Destroy(this);

    protected virtual void Created() { }
    protected virtual void Enabled() { }
    protected virtual void Started() { }
    protected virtual void EachFrame() { }
    protected virtual void Late() { }
    protected virtual void Disabled() { }
    protected virtual void Destroyed() { }

    protected virtual void SettingChanged() => Redraw.Ask();

    /// <summary>Called when the size of the rectangle has changed.</summary>
    protected virtual void SizeChanged() { }
    protected virtual void ChildrenChanged() { }
    protected virtual void FocusChanged(bool focused) { }

    /// <summary>Called when the window is minimised or shown again; the loop continues.</summary>
    protected virtual void Paused(bool paused) { }

    public override string ToString() => Object is null ? GetType().Name : $"{Object.Name}.{GetType().Name}";

    internal void Call(Hook hook)
    {
        try
        {
            switch (hook)
            {
                case Hook.Created: Created(); break;
                case Hook.Enabled: Enabled(); break;
                case Hook.Started: Started(); break;
                case Hook.Disabled: Disabled(); break;
                case Hook.Destroyed: Destroyed(); break;
                case Hook.ChildrenChanged: ChildrenChanged(); break;
            }
        }
        catch (Exception error) { EngineLog.Error(error, this); }
    }

    internal void CallFocusChanged(bool focused) => Guard.Run(FocusChanged, focused, this);
    internal void CallPaused(bool paused) => Guard.Run(Paused, paused, this);

    internal void ReleaseOwned()
    {
        if (owned is null) return;
        foreach (var thing in owned) Guard.Run(thing.Dispose, this);
        owned = null;
    }

    // The loops are in this class because only here the protected hooks can be called without an extra call.
    internal static void EachFrameOf(Component?[] list, ref int at, int count)
    {
        for (var i = at; i < count; i++)
        {
            at = i;
            list[i]?.EachFrame();
        }
        at = count;
    }

    internal static void LateOf(Component?[] list, ref int at, int count)
    {
        for (var i = at; i < count; i++)
        {
            at = i;
            list[i]?.Late();
        }
        at = count;
    }

    internal static void SizeChangedOf(Component?[] list, ref int at, int count)
    {
        for (; at < count; at++)
        {
            if (list[at] is not { } component || component.KnownVersion == component.Place.Version) continue;
            var size = component.Rect.Size;
            component.KnownVersion = component.Place.Version;
            if (size == component.KnownSize) continue;
            component.KnownSize = size;
            component.SizeChanged();
        }
    }

    internal static void StartedOf(Component?[] list, ref int at, int count)
    {
        for (; at < count; at++)
        {
            if (list[at] is not { } component) continue;
            HookLists.Starting.Remove(component);
            component.Stage = LifeStage.Started;
            component.Started();
        }
    }
}
