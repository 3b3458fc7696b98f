using InstructionsPlatform.StepCameras;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.Timeline;

/// <summary>Additional contents of a timeline besides the steps of the model.</summary>
/// <param name="SkipMedia">Whether the story is left out.</param>
/// <param name="CreateAssemblySteps">Whether the timeline ends with the assembly of the model from its parts.</param>
/// <param name="SecondaryVideoUrl">The film before the assembly.</param>
/// <param name="CanShow">Returns false for steps that the view cannot show; they are left out.</param>
public sealed record TimelineExtras(bool SkipMedia = false, bool CreateAssemblySteps = false, string? SecondaryVideoUrl = null,
    Predicate<NonBiStep>? CanShow = null);

public static class TimelineFactory
{
    /// <summary>
    /// Creates the timeline of one path. The steps are numbered for this timeline; another timeline with the same steps
    /// renumbers them.
    /// </summary>
    public static IInstructionsTimeline CreateInstructionTimeline(SubBuildInfo subBuildInfo, TimelineSelectionFlags flags,
        TimelineData data,
        StepCameraProcessor cameras, TimelineExtras? extras = null)
    {
        TimelineBuilder builder = flags.Type switch
        {
            TimelineType.Modular => new AssemblyTimelineBuilder(data.RootSubBuild, cameras),
            TimelineType.Deep => new DeepTimelineBuilder(subBuildInfo, data.EnrichmentData, extras ?? new(), cameras),
            TimelineType.Swap => new SwapConfigurationTimelineBuilder(subBuildInfo, flags.SwapConfigurationName, cameras),
            _ => new ShallowTimelineBuilder(subBuildInfo, cameras),
        };
        return builder.Build(isShallow: flags.Type != TimelineType.Deep);
    }

    /// <summary>Creates a timeline with a single step that shows the result of the sub-build.</summary>
    public static IInstructionsTimeline CreateEndOnAHighTimeline(SubBuildInfo subBuildInfo, StepCameraProcessor cameras) =>
        new EndOnAHighTimelineBuilder(subBuildInfo, cameras).Build(isShallow: true);
}
