using Engine.Layout;
using Engine.Objects;
using UiTools.TweenSequencer;

namespace App.UI.Decorations;

/// <summary>One sprinkle that flies off along its own x axis and fades.</summary>
public sealed class SprinkleAnimation : Component
{
    [field: Designed] public TweenAnimationController SprinkleTweenAnimationController { get; set; } = null!;
    [field: Designed] public UiRect Anchor { get; set; } = null!;
    [field: Designed] public Element Image { get; set; } = null!;

    public bool IsPlaying => SprinkleTweenAnimationController.IsPlaying;

    public void Play() => SprinkleTweenAnimationController.Play();

    public void Reset()
    {
        Anchor.LocalPosition = Anchor.LocalPosition with { X = 0 };
        Image.Tint = Image.Tint.WithOpacity(1);
    }

    protected override void Disabled() => SprinkleTweenAnimationController.Rewind();
}
