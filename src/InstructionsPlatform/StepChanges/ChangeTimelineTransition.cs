namespace InstructionsPlatform.StepChanges;

/// <summary>Fades the model out and then opens another path.</summary>
/// <param name="openCallback">Opens the other path.</param>
public sealed class ChangeTimelineTransition(InstructionsTransitionContext context, Action? openCallback)
    : InstructionsTransitionHandler(context)
{
    private const float FadeOutDuration = 0.8f;

    protected override bool IsInterlude => true;

    protected override void Run()
    {
        Tools.ExplosionsManager.SetArrowsVisibility(false);
        SlideOutUI();
        Play(FadeOut(FromStep?.CurrentView.ActiveBricks ?? [], FadeOutDuration));
    }

    /// <summary>Shows nothing, because the step itself is never visible.</summary>
    protected override void Finish()
    {
        Release();
        openCallback?.Invoke();
    }
}
