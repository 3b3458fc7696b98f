using InstructionsPlatform.StepCameras;

namespace InstructionsPlatform.Timeline;

/// <summary>What a timeline has besides the steps of the model.</summary>
/// <param name="SkipMedia">Nothing of the story.</param>
/// <param name="CreateAssemblySteps">At the end the parts of the model come together once more.</param>
/// <param name="SecondaryVideoUrl">A film before that.</param>
/// <param name="CanShow">Leaves out what the view has nothing for.</param>
public sealed record TimelineExtras(bool SkipMedia = false, bool CreateAssemblySteps = false, string? SecondaryVideoUrl = null, Predicate<NonBiStep>? CanShow = null);

public static class TimelineFactory
{
    /// <summary>
    /// The steps of one path. They are numbered for this timeline: another one over the same steps takes the numbers over.
    /// </summary>
    public static IInstructionsTimeline CreateInstructionTimeline(SubBuildInfo subBuildInfo, TimelineSelectionFlags flags, TimelineData data,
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

    /// <summary>One step that shows what the sub-build has added to the model.</summary>
    public static IInstructionsTimeline CreateEndOnAHighTimeline(SubBuildInfo subBuildInfo, StepCameraProcessor cameras) =>
        new EndOnAHighTimelineBuilder(subBuildInfo, cameras).Build(isShallow: true);
}
