using InstructionsPlatform.Agents;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.Callouts;

/// <summary>Shows where bricks must click together.</summary>
public interface IClickIconControl : IControl
{
    void ShowClickIcon(IReadOnlyList<ClickConnection> clickConnections);
    void Hide();
}
