using Engine.Layout;
using Engine.Objects;
using UiTools.TweenSequencer;

namespace App.UI.EllipsisMenu;

/// <summary>Fades a part of the menu in and out, several graphics at once.</summary>
public sealed class AnimatorFade : Component
{
    [field: Designed] public List<AnimatorGraphicFade> AnimatorsFadeIn { get; set; } = [];
    [field: Designed] public List<AnimatorGraphicFade> AnimatorsFadeOut { get; set; } = [];

    public void FadeIn() => AnimatorsFadeIn.ForEach(fade => fade.Play());
    public void FadeOut() => AnimatorsFadeOut.ForEach(fade => fade.Play());

    /// <summary>Finishes the fade at once.</summary>
    public void CleanupFadeIn() => AnimatorsFadeIn.ForEach(fade => fade.Cleanup());

    /// <inheritdoc cref="CleanupFadeIn"/>
    public void CleanupFadeOut() => AnimatorsFadeOut.ForEach(fade => fade.Cleanup());
}

public sealed class AnimatorGraphicFade : Component
{
    [field: Designed] public TweenAnimationController AnimationController { get; set; } = null!;
    [field: Designed] public Element Target { get; set; } = null!;
    [field: Designed] public float StartAlpha { get; set; }
    [field: Designed] public float EndAlpha { get; set; }

    public void Play()
    {
        SetAlpha(StartAlpha);
        AnimationController.Play();
    }

    public void Cleanup()
    {
        AnimationController.Kill(complete: false);
        SetAlpha(EndAlpha);
    }

    private void SetAlpha(float alpha) => Target.Tint = Target.Tint.WithOpacity(alpha);
}
