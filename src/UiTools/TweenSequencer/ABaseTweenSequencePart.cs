using Engine.Motion;
using Engine.Objects;
using UiTools.TweenSequencer.TweenActions;

namespace UiTools.TweenSequencer;

/// <summary>A part of an animation, and its place in time.</summary>
public abstract class ABaseTweenSequencePart
{
    public enum AdditionOperation
    {
        /// <summary>After all previous parts.</summary>
        Append,

        /// <summary>Before all previous parts, which are delayed.</summary>
        Prepend,

        /// <summary>At <see cref="InsertionPosition"/>.</summary>
        Insert,

        /// <summary>Together with the previous part.</summary>
        Join,
    }

    public AdditionOperation Operation { get; init; }

    /// <summary>Seconds from the start.</summary>
    public float InsertionPosition { get; init; }

    /// <summary>An action in a list of parts is appended to the previous ones.</summary>
    public static implicit operator ABaseTweenSequencePart(ATweenAction action) => new TweenSequencePart { Action = action };

    public abstract void AddToSequence(Sequence sequence);

    protected void AddToSequence(Sequence sequence, Tween? tween)
    {
        if (tween is null) return;
        _ = Operation switch
        {
            AdditionOperation.Append => sequence.Append(tween),
            AdditionOperation.Prepend => sequence.Prepend(tween),
            AdditionOperation.Insert => sequence.Insert(InsertionPosition, tween),
            AdditionOperation.Join => sequence.Join(tween),
            _ => throw new ArgumentOutOfRangeException(nameof(Operation), Operation, null),
        };
    }
}

/// <summary>A single action.</summary>
public sealed class TweenSequencePart : ABaseTweenSequencePart
{
    [field: Designed] public ATweenAction? Action { get; init; }

    public override void AddToSequence(Sequence sequence) => AddToSequence(sequence, Action?.GetTween());
}

/// <summary>Several parts that are placed as one.</summary>
public sealed class SubSequenceTweenSequencePart : ABaseTweenSequencePart
{
    [field: Designed] public List<ABaseTweenSequencePart> Parts { get; init; } = [];

    public override void AddToSequence(Sequence sequence)
    {
        var nested = new Sequence();
        foreach (var part in Parts) part.AddToSequence(nested);
        AddToSequence(sequence, nested);
    }
}
