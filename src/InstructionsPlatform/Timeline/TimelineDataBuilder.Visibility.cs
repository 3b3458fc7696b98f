using InstructionsLibrary.Instructions;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;

namespace InstructionsPlatform.Timeline;

internal sealed partial class TimelineDataBuilder
{
    /// <summary>Connects the file's visibility ranges with the steps and bricks of this timeline.</summary>
    public void ProcessVisibilityRanges()
    {
        foreach (var range in configuration.VisibilityRange.Where(static range => range.StartStep is not null))
        {
            TimelineData.ContainsBricks(range.Bricks, out var bricks);
            TimelineData.VisibilityRanges.Add(new(range, TimelineData.Steps, bricks));
        }
    }

    /// <summary>
    /// Computes for each view which bricks are visible and which ones will be added later. Bricks hidden by a range are in
    /// neither list.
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

    /// <summary>
    /// Applies a range. If it does not start in this timeline, it belongs to another path. The bricks are visible again from the
    /// step that ends the range.
    /// </summary>
    private void Apply(VisibilityRangeInfo range)
    {
        if (range.StartBiStepInCurrentTimeline is not { ChronologicalIndex: var start }) return;
        var end = range.EndBiStepInCurrentTimeline?.ChronologicalIndex ?? int.MaxValue;
        var bricks = TimelineData.GetSceneBricks(range.Bricks);
        foreach (var step in TimelineData.Steps)
        {
            if (step.ChronologicalIndex >= start && step.ChronologicalIndex < end) step.DisabledBricks.UnionWith(bricks);
            else if (step.ChronologicalIndex == end && range.State == VisibilityRange.VisibilityState.Out)
                step.ExtraBricks.UnionWith(bricks);
        }
    }
}
