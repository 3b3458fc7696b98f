using InstructionsPlatform.StepCameras;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;

namespace InstructionsPlatform.Timeline;

/// <summary>Builds the steps in which the finished model is assembled from its parts, one after the other.</summary>
internal sealed class AssemblyTimelineBuilder(SubBuildInfo root, StepCameraProcessor cameras) : TimelineBuilder(root, cameras)
{
    protected override void SetTimeline() => Steps.AddRange(StepsFor(SubBuild));

    public static IEnumerable<CustomBiStep> StepsFor(SubBuildInfo subBuild)
    {
        if (subBuild.GetRootSubBuild().FirstBiStep is not { } first) yield break;
        var view = ViewOf(first);
        List<SceneBrick> active = [], inactive = [.. view.ActiveBricks];
        yield return Showing(view, active, inactive, inactive, first.Parent);
        foreach (var part in first.SubBuilds)
        {
            var added = part.GetSceneBricks();
            active.AddRange(inactive.Where(added.Contains));
            inactive.RemoveAll(added.Contains);
            yield return Showing(view, active, inactive, inactive, first.Parent);
        }
        yield return Showing(view, active, inactive, inactive, first.Parent);
    }

    /// <summary>Returns the view that the file defines for the end, otherwise the main view.</summary>
    public static ViewInfo ViewOf(BiStep step) => step.EndOnHighViews.FirstOrDefault() ?? step.MainView;
}

/// <summary>Builds a single step that shows the result of the sub-build, with the rest of the model as ghosts.</summary>
internal sealed class EndOnAHighTimelineBuilder(SubBuildInfo subBuild, StepCameraProcessor cameras) : TimelineBuilder(subBuild, cameras)
{
    protected override void SetTimeline()
    {
        if (SubBuild.FirstBiStep is not { } first) return;
        var (view, own) = (AssemblyTimelineBuilder.ViewOf(first), SubBuild.GetSceneBricks());
        SceneBrick[] others = [.. view.ActiveBricks.Where(brick => !own.Contains(brick))];
        Steps.Add(Showing(view, view.ActiveBricks.Where(own.Contains), others, others, first.Parent));
    }
}
