/*
 * Fades a progress bar in, moves it to a new value with a burst of stars at the new end, and fades
 * it out again. Play completes a running animation, then builds one sequence from the two fades,
 * the call that starts the filling, the stars and a pause. The stars come from
 * CreateTwinkleAnimation, which returns its own sequence for Play to join. It reuses one set of
 * star objects between runs, so an earlier run has to be over before the next one moves them.
 */
using System.Numerics;
using DesignSystem.Widgets;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace InstructionsPlatform.Navigation;

/// <summary>Settings for showing, filling and hiding a progress bar and for its sparkle effect, in seconds and points.</summary>
public sealed record ProgressBarAnimationSettings
{
    public double FadeInDuration { get; init; } = 0.2;
    public Ease FadeInEase { get; init; } = Ease.OutQuad;
    public double VisibleDuration { get; init; } = 1.2;
    public double FadeOutDuration { get; init; } = 0.4;
    public Ease FadeOutEase { get; init; } = Ease.InQuad;
    public double ProgressUpdateDuration { get; init; } = 0.5;
    public Ease ProgressUpdateEase { get; init; } = Ease.OutCubic;
    public float TwinkleSpawnRadius { get; init; } = 60;
    public double TwinkleExplosionDuration { get; init; } = 0.6;
    public Ease TwinkleExplosionEase { get; init; } = Ease.InOutQuad;
    public float FallSpawnRadius { get; init; } = 40;
    public double TwinkleFallDuration { get; init; } = 0.9;
    public float TwinkleFallDistance { get; init; } = 60;
    public Ease TwinkleFallEase { get; init; } = Ease.InQuad;
}

/// <summary>Shows a bar only while its progress changes.</summary>
/// <param name="fadeGroup">The group that fades the bar.</param>
public sealed class ProgressBarAnimationController(ProgressBar progressBar, UiGroup fadeGroup, TwinkleAnimationController? glitter)
{
    /// <summary>
    /// Still set after the sequence has ended, which is why Stop checks IsActive before completing
    /// it.
    /// </summary>
    private Sequence? current;
    /// <summary>
    /// Created inside a call of the sequence and not part of it, so it needs a Kill of its own.
    /// </summary>
    private Tween? filling;

    /// <param name="progress">From 0 to 1; the bar fills or empties from its present value.</param>
    public void Play(ProgressBarAnimationSettings settings, float progress)
    {
        progressBar.Object.Active = true;
        // Has to run before current is replaced. Otherwise the old sequence would be out of reach
        // and two fades would write the same opacity.
        Stop();
        current = new();
        current.Append(Fade(1, settings.FadeInDuration, settings.FadeInEase));
        // The tween is built when the sequence gets here, not when Play is called. A filling that
        // is still running is killed first, so that two tweens never set the bar's progress.
        current.AppendCall(() =>
        {
            filling?.Kill();
            filling = Tween.To(progressBar.GetProgress, progressBar.SetProgress, progress, settings.ProgressUpdateDuration)
                .With(settings.ProgressUpdateEase).On(progressBar);
        });
        // Converts the progress to a distance from the bar's middle: with a width of 400, progress
        // 0.75 gives 100 and progress 0 gives -200.
        if (glitter?.CreateTwinkleAnimation(settings, progressBar.Rect.Width * (progress - 0.5f), 0) is { } twinkling)
            current.Join(twinkling);
        current.AppendInterval(settings.VisibleDuration);
        current.Append(Fade(0, settings.FadeOutDuration, settings.FadeOutEase));
        current.On(progressBar);
    }

    /// <summary>Jumps to the final state of the animation.</summary>
    public void Stop()
    {
        if (current is { IsActive: true }) current.CompleteAll();
    }

    private Tween Fade(float opacity, double seconds, Ease ease) =>
        Tween.To(() => fadeGroup.Opacity, value => fadeGroup.Opacity = value, opacity, seconds).With(ease);
}

/// <summary>Shows a small cloud of stars at a point of the bar.</summary>
public sealed class TwinkleAnimationController : Component
{
    public enum TwinkleType { Explosion, Fall }

    private const int Count = 12;

    /// <summary>
    /// Made on the first call and then kept; it is inactive between runs.
    /// </summary>
    private SceneObject? container;

    [field: Designed] public TwinkleType AnimationType { get; set; }

    /// <param name="x">The position relative to the middle of the bar, as for <paramref name="y"/>.</param>
    public Sequence CreateTwinkleAnimation(ProgressBarAnimationSettings settings, float x, float y)
    {
        var stars = container ??= MakeStars();
        stars.Active = true;
        stars.Rect.Position2 = new(x, y);
        var all = new Sequence();
        foreach (var star in stars.Children)
        {
            // The stars still have the scale and place of their last run, so both are reset before
            // new tweens are added.
            var (place, size) = (star.Rect, Chance.Between(0.6f, 1.2f));
            (place.LocalScale, place.Position2) = (Vector3.Zero, Vector2.Zero);
            if (AnimationType == TwinkleType.Explosion)
            {
                // The stars meet at the end of the new progress.
                var half = settings.TwinkleExplosionDuration / 2;
                place.Position2 = InCircle() * settings.TwinkleSpawnRadius;
                all.Insert(0, place.SlideTo(Vector2.Zero, half * 2).With(settings.TwinkleExplosionEase));
                all.Insert(0, place.ScaleTo(size, half).With(settings.TwinkleExplosionEase));
                // With a duration of 0.6, a star grows until 0.3 and shrinks until 0.6, while its
                // slide to the middle takes the whole 0.6.
                all.Insert(half, place.ScaleTo(0, half).With(settings.TwinkleExplosionEase));
                continue;
            }
            // With a duration of 0.9, the stars grow and spread for 0.09 and fall for 0.81.
            var (rise, fall) = (settings.TwinkleFallDuration * 0.1, settings.TwinkleFallDuration * 0.9);
            all.Insert(0, place.ScaleTo(size, rise));
            all.Insert(0, place.SlideTo(InCircle() * settings.FallSpawnRadius, rise));
            // The random factor makes the stars end at different depths: 60 to 90 below the start
            // for a distance of 60.
            all.Insert(rise, place.SlideTo(new(0, -settings.TwinkleFallDistance * Chance.Between(1, 1.5f)), fall)
                .With(settings.TwinkleFallEase));
        }
        return all.AppendCall(() => stars.Active = false);
    }

    private SceneObject MakeStars()
    {
        var made = new SceneObject("Glitter", Object);
        made.Rect.Pin(new(0.5f), default, default);
        for (var i = 0; i < Count; i++)
            made.Put<Picture>("Star", static star =>
            {
                star.Sprite = Packaged.Load<Sprite>("DesignSystem/Twinkle");
                star.CatchesTouches = false;
            }).Rect.Pin(new(0.5f), default, new(32));
        return made;
    }

    private static Vector2 InCircle()
    {
        var (sin, cos) = MathF.SinCos(Chance.Between(0, MathF.Tau));
        // The square root spreads the points evenly over the area. Without it they would crowd in
        // the middle; with it a quarter of them fall within half the radius, which is a quarter of
        // the area.
        return new Vector2(cos, sin) * MathF.Sqrt(Chance.Between(0, 1));
    }
}
