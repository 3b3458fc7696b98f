using Engine.Objects;
using UiTools.TweenSequencer.TweenActions;

namespace UiTools.StatePresets.StatePresetRecords;

/// <summary>A property of an object, and its value in a state.</summary>
public abstract class AStatePresetRecord
{
    public abstract void Apply();
}

public abstract class AStatePresetRecord<T> : AStatePresetRecord where T : class
{
    [field: Designed] public required T Target { get; set; }
}

/// <summary>A record whose value can be copied from another object of the same type when it is applied.</summary>
public abstract class AStatePresetRecord<T, TValue> : AStatePresetRecord<T> where T : class
{
    public PositionTargetType TargetType { get; set; }
    public TValue Value { get; set; } = default!;
    [field: Designed] public T? TargetTransform { get; set; }

    public sealed override void Apply() => Write(Target, TargetType switch
    {
        PositionTargetType.Value => Value,
        PositionTargetType.Transform =>
            Read(TargetTransform ?? throw new InvalidOperationException($"{GetType().Name} has no {nameof(TargetTransform)}.")),
        _ => throw new ArgumentOutOfRangeException(nameof(TargetType), TargetType, null),
    });

    protected abstract TValue Read(T other);
    protected abstract void Write(T target, TValue value);
}
