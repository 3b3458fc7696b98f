/*
 * Lists every step of the sub-build in building order, then adds overviews of repeated sub-builds,
 * a closing step, the story's items and the optional assembly steps. The order matters, because
 * each addition works on the list as the previous one left it. The base class numbers the steps
 * afterwards and then has the last camera computed.
 */
using InstructionsPlatform.Sets;
using InstructionsPlatform.StepCameras;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.Timeline;

/// <summary>
/// Builds the complete timeline: sub-builds come before the steps that need them, and the story is inserted between the steps.
/// </summary>
internal sealed class DeepTimelineBuilder(SubBuildInfo subBuild, EnrichmentDataModel? enrichment, TimelineExtras extras,
    StepCameraProcessor cameras)
    : TimelineBuilder(subBuild, cameras)
{
    protected override void SetTimeline() => Steps.AddRange(TimelineDataUtils.GetAllSteps(SubBuild));

    protected override void AddCustomSteps()
    {
        // Must come first: it casts every entry to QbxfStep, which fails once other kinds of step
        // are in the list.
        AddOverviews();
        if (Steps.OfType<BiStep>().LastOrDefault() is { } last && TimelineDataUtils.SubBuildIsPath(last.Parent)
            && BringsAnything(last, last.MainView))
            Steps.Add(Closing(last.MainView, last.Parent));
        // Weaving follows the closing step, since a range that ends just before a CustomBiStep
        // takes it along.
        if (!extras.SkipMedia && enrichment?.Paths.Find(path => path.Name == SubBuild.Name) is { } story)
            StoryWeaver.Weave(Steps, story.Story);
        Steps.RemoveAll(step => step is BiStep { MiscData.ShouldIgnoreStep: true }
            || step is NonBiStep moment && extras.CanShow?.Invoke(moment) == false);
        if (!extras.CreateAssemblySteps) return;
        if (extras.SecondaryVideoUrl is { } film)
            Steps.Add(new MediaStep("pathEndVideo", new VideoMediaData { Url = film, Windowed = true }));
        // Added after weaving and filtering, so neither can drop these steps.
        Steps.AddRange(AssemblyTimelineBuilder.StepsFor(SubBuild));
    }

    protected override void RecomputeLastStepCameraData()
    {
        if (Steps.LastOrDefault() is CustomBiStep last) FrameAnew(last);
    }

    /// <summary>Adds a step that shows all copies of a sub-build after the last copy.</summary>
    private void AddOverviews()
    {
        // Runs backwards, so an insertion does not shift the pairs still to be visited.
        for (var at = Steps.Count - 1; at > 0; at--)
        {
            var (before, after) = ((QbxfStep)Steps[at - 1], (QbxfStep)Steps[at]);
            var (left, entered) = (before.FindParentMultiBuild(), after.FindParentMultiBuild());
            // With two copies, leaving index 0 adds nothing; leaving index 1 does, unless the next
            // step lies in a copy nested directly in it.
            if (left is not { IsLastCopy: true } || left == entered || left == entered?.Parent?.Parent) continue;
            Steps.Insert(at, new MultiBuildOverviewStep(before.Parent!) { Name = before.Name + "_MBO" });
        }
    }
}
