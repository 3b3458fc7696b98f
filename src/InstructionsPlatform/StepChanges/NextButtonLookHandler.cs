using InstructionsPlatform.Moments.Choices;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.StepChanges;

/// <summary>Shows an arrow, a tick at the end, or the text of the story.</summary>
public sealed class NextButtonLookHandler(IStepNavigationControl stepNavigation, ChoiceImplementation? storyChoices)
    : INextButtonLookHandler
{
    public void HandleNextButtonLook(TimelineStep? from, TimelineStep to)
    {
        var text = (to as MediaStep)?.StoryItem.Augmentations.OfType<StoryItemAugmentationNavigationButtons>().FirstOrDefault()
            ?.ContinueButtonText;
        var hasText = text is { IsEmpty: false };
        stepNavigation.SetNextButtonLook(to.IsLastInCurrentTimeline && !hasText && storyChoices?.UpcomingChoices is null
            ? NextButtonLook.Complete
            : NextButtonLook.Classic);
        if (hasText) stepNavigation.SetNextButtonText(text!.Text);
    }
}
