using InstructionsLibrary.Instructions;
using ModelToolkit.Model;

namespace InstructionsPlatform.Timeline;

internal sealed partial class TimelineDataBuilder
{
    /// <summary>Binds the file's visibility ranges to the steps and bricks of this timeline.</summary>
    public void ProcessVisibilityRanges()
    {
        foreach (var range in configuration.VisibilityRange.Where(static range => range.StartStep is not null))
        {
            TimelineData.ContainsBricks(range.Bricks, out var bricks);
            TimelineData.VisibilityRanges.Add(new(range, TimelineData.Steps, bricks));
        }
    }

    /// <summary>
    /// Says for each view which bricks stand there, and which are still to come. Bricks that a range takes away are neither.
    /// </summary>
    public void ComputeBricksVisibility()
    {
        foreach (var range in TimelineData.VisibilityRanges) Apply(range);
        foreach (var subBuild in AllSubBuilds)
        {
            HashSet<SceneBrick>? introduced = null;
            foreach (var step in subBuild.Steps)
            {
                introduced = subBuild.GetSceneBricksAlreadyIntroduced(step, introduced);
                var later = subBuild.GetSceneBricksToBeIntroducedFromNowOn(introduced);
                var active = introduced.Where(brick => !step.DisabledBricks.Contains(brick)).Union(step.ExtraBricks);
                foreach (var view in step.AllMainViews) view.SetBricksState(active, later, TimelineData.BricksMap);
            }
            subBuild.ComputeStartImageVisibility(TimelineData.BricksMap);
        }
    }

    /// <summary>A range that does not begin in this timeline belongs to another path. The step that ends it shows its bricks again.</summary>
    private void Apply(VisibilityRangeInfo range)
    {
        if (range.StartBiStepInCurrentTimeline is not { ChronologicalIndex: var start }) return;
        var end = range.EndBiStepInCurrentTimeline?.ChronologicalIndex ?? int.MaxValue;
        var bricks = TimelineData.GetSceneBricks(range.Bricks);
        foreach (var step in TimelineData.Steps)
        {
            if (step.ChronologicalIndex >= start && step.ChronologicalIndex < end) step.DisabledBricks.UnionWith(bricks);
            else if (step.ChronologicalIndex == end && range.State == VisibilityRange.VisibilityState.Out) step.ExtraBricks.UnionWith(bricks);
        }
    }
}
