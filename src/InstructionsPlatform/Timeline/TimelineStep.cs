using InstructionsPlatform.Chrome;
using InstructionsPlatform.Sets;

namespace InstructionsPlatform.Timeline;

/// <summary>One stop on the way through a model: a step of the file, or something that comes between two of them.</summary>
public abstract class TimelineStep
{
    public string? Id { get; set; }
    public string? Name { get; set; }

    /// <summary>From 0; of the timeline that shows it at the moment.</summary>
    public int IndexInCurrentTimeline { get; set; }
    public bool IsLastInCurrentTimeline { get; set; }

    /// <summary>The look while this step shows, where it has one of its own.</summary>
    public FranchiseData? StyledThemeOverride { get; set; }

    /// <summary>What the product keeps with the step.</summary>
    public IExperienceData? ExperienceData { get; set; }
}

public interface IExperienceData;

/// <summary>A step that does not show the model.</summary>
public abstract class NonBiStep : TimelineStep;

/// <summary>A film, a picture, a bag to open: something of the story.</summary>
public sealed class MediaStep : NonBiStep
{
    public MediaStep(string name, StoryItemData storyItem) => (Name, StoryItem) = (name, storyItem);

    public StoryItemData StoryItem { get; }
}

/// <summary>Shows all copies when the last one is built.</summary>
public sealed class MultiBuildOverviewStep(SubBuildInfo multiBuild) : NonBiStep
{
    public SubBuildInfo MultiBuild => multiBuild;
}
