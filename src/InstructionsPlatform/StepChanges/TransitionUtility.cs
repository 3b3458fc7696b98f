using Engine.Maths;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.StepChanges;

public static class TransitionUtility
{
    private const float QuarterTurn = 90;

    /// <summary>Whether the builder has to turn the model by 90 degrees or more about any axis.</summary>
    public static bool IsRotated(BiStep from, BiStep to, ViewInfo toView, IReadOnlyList<TimelineStep> timeline)
    {
        if (from.IndexInCurrentTimeline < 0 || FindReference(from, to, timeline) is not { } reference) return false;
        // A model that was not visible before does not count as turned.
        if (to.IndexInCurrentTimeline > from.IndexInCurrentTimeline && ShowsOnlyNewBricks(to)) return false;
        var (before, after) = (AnglesOf(reference), AnglesOf(toView));
        return IsTurned(before.X, after.X) || IsTurned(before.Y, after.Y) || IsTurned(before.Z, after.Z);
    }

    /// <summary>Returns the last view of the model that continues in the new step.</summary>
    private static ViewInfo? FindReference(BiStep from, BiStep to, IReadOnlyList<TimelineStep> timeline)
    {
        if (from.Parent == to.Parent) return from.CurrentView;
        if (from.Parent?.Parent is not { } mounting || mounting.Parent != to.Parent) return null;
        if (to.IndexInCurrentTimeline < from.IndexInCurrentTimeline) return mounting.CurrentView;
        if (to.SubBuilds is not [{ FirstBiStep.IndexInCurrentTimeline: var first }, ..]
            || timeline.ElementAtOrDefault(first - 1) is not BiStep before) return null;
        if (before is QbxfStep { HasAlignmentValidation: true, Parent: { } subBuild } step)
            return subBuild.GetPreviousSteps(step).LastOrDefault()?.CurrentView;
        return before.CurrentView;
    }

    private static bool ShowsOnlyNewBricks(BiStep step) => step.CurrentView.ActiveBricks.TrueForAll(step.Bricks.Contains)
        || step.SubBuilds.Count > 0 && step.CurrentView.ActiveBricks.TrueForAll(brick =>
            step.Bricks.Contains(brick) || step.BricksInSubBuilds.Contains(brick) || step.BricksInMultiBuilds.Contains(brick));

    private static System.Numerics.Vector3 AnglesOf(ViewInfo view) => Turn.ToAngles(view.ModelTransformation.Rotation.PlovoValue);

    private static bool IsTurned(float before, float after)
    {
        var difference = MathF.Abs(before - after);
        return MathF.Min(difference, 360 - difference) >= QuarterTurn;
    }
}
