using InstructionsPlatform.Chrome;
using InstructionsPlatform.TimelineView;

namespace ProductGlue;

/// <summary>Also where the builder has stopped the last time.</summary>
public sealed record QELTimelineOptions : TimelineOptions
{
    /// <summary>In the path's timeline; 0 or less begins anew.</summary>
    public int StartingStepIndex { get; init; }

    /// <summary>−1 for none.</summary>
    public int BookmarkIndex { get; init; } = -1;

    /// <summary>The progress's own list: bags opened in the view are added to it.</summary>
    public required List<int> OpenedBags { get; init; }
    public required FranchiseData FranchiseData { get; init; }
}
