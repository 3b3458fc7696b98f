using Engine.Maths;
using Engine.Motion;

namespace UiTools.TweenSequencer;

/// <summary>A named ease or a custom curve. Both convert implicitly to settings.</summary>
public sealed class EaseSettings
{
    public enum EaseType { Ease, Curve }

    public EaseType Type { get; init; }
    public Ease Ease { get; init; } = Ease.OutQuad;

    /// <summary>Maps the elapsed fraction of the time to the completed fraction of the motion.</summary>
    public Curve Curve { get; init; } = Curve.Line();

    public static implicit operator EaseSettings(Ease ease) => new() { Ease = ease };
    public static implicit operator EaseSettings(Curve curve) => new() { Type = EaseType.Curve, Curve = curve };

    public Tween SetEase(Tween tween) => Type switch
    {
        EaseType.Curve => tween.With(Curve),
        EaseType.Ease => tween.With(Ease),
        _ => throw new ArgumentOutOfRangeException(nameof(Type), Type, null),
    };
}
