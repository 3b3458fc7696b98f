using System.Numerics;
using Engine.Maths;

namespace Engine.Motion;

/// <summary>Interpolates between two values; <paramref name="part"/> may lie outside 0 to 1.</summary>
internal delegate T Blend<T>(T from, T to, float part);

/// <summary>Changes one value to a target value.</summary>
internal sealed class ValueTween<T>(Func<T> get, Action<T> set, T end, double seconds, Blend<T> blend) : Tween
{
    private Ease ease = Ease.OutQuad;
    private T start = default!;
    private int shift;

    public override double LoopLength => seconds;

    public override Tween With(Ease other)
    {
        ease = other;
        return this;
    }

    internal override void ContinueFrom(int loop) => shift = loop * (loopKind == LoopKind.Incremental ? loops : 1);

    private protected override void Initialize() => start = get();

    private protected override void ShowStart() => set(start);

    private protected override void Show(Moment from, Moment to, Calls calls)
    {
        var part = seconds <= 0 ? 1 : (float)(to.Seconds / seconds);
        if (loopKind == LoopKind.Yoyo && to.Loop % 2 == 1) part = 1 - part;
        var way = part >= 1 ? 1 : ease.At(part);
        var whole = shift + (loopKind == LoopKind.Incremental ? to.Loop : 0);
        set(whole == 0 && part >= 1 ? end : blend(start, end, whole + way));
    }
}

/// <summary>Changes a value by the difference since the last step, so that several tweens can act on the same value.</summary>
internal sealed class StepTween(Action begin, Action<float> show, double seconds) : Tween
{
    private Ease ease = Ease.OutQuad;

    public override double LoopLength => seconds;

    public override Tween With(Ease other)
    {
        ease = other;
        return this;
    }

    internal override void ContinueFrom(int loop) { }

    private protected override void Initialize() => begin();

    private protected override void ShowStart() => show(0);

    private protected override void Show(Moment from, Moment to, Calls calls)
    {
        var part = seconds <= 0 ? 1 : (float)(to.Seconds / seconds);
        if (loopKind == LoopKind.Yoyo && to.Loop % 2 == 1) part = 1 - part;
        show((loopKind == LoopKind.Incremental ? to.Loop : 0) + (part >= 1 ? 1 : ease.At(part)));
    }
}

internal static class Blends
{
    public static readonly Blend<float> Number = static (a, b, t) => a + (b - a) * t;
    public static readonly Blend<double> Double = static (a, b, t) => a + (b - a) * t;
    public static readonly Blend<Vector2> Vector2 = static (a, b, t) => a + (b - a) * t;
    public static readonly Blend<Vector3> Vector3 = static (a, b, t) => a + (b - a) * t;
    public static readonly Blend<Color> Color = static (a, b, t) => Maths.Color.From(a.AsVector + (b.AsVector - a.AsVector) * t);

    /// <summary>Interpolates along the shorter arc, and continues to turn beyond the end.</summary>
    public static readonly Blend<Quaternion> Rotation = static (a, b, t) =>
    {
        if (t is >= 0 and <= 1) return Quaternion.Slerp(a, b, t);
        var turns = (int)MathF.Floor(t);
        var step = b * Quaternion.Inverse(a);
        var at = a;
        for (var i = 0; i < Math.Abs(turns); i++) at = turns > 0 ? step * at : Quaternion.Inverse(step) * at;
        return Quaternion.Slerp(at, step * at, t - turns);
    };
}
