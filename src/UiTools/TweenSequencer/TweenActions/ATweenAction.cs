using System.Numerics;
using Engine;
using Engine.Motion;
using Engine.Objects;

namespace UiTools.TweenSequencer.TweenActions;

/// <summary>Describes a motion of one target, which is created anew each time an animation starts.</summary>
public abstract class ATweenAction
{
    public abstract Tween? GetTween();
}

/// <typeparam name="T">The type of the target. The motion ends when the target is destroyed.</typeparam>
public abstract class ATweenAction<T> : ATweenAction where T : class
{
    [field: Designed] public required T Target { get; set; }

    /// <summary>Seconds from the action's place in the animation to its first move.</summary>
    public float Delay { get; set; }
    public float Duration { get; set; } = 1;
    public EaseSettings Ease { get; set; } = new();

    public sealed override Tween GetTween()
    {
        var tween = GetTween(Target);
        // Sequences have their own eases.
        if (tween is not Sequence && Duration != 0) tween.SetEase(Ease);
        return tween.After(Delay).On(Target is Place place ? place.Object : Target as IMortal);
    }

    protected abstract Tween GetTween(T target);

    // With snapping, each step is rounded to whole numbers.
    protected Tween To(Func<float> get, Action<float> set, float end, bool snapping = false) =>
        Tween.To(get, Snap(set, snapping), end, Duration);
    protected Tween To(Func<Vector2> get, Action<Vector2> set, Vector2 end, bool snapping = false) =>
        Tween.To(get, Snap(set, snapping), end, Duration);
    protected Tween To(Func<Vector3> get, Action<Vector3> set, Vector3 end, bool snapping = false) =>
        Tween.To(get, Snap(set, snapping), end, Duration);

    protected static Action<float> Snap(Action<float> set, bool snapping) => snapping ? Tween.Whole(set) : set;
    protected static Action<Vector2> Snap(Action<Vector2> set, bool snapping) => snapping ? Tween.Whole(set) : set;
    protected static Action<Vector3> Snap(Action<Vector3> set, bool snapping) => snapping ? Tween.Whole(set) : set;
}

/// <summary>The source of an end value.</summary>
public enum PositionTargetType
{
    /// <summary>The value is stored in the action.</summary>
    Value,

    /// <summary>The value is read from another object when the animation starts.</summary>
    Transform,
}

/// <typeparam name="T">The type of the target.</typeparam>
/// <typeparam name="TValueReference">The type of the object whose value can be the end.</typeparam>
public abstract class ATweenAction<T, TValueReference> : ATweenAction<T> where T : class where TValueReference : class
{
    public PositionTargetType TargetType { get; set; }
    [field: Designed] public TValueReference? TargetTransform { get; set; }

    protected TValue End<TValue>(TValue value, Func<TValueReference, TValue> read) => TargetType switch
    {
        PositionTargetType.Value => value,
        PositionTargetType.Transform =>
            read(TargetTransform ?? throw new InvalidOperationException($"{GetType().Name} has no {nameof(TargetTransform)}.")),
        _ => throw new ArgumentOutOfRangeException(nameof(TargetType), TargetType, null),
    };
}
