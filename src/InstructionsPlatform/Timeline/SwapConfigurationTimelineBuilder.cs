using InstructionsPlatform.StepCameras;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.Timeline;

/// <summary>
/// Builds the steps for one of several models made of the same bricks, from the mark at their start to the step with the given
/// name.
/// </summary>
internal sealed class SwapConfigurationTimelineBuilder(SubBuildInfo subBuild, string? configurationName, StepCameraProcessor cameras)
    : TimelineBuilder(subBuild, cameras)
{
    protected override void SetTimeline()
    {
        var all = TimelineDataUtils.GetAllSteps(SubBuild);
        var end = all.FindIndex(step => step.Name == configurationName);
        var start = end < 0 ? -1 : all.FindLastIndex(end, SwapConstants.IsSwapRangeStartStep);
        if (start < 0) throw new ArgumentException($"There is no variant {configurationName}.");
        foreach (var step in all[start..(end + 1)])
        {
            var view = step.MainView;
            var later = all[end].MainView.ActiveBricks.Except(view.ActiveBricks);
            var shown = Showing(view, view.ActiveBricks, later, view.GhostableBricks, step.Parent);
            (shown.MainView.Explosions, shown.MainView.FunctionArrows) = (view.Explosions, view.FunctionArrows);
            Steps.Add(shown);
        }
    }
}
