using InstructionsPlatform.Agents;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.PartsPanel;

/// <summary>Shows the numbers of the bags that contain the step's parts.</summary>
public interface IBadgesWidgetControl : IControl
{
    void SetBiBadges(BiStep biStep, bool animate);
    bool IsEmpty();
    void SetBags(IReadOnlyList<int> bags, bool showLooseBricksBadge, bool animate);
    void SetMaxWidth(float width);
}
