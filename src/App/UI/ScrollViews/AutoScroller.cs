using System.Numerics;
using Engine;
using Engine.Controls;
using Engine.Input;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;

namespace App.UI.ScrollViews;

/// <summary>Scrolls until an element is visible, unless the user holds the list.</summary>
public sealed class AutoScroller : Component
{
    private Tween? scrollTweenSequence;

    [field: Designed] public ScrollView ScrollRect { get; set; } = null!;

    /// <summary>In seconds. With <see cref="ScaleTimeByDistance"/>, the time for <see cref="DistancePerGivenTime"/>.</summary>
    [field: Designed] public float ScrollTime { get; set; } = 1;
    [field: Designed] public Ease Ease { get; set; } = Ease.InOutQuad;
    [field: Designed] public bool ScaleTimeByDistance { get; set; }
    [field: Designed] public float DistancePerGivenTime { get; set; } = 1000;

    public bool IsScrolling => scrollTweenSequence is { IsActive: true, IsPlaying: true };

    public void ScrollToNormalisedPosition(Vector2 position, bool immediate)
    {
        if (!immediate) MoveTo(position, 1);
        else if (!ScrollRect.IsDragged) ScrollRect.Position = position;
    }

    public void ScrollTo(UiRect? rectTransform, bool immediate)
    {
        if (rectTransform is not null && rectTransform.Object.Exists()) ScrollTo(rectTransform.Position, immediate);
    }

    public void ScrollTo(Vector3 worldPoint, bool immediate)
    {
        scrollTweenSequence?.Kill();
        var content = ScrollRect.Content!.Rect;
        var way = content.PointToLocal(ScrollRect.Place.Position) - content.PointToLocal(worldPoint);
        var distance = new Vector2(ScrollRect.Sideways ? way.X : 0, ScrollRect.Upright ? way.Y : 0);
        var hidden = content.Size - ScrollRect.Viewport.Rect.Size;
        var position = ScrollRect.Position - new Vector2(Part(distance.X, hidden.X), Part(distance.Y, hidden.Y));
        if (ScrollRect.Kind != ScrollKind.Free) position = Vector2.Clamp(position, Vector2.Zero, Vector2.One);

        if (!immediate) MoveTo(position, ScaleTimeByDistance ? distance.Length() * ScrollTime / DistancePerGivenTime : ScrollTime);
        else if (!ScrollRect.IsDragged) ScrollRect.Position = position;

        static float Part(float distance, float hidden) => Near.Equal(hidden, 0) ? 0 : distance / hidden;
    }

    private void MoveTo(Vector2 position, double seconds)
    {
        var now = ScrollRect.Position;
        var end = new Vector2(ScrollRect.Sideways ? position.X : now.X, ScrollRect.Upright ? position.Y : now.Y);
        scrollTweenSequence?.Kill();
        if (Vector2.Distance(now, end) < 0.0005f || ScrollRect.IsDragged) return; // already there, so there is nothing to wait for
        scrollTweenSequence = Tween.To(() => ScrollRect.Position, at => ScrollRect.Position = at, end, seconds).With(Ease).On(ScrollRect)
            .WhenUpdated(() =>
            {
                if (Pointers.Hold(ScrollRect.Object)) scrollTweenSequence!.Kill();
            });
    }
}
