using Engine.Motion;
using InstructionsPlatform.Bricks;
using ModelToolkit.Model;
using ModelToolkit.Rendering;
using static ModelToolkit.Model.SceneBrickVisibility;

namespace InstructionsPlatform.StepView;

// Fades bricks in and out. Fading bricks are drawn as ghosts, which share one opacity, so that only one fade can run at a time.
// A later command for a brick replaces an earlier one.
public sealed partial class StepVisualizerPresentation
{
    private readonly HashSet<SceneBrick> shouldShowBricks = [], fading = [];

    private Effect Fade => field ??= new(this);
    private Effect SilhouetteFade => field ??= new(this);

    public void ShowBricks(IReadOnlyCollection<SceneBrick> bricks, float duration, Action? onComplete)
    {
        shouldShowBricks.UnionWith(bricks);
        ChangeBricks(bricks, Visible, 1, duration, onComplete);
    }

    public void HideBricks(IReadOnlyCollection<SceneBrick> bricks, float duration, Action? onComplete)
    {
        shouldShowBricks.ExceptWith(bricks);
        ChangeBricks(bricks, Hidden, 0, duration, onComplete);
    }

    public void GhostBricks(IReadOnlyCollection<SceneBrick> bricks, float duration, Action? onComplete) =>
        ChangeBricks(bricks, Ghosted, RenderConstants.DEFAULT_GHOST_ALPHA, duration, onComplete);

    /// <summary>Changes the opacity of all silhouettes. Only without a duration the bricks become silhouettes, too.</summary>
    public void ApplySilhouette(IReadOnlyCollection<SceneBrick> bricks, float targetOpacity, float duration, Action? onComplete)
    {
        SilhouetteFade.Stop();
        if (duration > 0 && bricks.Count > 0)
        {
            SilhouetteFade.Run(Tween.To(() => Camera.SilhouetteAlpha, value => Camera.SilhouetteAlpha = value, targetOpacity, duration)
                .With(Ease.Linear), onComplete);
            return;
        }
        TakeFromFade(bricks);
        VisibilityManager.SetVisibility(bricks, Silhouette);
        Camera.SilhouetteAlpha = targetOpacity;
        onComplete?.Invoke();
    }

    private void ChangeBricks(IReadOnlyCollection<SceneBrick> bricks, SceneBrickVisibility end, float endAlpha, float duration,
        Action? onComplete)
    {
        var ghostAlpha = Camera.GhostAlpha; // read before another fade is completed and changes it
        TakeFromFade(bricks);
        SceneBrick[] changing = [.. bricks.Where(brick => brick.Visibility != end)];
        if (duration <= 0 || changing.Length == 0)
        {
            VisibilityManager.SetVisibility(changing, end);
            onComplete?.Invoke();
            return;
        }

        Fade.Finish();
        fading.UnionWith(changing);
        var startAlpha = AlphaOf(changing, ghostAlpha, end);
        (Camera.GhostAlpha, Camera.AreGhostsFading) = (startAlpha, true);
        VisibilityManager.SetVisibility(changing, Ghosted);
        Fade.Run(Tween.Over(duration, part => Camera.GhostAlpha = float.Lerp(startAlpha, endAlpha, part)).With(Ease.Linear)
            .WhenCompleted(() =>
            {
                VisibilityManager.SetVisibility(fading, end);
                fading.Clear();
                // for bricks that remain ghosts
                (Camera.GhostAlpha, Camera.AreGhostsFading) = (RenderConstants.DEFAULT_GHOST_ALPHA, false);
            }), onComplete);
    }

    /// <summary>Returns the opacity at which the fade starts: the present one if all bricks have the same.</summary>
    private static float AlphaOf(SceneBrick[] bricks, float ghostAlpha, SceneBrickVisibility end)
    {
        if (bricks.All(static brick => brick.IsGhosted)) return ghostAlpha;
        return end == Hidden || bricks.All(static brick => brick.IsVisible) ? 1 : 0;
    }

    /// <summary>Removes bricks from the running fade because a new command applies to them. If no bricks are left, the fade ends.</summary>
    private void TakeFromFade(IReadOnlyCollection<SceneBrick> bricks)
    {
        while (fading.Overlaps(bricks))
        {
            fading.ExceptWith(bricks);
            if (fading.Count == 0) Fade.Finish();
        }
    }
}
