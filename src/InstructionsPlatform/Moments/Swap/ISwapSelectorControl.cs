using InstructionsPlatform.Agents;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.Moments.Swap;

/// <summary>Lets the builder choose one of several models that can be built of the same bricks.</summary>
public interface ISwapSelectorControl : IControl
{
    void Show(Action? onComplete = null);

    /// <summary>Hides the selector and puts all bricks back where they were.</summary>
    void Hide(Action? onComplete = null);
}

/// <param name="SwapData">The context of the models. Its owner disposes it after the selector.</param>
public sealed record CreateSwapSelectorOptions(TimelineContext SwapData, FranchiseData CurrentFranchiseData)
{
    /// <summary>The model that was chosen before; if it is null, the first one is selected.</summary>
    public string? SelectedConfigurationName { get; init; }
}

public sealed class ExitSwapSelectorEventArgument : EventArgument;

/// <summary>The selector shows another model, and the bricks move to it.</summary>
public sealed class SwapConfigPreviewSelectedEventArgument : EventArgument
{
    public required string SwapConfigurationName { get; init; }
}

/// <summary>The builder has chosen the model to build.</summary>
public sealed class SwapConfigSelectedEventArgument : EventArgument
{
    public required TimelineStep SelectedSwapConfig { get; init; }
}
