using InstructionsPlatform.Agents;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.PartsPanel;

/// <summary>The numbers of the bags from which the step's parts come.</summary>
public interface IBadgesWidgetControl : IControl
{
    void SetBiBadges(BiStep biStep, bool animate);
    bool IsEmpty();
    void SetBags(IReadOnlyList<int> bags, bool showLooseBricksBadge, bool animate);
    void SetMaxWidth(float width);
}
