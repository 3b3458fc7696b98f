/*
 * Takes the sub-build's own steps and, if the last one adds bricks, sub-builds or arrows, appends
 * a step that shows the result. The camera of the final model step is then computed again, whether
 * or not a step was appended.
 */
using InstructionsPlatform.StepCameras;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.Timeline;

/// <summary>Builds the steps of one sub-build without those of the sub-builds inside it.</summary>
internal sealed class ShallowTimelineBuilder(SubBuildInfo subBuild, StepCameraProcessor cameras) : TimelineBuilder(subBuild, cameras)
{
    protected override void SetTimeline() => Steps.AddRange(SubBuild.Steps);

    protected override void AddCustomSteps()
    {
        if (SubBuild.LastBiStep is not { } last || !BringsAnything(last, last.CurrentView)) return;
        // The innermost copy can also lie further out; then the sub-build itself is not repeated
        // and gets a plain closing step.
        if (last.FindParentMultiBuild() is { IsLastCopy: true } copy && copy == last.Parent)
        {
            Steps.Add(new MultiBuildOverviewStep(copy) { Id = last.Id, Name = last.Name });
            return;
        }
        var closing = Closing(last.HasSpecialEop ? last.ExtraViews[0] : last.CurrentView, last.Parent);
        if (last.HasSpecialEop) (closing.HasSpecialEop, closing.ExtraViews) = (true, last.ExtraViews);
        Steps.Add(closing);
    }

    protected override void RecomputeLastStepCameraData()
    {
        if (Steps.OfType<BiStep>().LastOrDefault() is { } last) FrameAnew(last);
    }
}
