using System.Numerics;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;

namespace App.UI.Tweeners;

/// <summary>Points out that help is available: while it is shown, a box repeatedly slides out and an icon grows.</summary>
public sealed class SkuHelpTweener : Component
{
    private const float OriginScale = 0.32f, TweenDuration = 0.5f, RevealDelay = 1, FadeDelay = 1.5f;

    private Element image = null!;
    private Tween? boxTween;
    private Tween? iconTween;

    [field: Designed] public UiRect Box { get; set; } = null!;
    [field: Designed] public UiRect HelpIcon { get; set; } = null!;
    [field: Designed] public Color FadedColor { get; set; } = Color.White.WithOpacity(0);

    /// <summary>The position to which the box slides.</summary>
    [field: Designed] public Vector2 TargetAnchorPosition { get; set; } = new(29, 0);

    protected override void Created() => image = HelpIcon.Object.Get<Element>()!;

    protected override void Enabled() => Reveal();

    protected override void Disabled()
    {
        boxTween?.Kill();
        iconTween?.Kill();
    }

    private void Reveal()
    {
        image.Tint = FadedColor;
        Box.Position2 = Vector2.Zero;
        HelpIcon.LocalScale = new(OriginScale);
        Go(TargetAnchorPosition, 1, RevealDelay, Fade);
        iconTween!.WhenUpdated(() => Show((float)iconTween.Elapsed / TweenDuration)).WhenCompleted(() => image.Tint = Color.White);
    }

    private void Fade()
    {
        Go(Vector2.Zero, OriginScale, FadeDelay, Reveal);
        iconTween!.WhenUpdated(() => Show(1 - (float)iconTween.Elapsed / TweenDuration)).WhenCompleted(() => image.Tint = FadedColor);
    }

    private void Go(Vector2 boxPosition, float iconScale, float delay, Action next)
    {
        // The icon's tween is created first, so that it has ended when the box starts the next half.
        iconTween = HelpIcon.ScaleTo(iconScale, TweenDuration).With(Ease.InOutCubic).After(delay);
        boxTween = Box.SlideTo(boxPosition, TweenDuration).With(Ease.InOutCubic).After(delay).WhenCompleted(next);
    }

    /// <summary>Changes linearly, while the scale follows its ease.</summary>
    private void Show(float opacity) => image.Tint = Color.White.WithOpacity(Math.Clamp(opacity, 0, 1));
}
