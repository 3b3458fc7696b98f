using Engine.Objects;
using UiTools.TweenSequencer;

namespace App.UI.Navigation;

/// <summary>Dims the background of a screen that does so with its own animation.</summary>
public sealed class BackgroundDarkenController : Component
{
    [field: Designed] public TweenAnimationController? DarkenTween { get; set; }
    [field: Designed] public TweenAnimationController? LightenTween { get; set; }

    public void DarkenBackground() => DarkenTween?.Play();
    public void LightenBackground() => LightenTween?.Play();
}
