using InstructionsPlatform.Bricks;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepChanges;

public abstract partial class InstructionsTransitionHandler
{
    private const float CameraAnimationDurationPerUnit = 0.05f, MinCameraAnimationDuration = 0.375f, MaxCameraAnimationDuration = 0.8f;

    protected void MoveCamera(StepCameraData? to, float duration, Action? next = null)
    {
        if (to is null) next?.Invoke();
        else Visualizer.MoveCamera(to, duration, next);
    }

    /// <summary>Lets the old picture dissolve where the next one takes its place at once: no eye can follow a leap of the camera.</summary>
    protected void Dissolve(Action next)
    {
        if (context.FromStep is not null) Tools.Dissolve(); // the first step appears out of the loading screen
        next();
    }

    protected void FocusCamera(StepCameraData? to, float duration, Action next)
    {
        if (to is null) next();
        else Visualizer.FocusCamera(to, duration, next);
    }

    /// <summary>Returns the duration in seconds. It grows with the distance up to a limit.</summary>
    protected float CameraDurationTo(StepCameraData? to) => to is null ? 0
        : Math.Clamp(Visualizer.GetCameraDistance(to) * CameraAnimationDurationPerUnit, MinCameraAnimationDuration,
            MaxCameraAnimationDuration);

    protected void SlideOutUI()
    {
        foreach (var control in Tools.HideableControls) control.Hide();
    }

    protected void SlideInUI()
    {
        foreach (var control in Tools.HideableControls) control.Show();
    }

    /// <summary>Shows the step's parts and continues when the builder has seen them. The builder can also go on earlier.</summary>
    protected void ShowParts(Action next)
    {
        Tools.StepNavigation.SetSliderIndex(ToStep.IndexInCurrentTimeline);
        if (LocksInput) Tools.InputLocker.Unlock();
        SlideInUI();
        Tools.ElementOverviewTransitionHandler.HandleEop(ToStep, seamless: false, next);
    }

    protected Phase FadeIn(IEnumerable<SceneBrick> bricks, float duration) => next => Visualizer.ShowBricks([.. bricks], duration, next);
    protected Phase FadeOut(IEnumerable<SceneBrick> bricks, float duration) => next => Visualizer.HideBricks([.. bricks], duration, next);

    /// <summary>Fades out the ghosts of the previous step.</summary>
    protected Phase FadeOutGhosts(float duration) => next =>
    {
        if (VisibilityManager.HasGhostedBricks && FromStep is { } from)
            Visualizer.HideGhostBricks(from.CurrentView.GhostableBricks, duration, next);
        else next();
    };
}
