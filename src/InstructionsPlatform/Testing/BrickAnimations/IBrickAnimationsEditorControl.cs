using Engine.ThreeD;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.Testing.BrickAnimations;

/// <summary>Lets makers of instructions say from where each brick of a step comes, how far, and in which order.</summary>
public interface IBrickAnimationsEditorControl : IControl
{
    void SetContent(BiStep? biStep);
    void Show();
    void Hide();
    void Toggle();
}

/// <param name="Camera">Of the 3D picture, to number the bricks in it.</param>
public sealed record BrickAnimationsEditorOption(IImageService ImageService, Camera Camera);

/// <summary>The step's bricks are to fly in again.</summary>
public sealed class RefreshButtonTappedEvent : EventArgument;

public sealed class SaveMiscDataEventArgument : EventArgument;

internal sealed class BrickAnimationsEditorAgent() : Agent<IBrickAnimationsEditorControl, BrickAnimationsEditorOption>(static (made, options) =>
    new BrickAnimationsEditorControl(made.Presentation<BrickAnimationsEditorPresentation>(useNaturalScale: true), new(options), made.Parent));
