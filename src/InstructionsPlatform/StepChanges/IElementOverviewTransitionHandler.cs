using InstructionsPlatform.Steps;

namespace InstructionsPlatform.StepChanges;

/// <summary>Shows the step's parts in the parts panel during the transition into the step.</summary>
public interface IElementOverviewTransitionHandler
{
    /// <param name="seamless">Whether the panel keeps its state.</param>
    /// <param name="onFullscreenClosed">
    /// Called when the builder has seen the parts: at once, or when the panel no longer fills the screen.
    /// </param>
    void HandleEop(BiStep biStep, bool seamless, Action? onFullscreenClosed);
}
