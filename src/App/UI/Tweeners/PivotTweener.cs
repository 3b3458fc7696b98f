using System.Numerics;
using Engine.Objects;
using UiTools.TweenSequencer;

namespace App.UI.Tweeners;

/// <summary>
/// Moves an element by its pivot, and so by fractions of its own size: it can be hidden just beyond an edge, whatever its size.
/// </summary>
public sealed class PivotTweener : Tweener
{
    [field: Designed] public EaseSettings TweenCurveIn { get; set; } = MotionStyle.SlideEase;
    [field: Designed] public Vector2 InPivot { get; set; }
    [field: Designed] public Vector2 OutPivot { get; set; }

    protected override Vector2 Standing { get => Moved.Pivot; set => Moved.Pivot = value; }

    /// <summary>Moves in from the current position after <paramref name="delay"/> seconds.</summary>
    public void TweenIn(Action? onCompleteCallback = null, float delay = 0)
    {
        Moved.Object.Active = true;
        Forget(isOut: true);
        Start(InPivot, InDuration, TweenCurveIn).After(delay).WhenCompleted(() =>
        {
            IsOut = false;
            onCompleteCallback?.Invoke();
        });
    }

    /// <summary>
    /// Moves out from the current position. At the end the element is switched off, or on if <paramref name="setInactiveWhenOut"/> is
    /// false.
    /// </summary>
    public void TweenOut(bool setInactiveWhenOut = true, Action? onCompleteCallback = null)
    {
        Forget(isOut: false);
        Start(OutPivot, OutDuration, TweenCurveOut).WhenCompleted(() =>
        {
            IsOut = true;
            onCompleteCallback?.Invoke();
            Moved.Object.Active = !setInactiveWhenOut;
        });
    }

    /// <summary>Places the element at once.</summary>
    public void SetInPosition() => Stand(InPivot, isOut: false);

    /// <inheritdoc cref="SetInPosition"/>
    public void SetOutPosition() => Stand(OutPivot, isOut: true);

    private void Stand(Vector2 pivot, bool isOut)
    {
        Forget(isOut);
        (Moved.Pivot, IsOut) = (pivot, isOut);
    }
}
