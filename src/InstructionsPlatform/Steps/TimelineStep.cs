using InstructionsPlatform.Sets;
using InstructionsPlatform.Themes;

namespace InstructionsPlatform.Steps;

/// <summary>An element of a timeline: a step of the file, or an item between two steps.</summary>
public abstract class TimelineStep
{
    public string? Id { get; set; }
    public string? Name { get; set; }

    /// <summary>The index from 0 in the timeline that is currently shown.</summary>
    public int IndexInCurrentTimeline { get; set; }
    public bool IsLastInCurrentTimeline { get; set; }

    /// <summary>The step's own theme, or null.</summary>
    public FranchiseData? StyledThemeOverride { get; set; }

    /// <summary>Data that the product attaches to the step.</summary>
    public IExperienceData? ExperienceData { get; set; }
}

public interface IExperienceData;

/// <summary>A step that does not show the model.</summary>
public abstract class NonBiStep : TimelineStep;

/// <summary>A step that shows an item of the story: a film, a picture, or a bag to open.</summary>
public sealed class MediaStep : NonBiStep
{
    public MediaStep(string name, StoryItemData storyItem) => (Name, StoryItem) = (name, storyItem);

    public StoryItemData StoryItem { get; }
}

/// <summary>A step that shows all copies of a sub-build after the last one has been built.</summary>
public sealed class MultiBuildOverviewStep(SubBuildInfo multiBuild) : NonBiStep
{
    public SubBuildInfo MultiBuild => multiBuild;
}
