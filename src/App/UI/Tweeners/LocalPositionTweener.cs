using System.Numerics;
using App.UI.TweenSequencer;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;

namespace App.UI.Tweeners;

/// <summary>Slides an element between a place where it is out of the way and the place where it belongs.</summary>
public sealed class LocalPositionTweener : Component
{
    private Tween? tween;

    [field: Designed] public UiRect? Tweenable { get; set; }
    [field: Designed] public EaseSettings TweenCurve { get; set; } = MotionStyle.SlideEase;
    [field: Designed] public EaseSettings TweenCurveOut { get; set; } = Ease.InCubic;
    [field: Designed] public Vector2 OutPosition { get; set; }
    [field: Designed] public Vector2 InPosition { get; set; }

    /// <summary>Positions count from the anchors, not from the parent's pivot.</summary>
    [field: Designed] public bool UseAnchoredPosition { get; set; }
    [field: Designed] public float InDuration { get; set; } = 0.8f;
    [field: Designed] public float OutDuration { get; set; } = 0.5f;

    [field: Designed] public Action? OnTweenedIn { get; set; }
    [field: Designed] public Action? OnTweenedOut { get; set; }

    public bool IsOut { get; set; }
    public bool IsTweening => tween is { IsActive: true, IsPlaying: true };

    private UiRect Moved => Tweenable ?? Rect;

    private Vector2 Position
    {
        get => UseAnchoredPosition ? Moved.Position2 : new(Moved.LocalPosition.X, Moved.LocalPosition.Y);
        set
        {
            if (UseAnchoredPosition) Moved.Position2 = value;
            else Moved.LocalPosition = new(value, 0);
        }
    }

    /// <summary>Comes in from the out position, after some seconds.</summary>
    public void TweenIn(float delay = 0)
    {
        Moved.Object.Active = true;
        Forget(isOut: true);
        Position = OutPosition;
        Start(InPosition, InDuration, TweenCurve).After(delay).WhenCompleted(() =>
        {
            IsOut = false;
            OnTweenedIn?.Invoke();
        });
    }

    /// <summary>Leaves from the in position; at the end the element is switched off, or on.</summary>
    public void TweenOut(bool setInactiveWhenOut = true)
    {
        Forget(isOut: false);
        Position = InPosition;
        Start(OutPosition, OutDuration, TweenCurveOut).WhenCompleted(() =>
        {
            IsOut = true;
            OnTweenedOut?.Invoke();
            Moved.Object.Active = !setInactiveWhenOut;
        });
    }

    /// <summary>Puts it there at once; a motion that is under way goes on.</summary>
    public void SetInPosition() => (Position, IsOut) = (InPosition, false);

    /// <inheritdoc cref="SetInPosition"/>
    public void SetOutPosition() => (Position, IsOut) = (OutPosition, true);

    public void OverrideOutPosition(Vector2 position) => OutPosition = position;
    public void SetInDuration(float seconds) => InDuration = seconds;
    public void SetOutDuration(float seconds) => OutDuration = seconds;

    private Tween Start(Vector2 end, float seconds, EaseSettings ease) =>
        tween = Tween.To(() => Position, value => Position = value, end, seconds).SetEase(ease).On(Moved.Object);

    private void Forget(bool isOut)
    {
        if (tween is null) return;
        tween.Kill();
        tween = null;
        IsOut = isOut;
    }
}
