using InstructionsPlatform.Steps;

namespace InstructionsPlatform.StepChanges;

/// <summary>Sets the icon or the text of the next button for a step.</summary>
public interface INextButtonLookHandler
{
    void HandleNextButtonLook(TimelineStep? from, TimelineStep to);
}
