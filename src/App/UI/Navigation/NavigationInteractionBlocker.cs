using System.Collections;
using System.Numerics;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace App.UI.Navigation;

/// <summary>Dims the layers below an overlay or a popup, and blocks touches there.</summary>
public sealed class NavigationInteractionBlocker : Component
{
    private UiGroup group = null!;
    private Routine? fade;

    /// <summary>Change of the opacity per frame.</summary>
    [field: Designed] public float FadeSpeed { get; set; } = 0.1f;

    public void Setup()
    {
        group = Object.GetOrAdd<UiGroup>();
        Rect.ExtraSize = Vector2.Zero;
        (group.Opacity, group.CatchesTouches) = (0, false);
    }

    public void Show() => Start(FadeIn());
    public void Hide() => Start(FadeOut());

    private void Start(IEnumerator steps)
    {
        fade?.Stop();
        fade = Run(steps);
    }

    private IEnumerator FadeIn()
    {
        group.CatchesTouches = true;
        while (group.Opacity < 1)
        {
            group.Opacity += FadeSpeed;
            yield return null;
        }
    }

    private IEnumerator FadeOut()
    {
        yield return null;
        while (group.Opacity > 0)
        {
            group.Opacity -= FadeSpeed;
            yield return null;
        }
        group.CatchesTouches = false;
    }
}
