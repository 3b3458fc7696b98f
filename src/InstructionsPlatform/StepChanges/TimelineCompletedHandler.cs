using InstructionsPlatform.Moments.Choices;
using InstructionsPlatform.Navigation;

namespace InstructionsPlatform.StepChanges;

/// <summary>Handles the next button on the last step: it shows the choice after the path, or reports that the path is finished.</summary>
public sealed class TimelineCompletedHandler(IChoiceMomentControl? choiceMoment, ChoiceImplementation? choices,
    IStepNavigationControl stepNavigation, Action? onNoActionNeeded)
{
    public void HandleCompletedTimeline()
    {
        if (choiceMoment is null || choices?.UpcomingChoices is not { } upcoming)
        {
            onNoActionNeeded?.Invoke();
            return;
        }
        stepNavigation.Take(new() { Slider = true, Next = true }); // the previous button closes the choice, and the view restores the bar
        choiceMoment.Show(upcoming);
    }
}
