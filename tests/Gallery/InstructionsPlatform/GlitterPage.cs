/*
 * Plays a progress bar to a new value together with a glitter effect, explosions for progress
 * forward and a fall for progress back. Build puts the bar and the glitter on one group, and a
 * single controller animates them all.
 */
using DesignSystem.Widgets;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using InstructionsPlatform.Navigation;

namespace Gallery.InstructionsPlatform;

/// <summary>A progress bar with glitter, which is visible only while it changes.</summary>
public sealed class GlitterPage : GalleryPage
{
    private TwinkleAnimationController glitter = null!;
    private ProgressBarAnimationController bar = null!;

    public override string Title => "Progress with glitter";

    public override IEnumerable<PageState> States =>
    [
        new("Forward", () => Play(TwinkleAnimationController.TwinkleType.Explosion, 0.8f)),
        new("Back", () => Play(TwinkleAnimationController.TwinkleType.Fall, 0.3f)),
        new("To the end", () => Play(TwinkleAnimationController.TwinkleType.Explosion, 1)),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(static ground => ground.Tint = Color.Hex("8ABADA"));
        // Starts fully transparent; the controller receives the group along with the bar and the
        // glitter.
        var group = root.Put<UiGroup>("Bar", static group => group.Opacity = 0);
        group.Rect.Pin(new(0.5f), default, new(root.Rect.Width * 0.7f, 40));
        var progress = group.Object.Add<ProgressBar>();
        glitter = group.Object.Add<TwinkleAnimationController>();
        bar = new(progress, group, glitter);
        Play(TwinkleAnimationController.TwinkleType.Explosion, 0.6f);
    }

    private void Play(TwinkleAnimationController.TwinkleType type, float progress)
    {
        // The type is chosen before playing, so that this run already uses it. Progress is the
        // target as a share of the whole, so 0.8 means 80 percent, not a step of that size.
        glitter.AnimationType = type;
        bar.Play(new(), progress);
    }
}
