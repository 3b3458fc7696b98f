using System.Numerics;
using Engine.Motion;
using Engine.Objects;
using UiTools.TweenSequencer;

namespace App.UI.Tweeners;

/// <summary>Moves an element between its normal state and a hidden one.</summary>
public abstract class Tweener : Component
{
    private Tween? tween;

    [field: Designed] public UiRect? Tweenable { get; set; }
    [field: Designed] public EaseSettings TweenCurveOut { get; set; } = Ease.InCubic;
    [field: Designed] public float InDuration { get; set; } = 0.8f;
    [field: Designed] public float OutDuration { get; set; } = 0.5f;

    public bool IsOut { get; set; }
    public bool IsTweening => tween is { IsActive: true, IsPlaying: true };

    protected UiRect Moved => Tweenable ?? Rect;

    /// <summary>The animated value of the element.</summary>
    protected abstract Vector2 Standing { get; set; }

    protected Tween Start(Vector2 end, float seconds, EaseSettings ease) =>
        tween = Tween.To(() => Standing, value => Standing = value, end, seconds).SetEase(ease).On(Moved.Object);

    /// <summary>Ends a running motion.</summary>
    protected void Forget(bool isOut)
    {
        if (tween is null) return;
        tween.Kill();
        tween = null;
        IsOut = isOut;
    }
}
