using System.Numerics;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;

namespace UiTools.TweenSequencer.TweenActions;

public enum LayoutTargetType
{
    /// <summary>The end size is stored in the action.</summary>
    Value,

    /// <summary>The end size is the preferred size of another element when the animation starts.</summary>
    Layout,
}

/// <summary>Shrinks an element to nothing and, after a pause, grows it to its size.</summary>
public sealed class LayoutPreferredSizeFromZeroTweenAction : ATweenAction<SizeHints>
{
    public float DurationToZero { get; set; }

    /// <summary>The pause, in seconds.</summary>
    public float ZeroToValueDelay { get; set; }
    public LayoutTargetType TargetType { get; set; }
    public Vector2 EndValue { get; set; }
    [field: Designed] public SizeHints? TargetLayout { get; set; }

    protected override Tween GetTween(SizeHints target) => new Sequence()
        .Append(target.SizeTo(Vector2.Zero, DurationToZero))
        .AppendInterval(ZeroToValueDelay)
        .Append(target.SizeTo(End, Duration).SetEase(Ease));

    private Vector2 End => TargetType switch
    {
        LayoutTargetType.Value => EndValue,
        LayoutTargetType.Layout when TargetLayout is { } layout => new(layout.Width, layout.Height),
        LayoutTargetType.Layout => throw new InvalidOperationException($"{GetType().Name} has no {nameof(TargetLayout)}."),
        _ => throw new ArgumentOutOfRangeException(nameof(TargetType), TargetType, null),
    };
}

public sealed class LayoutPreferredSizeWidthTweenAction : ATweenAction<SizeHints>
{
    public float EndValue { get; set; }

    protected override Tween GetTween(SizeHints target) => target.SizeTo(new(EndValue, target.Height), Duration);
}

internal static class SizeHintsTweens
{
    /// <summary>Animates the preferred size of an element.</summary>
    public static Tween SizeTo(this SizeHints hints, Vector2 end, double seconds) =>
        Tween.To(() => new Vector2(hints.Width, hints.Height), size =>
        {
            hints.Width = size.X;
            hints.Height = size.Y;
        }, end, seconds).On(hints);
}
