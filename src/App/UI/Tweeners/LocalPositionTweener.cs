using System.Numerics;
using Engine.Objects;
using UiTools.TweenSequencer;

namespace App.UI.Tweeners;

/// <summary>Slides an element between a hidden position and its normal position.</summary>
public sealed class LocalPositionTweener : Tweener
{
    [field: Designed] public EaseSettings TweenCurve { get; set; } = MotionStyle.SlideEase;
    [field: Designed] public Vector2 OutPosition { get; set; }
    [field: Designed] public Vector2 InPosition { get; set; }

    /// <summary>Whether positions are relative to the anchors instead of the parent's pivot.</summary>
    [field: Designed] public bool UseAnchoredPosition { get; set; }

    /// <summary>
    /// Whether a running motion turns where it is. Otherwise the element leaps to the start of its new way, as when it stands still.
    /// </summary>
    [field: Designed] public bool TurnsOnItsWay { get; set; }

    [field: Designed] public Action? OnTweenedIn { get; set; }
    [field: Designed] public Action? OnTweenedOut { get; set; }

    protected override Vector2 Standing
    {
        get => UseAnchoredPosition ? Moved.Position2 : new(Moved.LocalPosition.X, Moved.LocalPosition.Y);
        set
        {
            if (UseAnchoredPosition) Moved.Position2 = value;
            else Moved.LocalPosition = new(value, 0);
        }
    }

    /// <summary>Slides in from the out position after <paramref name="delay"/> seconds.</summary>
    public void TweenIn(float delay = 0)
    {
        Moved.Object.Active = true;
        if (!IsTweening || !TurnsOnItsWay) Standing = OutPosition;
        Forget(isOut: true);
        Start(InPosition, InDuration, TweenCurve).After(delay).WhenCompleted(() =>
        {
            IsOut = false;
            OnTweenedIn?.Invoke();
        });
    }

    /// <summary>
    /// Slides out from the in position. At the end the element is switched off, or on if <paramref name="setInactiveWhenOut"/> is false.
    /// </summary>
    public void TweenOut(bool setInactiveWhenOut = true)
    {
        if (!IsTweening || !TurnsOnItsWay) Standing = InPosition;
        Forget(isOut: false);
        Start(OutPosition, OutDuration, TweenCurveOut).WhenCompleted(() =>
        {
            IsOut = true;
            OnTweenedOut?.Invoke();
            Moved.Object.Active = !setInactiveWhenOut;
        });
    }

    /// <summary>Places the element at once; a running motion continues.</summary>
    public void SetInPosition() => (Standing, IsOut) = (InPosition, false);

    /// <inheritdoc cref="SetInPosition"/>
    public void SetOutPosition() => (Standing, IsOut) = (OutPosition, true);

    public void OverrideOutPosition(Vector2 position) => OutPosition = position;
    public void SetInDuration(float seconds) => InDuration = seconds;
    public void SetOutDuration(float seconds) => OutDuration = seconds;
}
