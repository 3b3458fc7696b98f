using InstructionsPlatform.Agents;
using InstructionsPlatform.Sets;

namespace InstructionsPlatform.Moments;

/// <summary>Several ways on, as pictures.</summary>
public interface IChoiceMomentControl : IControl
{
    bool IsVisible { get; }

    void Show(IChoiceData choices);
    void Hide();
}

/// <summary>The builder has chosen how to go on.</summary>
/// <param name="choice">As the story or the instruction file names it.</param>
public sealed class ChoiceMomentDecisionEventArgument(string choice) : EventArgument
{
    public string Choice => choice;
}
