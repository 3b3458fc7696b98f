using InstructionsPlatform.Agents;
using InstructionsPlatform.Steps;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Callouts;

/// <summary>Shows where bricks must click together.</summary>
public interface IClickIconControl : IControl
{
    void ShowClickIcon(IReadOnlyList<ClickConnection> clickConnections);
    void Hide();
}

/// <param name="Camera">The one that shows the step.</param>
public sealed record ClickIconOptions(ZRPCamera Camera);
