
namespace InstructionsPlatform.StepChanges;

/// <summary>The builder shall hold the real model beside the one on the screen.</summary>
public sealed class AlignmentValidationTransition(InstructionsTransitionContext context) : InstructionsTransitionHandler(context)
{
    private float cameraDuration;

    protected override void Run()
    {
        cameraDuration = CameraDurationTo(ToView.CameraData); // before the camera is there
        Complete();
        Tools.ElementOverviewControl.Hide();
    }

    /// <summary>The step stands at once; its camera arrives a little later, and nobody goes on before that.</summary>
    protected override void OnPostCompleted()
    {
        Visualizer.DisableInput();
        Visualizer.HideBricks(0);
        Visualizer.ShowBricks(ToView.ActiveBricks, 0);
        Tools.StepNavigation.DisableInput();
        Play(MoveCameraFromStep, _ =>
        {
            Tools.StepNavigation.EnableInput();
            ShowAlignmentCheck();
        });
    }

    protected override void End()
    {
        base.End();
        Visualizer.HideAlignmentValidation();
        Tools.InputLocker.Unlock();
    }

    private void MoveCameraFromStep(Action next)
    {
        if (FromStep?.CurrentView.CameraData is { } from && ToView.CameraData is { } to) Visualizer.MoveCamera(from, to, cameraDuration, next);
        else next();
    }
}

/// <summary>Two pictures take the place of the model: how to build it, and how not to.</summary>
public sealed class RightVsWrongTransition(InstructionsTransitionContext context) : InstructionsTransitionHandler(context)
{
    private const float FadeDuration = 1;

    protected override void Run()
    {
        Tools.StepNavigation.SetSliderIndex(ToStep.IndexInCurrentTimeline);
        Tools.ElementOverviewTransitionHandler.HandleEop(ToStep, seamless: false, null);
        Play(FadeOutGhosts(FadeDuration), FadeOut(FromStep?.CurrentView.ActiveBricks ?? [], FadeDuration), ShowPictures);
    }

    protected override void OnPostCompleted()
    {
        Visualizer.DisableInput();
        Visualizer.HideBricks(0);
    }

    protected override void End()
    {
        base.End();
        Visualizer.EnableInput();
        Tools.RightVsWrongControl?.Hide();
    }

    private void ShowPictures(Action next)
    {
        Visualizer.HideBricks(0);
        if (Tools.RightVsWrongControl is { } control) control.Show(ToStep, immediate: false, next);
        else next();
    }
}
