using DesignSystem.Widgets;
using Engine.Layout;
using Engine.Objects;

namespace InstructionsPlatform.Navigation;

/// <summary>
/// Replaces the slider by a progress bar that is visible only while the step changes, each time with a different sparkle effect.
/// </summary>
internal sealed class ProgressBars
{
    private static readonly ProgressBarAnimationSettings settings = new();

    private readonly (ProgressBar Bar, ProgressBarAnimationController Animation) next, previous;
    private int lastSliderIndex;

    /// <param name="place">The parent, which defines the width of the bars.</param>
    public ProgressBars(UiRect place)
    {
        next = Make("Next progress", TwinkleAnimationController.TwinkleType.Explosion);
        previous = Make("Previous progress", TwinkleAnimationController.TwinkleType.Fall);

        (ProgressBar, ProgressBarAnimationController) Make(string name, TwinkleAnimationController.TwinkleType glitter)
        {
            var group = new SceneObject(name, place.Object).Add<UiGroup>(static group =>
            {
                group.Opacity = 0;
                group.CatchesTouches = false;
            });
            var bar = group.Object.Add<ProgressBar>();
            bar.Rect.Fill();
            bar.SetOptions(new());
            bar.SetProgress(0);
            return (bar, new(bar, group, group.Object.Add<TwinkleAnimationController>(one => one.AnimationType = glitter)));
        }
    }

    public void SetSliderIndex(int index, int range)
    {
        if (index == lastSliderIndex || range <= 0) return;
        next.Animation.Stop();
        previous.Animation.Stop();
        var (shown, other) = index > lastSliderIndex ? (next, previous) : (previous, next);
        shown.Animation.Play(settings, (float)index / range);
        other.Bar.SetProgress((float)index / range);
        lastSliderIndex = index;
    }
}
