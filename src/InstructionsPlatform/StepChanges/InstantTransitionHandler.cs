namespace InstructionsPlatform.StepChanges;

/// <summary>Everything at once: for going back, for the slider, and for steps that want no transition.</summary>
public sealed class InstantTransitionHandler(InstructionsTransitionContext context) : DirectTransitionHandler(context)
{
    protected override bool IsInstant => true;

    protected override void Run()
    {
        Tools.ElementOverviewTransitionHandler.HandleEop(ToStep, seamless: true, null);
        Complete();
    }
}

/// <summary>First the parts, then the step, without a way between them: where a moving camera would only confuse.</summary>
public sealed class SimpleTransitionWithFullScreenEop(InstructionsTransitionContext context) : DirectTransitionHandler(context)
{
    protected override void Run() => Play(ShowParts);
}

/// <summary>Leads straight into the step, also where the step asks the builder to compare.</summary>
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
