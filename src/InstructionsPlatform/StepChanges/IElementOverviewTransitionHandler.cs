using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.StepChanges;

/// <summary>Shows the step's parts on their panel, as a part of the way into the step.</summary>
public interface IElementOverviewTransitionHandler
{
    /// <param name="seamless">Without a change of the panel's state.</param>
    /// <param name="onFullscreenClosed">The parts have been seen: at once, or when the panel leaves the whole screen.</param>
    void HandleEop(BiStep biStep, bool seamless, Action? onFullscreenClosed);
}
