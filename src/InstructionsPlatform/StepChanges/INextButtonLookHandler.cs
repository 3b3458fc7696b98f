using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.StepChanges;

/// <summary>Gives the next button the look or the words that fit the step.</summary>
public interface INextButtonLookHandler
{
    void HandleNextButtonLook(TimelineStep? from, TimelineStep to);
}
