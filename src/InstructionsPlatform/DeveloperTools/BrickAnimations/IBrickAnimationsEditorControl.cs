using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.DeveloperTools.BrickAnimations;

/// <summary>Lets makers of instructions edit the direction, the distance and the order in which the bricks of a step fly in.</summary>
public interface IBrickAnimationsEditorControl : IControl
{
    void SetContent(BiStep? biStep);
    void Show();
    void Hide();
    void Toggle();
}

/// <param name="Camera">The camera of the 3D view, for placing the numbers at the bricks.</param>
public sealed record BrickAnimationsEditorOption(IImageService ImageService, Camera Camera);

/// <summary>The animation of the step's bricks is to be played again.</summary>
public sealed class RefreshButtonTappedEvent : EventArgument;

public sealed class SaveMiscDataEventArgument : EventArgument;

internal sealed class BrickAnimationsEditorAgent()
    : Agent<IBrickAnimationsEditorControl, BrickAnimationsEditorOption>(static (made, options) =>
    new BrickAnimationsEditorControl(made.Presentation<BrickAnimationsEditorPresentation>(useNaturalScale: true), new(options),
        made.Parent));
