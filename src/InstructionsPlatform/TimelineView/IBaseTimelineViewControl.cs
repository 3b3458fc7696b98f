using Engine.Objects;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Moments.Choices;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.TimelineView;

/// <summary>The complete view of a path's instructions. It shows its first step as soon as it is created.</summary>
public interface IBaseTimelineViewControl : IControl
{
    /// <param name="stepName">The name or the number of the step.</param>
    void GoToStep(string stepName);
    void OpenTimeline(IInstructionsTimeline timeline);
}

/// <summary>Options of the instruction view.</summary>
public record TimelineOptions
{
    public required ZorvAppSettings AppSettings { get; init; }
    public required FranchiseManager FranchiseManager { get; init; }
    public required SkuInfo SkuInfo { get; init; }

    /// <summary>The sub-model of the set that contains the path.</summary>
    public SubModelInfo? SubModel { get; init; }
    public required TimelineSelectionFlags TimelineSelectionFlags { get; init; }

    /// <summary>The timeline context. Its owner disposes it after the view.</summary>
    public required TimelineContext TimelineContext { get; init; }

    /// <summary>Null if there is nothing to choose.</summary>
    public ChoiceImplementation? Choices { get; init; }

    /// <summary>Whether there is a previous path, to which the previous button leads from the first step.</summary>
    public bool HasPathBefore { get; init; }
    public TimelineAbTestingFlags AbTestingFlags { get; init; } = new();

    /// <summary>The canvas for elements that cover the whole screen; its units differ from those of the view.</summary>
    public UiRect? ExperienceOldScaleRootCanvas { get; init; }

    /// <summary>Whether films and pictures are left out.</summary>
    public bool SkipMedia { get; init; }
}

/// <summary>The builder has pressed the next button on the last step.</summary>
public sealed class PathCompleteEventArgument : EventArgument;

/// <summary>The builder has pressed the previous button on the first step.</summary>
public sealed class PreviousPathEventArgument : EventArgument;

/// <summary>The builder has closed the instructions.</summary>
public sealed class ExitTimelineEventArgument : EventArgument;
