namespace InstructionsPlatform.StepChanges;

/// <summary>Lets the model go, and then another path begin.</summary>
/// <param name="openCallback">Opens it.</param>
public sealed class ChangeTimelineTransition(InstructionsTransitionContext context, Action? openCallback) : InstructionsTransitionHandler(context)
{
    private const float FadeOutDuration = 0.8f;

    protected override bool IsInterlude => true;

    protected override void Run()
    {
        Tools.ExplosionsManager.SetArrowsVisibility(false);
        SlideOutUI();
        Play(FadeOut(FromStep?.CurrentView.ActiveBricks ?? [], FadeOutDuration));
    }

    /// <summary>The step itself is never shown.</summary>
    protected override void Finish()
    {
        Release();
        openCallback?.Invoke();
    }
}
