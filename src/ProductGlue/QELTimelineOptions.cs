using InstructionsPlatform.Themes;
using InstructionsPlatform.TimelineView;

namespace ProductGlue;

/// <summary>The timeline options together with the builder's last position.</summary>
public sealed record QELTimelineOptions : TimelineOptions
{
    /// <summary>The index in the path's timeline; 0 or less starts from the beginning.</summary>
    public int StartingStepIndex { get; init; }

    /// <summary>The number of steps that the path had then: another version of the set may have more or fewer.</summary>
    public int StepCountThen { get; init; }

    /// <summary>−1 if there is none.</summary>
    public int BookmarkIndex { get; init; } = -1;

    /// <summary>The list of the stored progress itself: bags that are opened in the view are added to it.</summary>
    public required List<int> OpenedBags { get; init; }
    public required FranchiseData FranchiseData { get; init; }
}
