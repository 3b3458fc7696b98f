using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.Moments.Swap;

/// <summary>The models that can be made of the same bricks, to choose from before one of them is built.</summary>
public interface ISwapSelectorControl : IControl
{
    void Show(Action? onComplete = null);

    /// <summary>All bricks stand as they were found.</summary>
    void Hide(Action? onComplete = null);
}

/// <param name="SwapData">Its owner ends it, after the selector.</param>
public sealed record CreateSwapSelectorOptions(TimelineContext SwapData, FranchiseData CurrentFranchiseData)
{
    /// <summary>The one that was chosen before; else the first.</summary>
    public string? SelectedConfigurationName { get; init; }
}

public sealed class ExitSwapSelectorEventArgument : EventArgument;

/// <summary>The bricks are on their way to another model.</summary>
public sealed class SwapConfigPreviewSelectedEventArgument : EventArgument
{
    public required string SwapConfigurationName { get; init; }
}

/// <summary>This one is to be built.</summary>
public sealed class SwapConfigSelectedEventArgument : EventArgument
{
    public required TimelineStep SelectedSwapConfig { get; init; }
}
