using App.Utility;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace App.UI.Tweeners;

/// <summary>Lets an element of a row slide to its new place when others come or go.</summary>
public sealed class RowFollower : Component
{
    private float? known;
    private Tween? motion;

    /// <summary>Holds everything that is seen of the element.</summary>
    [field: Designed] public UiRect Moved { get; set; } = null!;

    // The place is known only after the frame's layout.
    protected override void Created() => Own(Loop.Every(Phase.BeforeDraw, Follow));
    protected override void Disabled() => known = null;

    private void Follow()
    {
        if (!IsActiveAndOn) return;
        var at = Rect.Position2.X;
        if (known is { } before && before != at)
        {
            motion?.Kill();
            Moved.SetAnchoredXPosition(Moved.Position2.X + before - at);
            motion = Tween.To(() => Moved.Position2.X, Moved.SetAnchoredXPosition, 0, MotionStyle.Slide).With(MotionStyle.SlideEase)
                .On(this);
        }
        known = at;
    }
}
