using Engine.Layout;
using Engine.Motion;

namespace UiTools.TweenSequencer;

public static class TweenExtensions
{
    public static Tween SetEase(this Tween tween, EaseSettings ease) => ease.SetEase(tween);

    public static Tween TweenPaddingLeft(this Group group, int endValue, float duration) =>
        Tween.To(() => group.Padding.Left, left => group.Padding = group.Padding with { Left = (int)MathF.Round(left) }, endValue,
            duration).On(group);

    public static Tween TweenPaddingRight(this Group group, int endValue, float duration) =>
        Tween.To(() => group.Padding.Right, right => group.Padding = group.Padding with { Right = (int)MathF.Round(right) }, endValue,
            duration).On(group);

    public static Tween TweenPaddingTop(this Group group, int endValue, float duration) =>
        Tween.To(() => group.Padding.Top, top => group.Padding = group.Padding with { Top = (int)MathF.Round(top) }, endValue,
            duration).On(group);

    public static Tween TweenPaddingBottom(this Group group, int endValue, float duration) =>
        Tween.To(() => group.Padding.Bottom, bottom => group.Padding = group.Padding with { Bottom = (int)MathF.Round(bottom) }, endValue,
            duration).On(group);

    /// <summary>Animates both sides; returns the tween of the right one.</summary>
    public static Tween TweenPaddingHorizontal(this Group group, int endValue, float duration, Ease ease)
    {
        group.TweenPaddingLeft(endValue, duration).With(ease);
        return group.TweenPaddingRight(endValue, duration).With(ease);
    }

    /// <summary>Animates both ends; returns the tween of the lower one.</summary>
    public static Tween TweenPaddingVertical(this Group group, int endValue, float duration, Ease ease)
    {
        group.TweenPaddingTop(endValue, duration).With(ease);
        return group.TweenPaddingBottom(endValue, duration).With(ease);
    }
}
