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
        stepNavigation.Take(new() { Slider = true, Next = true }); // "back" closes the choice, and the view takes the bar back
        choiceMoment.Show(upcoming);
    }
}
