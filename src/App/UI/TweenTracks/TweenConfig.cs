using Engine;
using Engine.Maths;

namespace App.UI.TweenTracks;

public enum TweenType
{
    Custom, Linear, QuadraticEaseIn, QuadraticEaseOut, QuadraticEaseInOut, CubicEaseIn, CubicEaseOut, CubicEaseInOut, QuarticEaseIn,
    QuarticEaseOut, QuarticEaseInOut, QuinticEaseIn, QuinticEaseOut, QuinticEaseInOut, SineEaseIn, SineEaseOut, SineEaseInOut,
    CircularEaseIn, CircularEaseOut, CircularEaseInOut, ExponentialEaseIn, ExponentialEaseOut, ExponentialEaseInOut, ElasticEaseIn,
    ElasticEaseOut, ElasticEaseInOut, BackEaseIn, BackEaseOut, BackEaseInOut, BounceEaseIn, BounceEaseOut, BounceEaseInOut,
}

/// <summary>An easing that several clips can share.</summary>
public sealed class TweenConfig
{
    public TweenType TweenType { get; init; }

    /// <summary>Used for <see cref="TweenType.Custom"/>, from time 0 to time 1.</summary>
    public Curve CustomCurve { get; init; } = Curve.Line();

    public bool IsCustomCurveNormalised() =>
        CustomCurve.Keys.Count > 0 && Near.Equal(CustomCurve.First.Time, 0) && Near.Equal(CustomCurve.Last.Time, 1);

    public float EvaluateCurrentCurve(float time)
    {
        if (TweenType != TweenType.Custom) return Easings.Interpolate(time, (Easings.Functions)(TweenType - 1));
        if (IsCustomCurveNormalised()) return CustomCurve.At(time);
        EngineLog.Error("Custom Curve is not normalised.  Curve must start at time 0 and end at time 1.");
        return 0;
    }
}
