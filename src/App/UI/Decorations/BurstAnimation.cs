using Engine.Motion;
using Engine.Objects;

namespace App.UI.Decorations;

/// <summary>A celebration: an element shrinks and springs back while sprinkles fly out.</summary>
public sealed class BurstAnimation : Component
{
    private Tween? zoomTweener;

    [field: Designed] public SprinklesAnimation SprinklesAnimation { get; set; } = null!;
    [field: Designed] public UiRect ZoomObject { get; set; } = null!;
    [field: Designed] public float ZoomInDuration { get; set; } = 0.3f;
    [field: Designed] public float ZoomOutDuration { get; set; } = 0.3f;

    /// <summary>The scale to which the element shrinks.</summary>
    [field: Designed] public float Scale { get; set; } = 0.5f;

    /// <summary><paramref name="onCompleteCallback"/> is called when the last sprinkle has faded.</summary>
    public void PlayOnce(Action? onCompleteCallback = null) =>
        ZoomIn(() => ZoomOut(() => SprinklesAnimation.PlayOnce(onCompleteCallback)));

    public void ZoomIn(Action? callback = null) => Zoom(Scale, ZoomInDuration, callback);
    public void ZoomOut(Action? callback = null) => Zoom(1, ZoomOutDuration, callback);

    private void Zoom(float scale, float seconds, Action? callback)
    {
        zoomTweener?.Kill();
        zoomTweener = ZoomObject.ScaleTo(scale, seconds).With(Ease.InOutCubic).WhenCompleted(() => callback?.Invoke());
    }
}
