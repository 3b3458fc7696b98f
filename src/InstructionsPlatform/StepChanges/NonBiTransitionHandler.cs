using InstructionsPlatform.Steps;

namespace InstructionsPlatform.StepChanges;

/// <summary>The data for a change to a step that does not show the model.</summary>
/// <param name="FromStep">Null for the first step.</param>
public sealed record NonBiTransitionContext(TransitionTools Tools, TimelineStep? FromStep, NonBiStep ToStep);

/// <summary>
/// Clears the view for a step that does not show the model. Steps without a transition of their own show only the navigation
/// buttons.
/// </summary>
public class NonBiTransitionHandler(NonBiTransitionContext context) : TransitionHandler(context.Tools)
{
    protected NonBiTransitionContext Context => context;

    protected override void Open()
    {
        Tools.TopPanelControl?.ShowImmediate();
        Tools.StepNavigation.ShowImmediate();
        Tools.StepNavigation.SetPreviousButtonVisibility(true);
        Tools.StepNavigation.SetSliderVisibility(false);
        Tools.StepNavigation.SetNextButtonVisibility(true);
        Tools.StepNavigation.SetSliderIndex(context.ToStep.IndexInCurrentTimeline);
        if (context.ToStep is not MultiBuildOverviewStep) Tools.MultiBuildPreviewControl?.HideImmediate();
        ApplyTheme(context.ToStep);
    }

    protected override void Run() => Complete();

    protected override void Finish()
    {
        Tools.NextButtonLookHandler.HandleNextButtonLook(context.FromStep, context.ToStep);
        Tools.StepVisualizer.HideBricks(0);
        Tools.StepVisualizer.DisableInput(); // there is nothing to turn
    }

    protected override void End()
    {
        Tools.StepVisualizer.EnableInput();
        Tools.AugmentationsControl?.Hide();
    }
}
