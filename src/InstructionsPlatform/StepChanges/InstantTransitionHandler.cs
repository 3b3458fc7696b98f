namespace InstructionsPlatform.StepChanges;

/// <summary>Shows the step without animation: for going back, for the slider, and for steps that skip transitions.</summary>
public sealed class InstantTransitionHandler(InstructionsTransitionContext context) : DirectTransitionHandler(context)
{
    protected override bool IsInstant => true;

    protected override void Run()
    {
        Tools.ElementOverviewTransitionHandler.HandleEop(ToStep, seamless: true, null);
        Complete();
    }
}

/// <summary>Shows the parts and then the step without a camera movement, for cases in which that would be confusing.</summary>
public sealed class SimpleTransitionWithFullScreenEop(InstructionsTransitionContext context) : DirectTransitionHandler(context)
{
    protected override void Run() => Play(ShowParts, Dissolve);
}

/// <summary>Shows the step directly, even if it contains a comparison for the builder.</summary>
public abstract class DirectTransitionHandler(InstructionsTransitionContext context) : InstructionsTransitionHandler(context)
{
    protected override void OnPostCompleted()
    {
        if (ToStep.HasRightVsWrong)
        {
            Tools.RightVsWrongControl?.Show(ToStep, immediate: true);
            Visualizer.HideBricks(0);
            Visualizer.DisableInput();
        }
        if (ToStep.HasAlignmentValidation)
        {
            Visualizer.HideBricks(0);
            Visualizer.ShowBricks(ToView.ActiveBricks, 0);
            ShowAlignmentCheck();
            Visualizer.DisableInput();
        }
    }

    protected override void End()
    {
        base.End();
        if (ToStep.HasRightVsWrong) Tools.RightVsWrongControl?.Hide();
        if (ToStep.HasAlignmentValidation) Visualizer.HideAlignmentValidation();
        if (ToStep.HasRightVsWrong || ToStep.HasAlignmentValidation) Visualizer.EnableInput();
    }
}
