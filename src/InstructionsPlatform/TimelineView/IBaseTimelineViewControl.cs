using Engine.Layout;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome;
using InstructionsPlatform.Experience;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.TimelineView;

/// <summary>The whole view of a path's instructions. It stands on its first step when it is made.</summary>
public interface IBaseTimelineViewControl : IControl
{
    /// <param name="stepName">Or the step's number.</param>
    void GoToStep(string stepName);
    void OpenTimeline(IInstructionsTimeline timeline);
}

/// <summary>What the view shows.</summary>
public record TimelineOptions
{
    public required ZorvAppSettings AppSettings { get; init; }
    public required FranchiseManager FranchiseManager { get; init; }
    public required SkuInfo SkuInfo { get; init; }

    /// <summary>The one of the set that the path belongs to.</summary>
    public SubModelInfo? SubModel { get; init; }
    public required TimelineSelectionFlags TimelineSelectionFlags { get; init; }

    /// <summary>Its owner ends it after the view.</summary>
    public required TimelineContext TimelineContext { get; init; }

    /// <summary>None where nothing is to be chosen.</summary>
    public ChoiceImplementation? Choices { get; init; }

    /// <summary>Another path has led here: "back" on the first step leads there again.</summary>
    public bool HasPathBefore { get; init; }
    public TimelineAbTestingFlags AbTestingFlags { get; init; } = new();

    /// <summary>Of what covers the whole screen, whatever a unit is there.</summary>
    public UiRect? ExperienceOldScaleRootCanvas { get; init; }

    /// <summary>Without films and pictures.</summary>
    public bool SkipMedia { get; init; }
}

/// <summary>The last step has been left by "next".</summary>
public sealed class PathCompleteEventArgument : EventArgument;

/// <summary>"Back" on the first step.</summary>
public sealed class PreviousPathEventArgument : EventArgument;

/// <summary>The builder wants to stop.</summary>
public sealed class ExitTimelineEventArgument : EventArgument;
