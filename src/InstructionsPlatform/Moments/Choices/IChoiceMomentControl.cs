using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Moments.Choices;

/// <summary>Shows the options for continuing after a path, as pictures.</summary>
public interface IChoiceMomentControl : IControl
{
    bool IsVisible { get; }

    void Show(IChoiceData choices);
    void Hide();
}

/// <summary>The builder has chosen one of the options after a path.</summary>
/// <param name="choice">The identifier of the option in the story or the instruction file.</param>
public sealed class ChoiceMomentDecisionEventArgument(string choice) : EventArgument
{
    public string Choice => choice;
}
