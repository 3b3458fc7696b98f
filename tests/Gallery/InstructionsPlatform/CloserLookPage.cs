/*
 * Opens a set at its first step with advanced callout data; the states then switch the callout's
 * toggle or turn the camera of the step view.
 */
using Engine.Controls;
using Engine.Objects;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.StepView;

namespace Gallery.InstructionsPlatform;

/// <summary>A step with a window that shows one of its places from another side.</summary>
public sealed class CloserLookPage : StepsPage
{
    public override string Title => "A closer look at a place of the step";
    public override double BestAfter => 8;

    public override IEnumerable<PageState> States =>
    [
        new("Close or open", () => Button.IsOn = !Button.IsOn),
        new("Turn the model", () => Turn(0.15f)),
        new("Turn it away", () => Turn(2)),
        new("Next", Next),
    ];

    /// <summary>
    /// Looked up afresh at each use, and among inactive objects too, so the toggle is found even
    /// while it is hidden.
    /// </summary>
    private Toggle Button => Root.FindBelow<AdvancedCalloutsPresentation>()!.Object.FindBelow<Toggle>(Inactive.Include)!;

    private protected override async Task Begin()
    {
        await Load("81304");
        View!.GoToStep(Timeline!.TimelineData.Steps.First(static step => step.HasAdvCalloutsData).Name!);
    }

    /// <summary>
    /// Gets the step visualizer by a debug request to the view and does nothing if there is none. A
    /// part of 0.15 turns by 15, a part of 2 by 200.
    /// </summary>
    private void Turn(float part) =>
        (View?.HandleDebugRequest(
            new DebugRequestControlActiveInstance
            {
                Type =
                typeof(StepVisualizerControl)
            }) as DebugRequestResponse<IControl> is { Result: IStepVisualizerControl view }
            ? view
            : null)?.RotateCamera(new(part * 100, 0));
}
