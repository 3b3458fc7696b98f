namespace InstructionsPlatform.StepChanges;

/// <summary>Leads to a step in which the builder compares the real model with the one on the screen.</summary>
public sealed class AlignmentValidationTransition(InstructionsTransitionContext context) : InstructionsTransitionHandler(context)
{
    private float cameraDuration;

    protected override void Run()
    {
        cameraDuration = CameraDurationTo(ToView.CameraData); // must be computed before the camera moves
        Complete();
        Tools.ElementOverviewControl.Hide();
    }

    /// <summary>Shows the step at once and moves the camera afterwards. The navigation is disabled until it has arrived.</summary>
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
        if (FromStep?.CurrentView.CameraData is { } from && ToView.CameraData is { } to)
            Visualizer.MoveCamera(from, to, cameraDuration, next);
        else next();
    }
}

/// <summary>Replaces the model by two pictures that show the right and the wrong way to build it.</summary>
public sealed class RightVsWrongTransition(InstructionsTransitionContext context) : InstructionsTransitionHandler(context)
{
    private const float FadeDuration = 1;

    protected override void Run()
    {
        Tools.StepNavigation.SetSliderIndex(ToStep.IndexInCurrentTimeline);
        // Input is locked until both pictures are there, so the buttons must not look as if they could be pressed.
        Tools.StepNavigation.SetNextButtonEnabled(false);
        Tools.StepNavigation.SetPreviousButtonEnabled(false);
        Tools.ElementOverviewTransitionHandler.HandleEop(ToStep, seamless: false, null);
        Play(FadeOutGhosts(FadeDuration), FadeOut(FromStep?.CurrentView.ActiveBricks ?? [], FadeDuration), ShowPictures);
    }

    protected override void OnPostCompleted()
    {
        Tools.StepNavigation.SetNextButtonEnabled(true); // the slider's new index has already enabled the other one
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
