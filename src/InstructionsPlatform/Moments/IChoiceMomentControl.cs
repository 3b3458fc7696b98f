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
