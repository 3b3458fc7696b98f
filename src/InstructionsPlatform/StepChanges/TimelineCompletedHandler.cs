using InstructionsPlatform.Moments;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Sets;

namespace InstructionsPlatform.StepChanges;

/// <summary>"Next" on the last step: either there are several ways on, or the path is done.</summary>
public sealed class TimelineCompletedHandler(IChoiceMomentControl? choiceMoment, ChoiceImplementation? choices, IStepNavigationControl stepNavigation, Action? onNoActionNeeded)
{
    public void HandleCompletedTimeline()
    {
        if (choiceMoment is null || choices?.UpcomingChoices is not { } upcoming)
        {
            onNoActionNeeded?.Invoke();
            return;
        }
        stepNavigation.SetPreviousButtonVisibility(true);
        stepNavigation.SetSliderVisibility(false);
        stepNavigation.SetNextButtonVisibility(false);
        choiceMoment.Show(upcoming);
    }
}
