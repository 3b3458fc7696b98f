using InstructionsPlatform.Sets;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Themes;

namespace InstructionsPlatform.Timeline;

/// <summary>Combines the steps with the story, which defines the steps to show, their order, and the items between them.</summary>
internal static class StoryWeaver
{
    public static void Weave(List<TimelineStep> steps, IReadOnlyList<StoryItemData> story)
    {
        var woven = new List<TimelineStep>();
        var themes = new List<(int From, FranchiseData Theme)>();
        var hasSteps = false;
        foreach (var item in story)
        {
            var from = woven.Count;
            if (item is StepRangesData range)
            {
                // Steps that are in the story already are not added again.
                woven.AddRange(StepsOf(range, steps).Except(woven));
                hasSteps |= woven.Count > from;
            }
            else woven.Add(new MediaStep(item.GetTrackingId(), item));
            if (item.FranchiseData is { } theme && woven.Count > from) themes.Add((from, theme));
        }
        // A story without any known step belongs to another revision of the model. It is ignored, so that the model can still be built.
        if (!hasSteps) return;
        steps.Clear();
        steps.AddRange(woven);
        foreach (var (from, theme) in themes)
            foreach (var step in steps.Skip(from)) step.StyledThemeOverride = theme;
    }

    /// <summary>Returns an empty list if the model does not have the first or the last step of the range.</summary>
    private static List<TimelineStep> StepsOf(StepRangesData range, List<TimelineStep> steps)
    {
        if (range.GetStartStepUuid() is not { } startId || range.GetEndStepUuid() is not { } endId) return [];
        var (start, end) = (steps.FindIndex(step => step.Id == startId), steps.FindLastIndex(step => step.Id == endId));
        if (start < 0 || end < start) return [];
        if (steps.ElementAtOrDefault(end + 1) is CustomBiStep) end++;
        return steps.GetRange(start, end - start + 1);
    }
}
