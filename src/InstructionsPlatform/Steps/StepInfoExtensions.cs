using ModelToolkit.Drafts;
using ModelToolkit.Model;
using ModelToolkit.Queries;

namespace InstructionsPlatform.Steps;

public static class StepInfoExtensions
{
    /// <summary>Whether the step is generated instead of coming from the file.</summary>
    public static bool IsCustomStep(this TimelineStep? step) => step is CustomBiStep;

    /// <summary>Returns the outermost sub-build that contains the step.</summary>
    public static SubBuildInfo? GetRootSubBuild(this QbxfStep step)
    {
        var root = step.Parent;
        while (root?.Parent?.Parent is { } above) root = above;
        return root;
    }

    public static SubBuildInfo GetRootSubBuild(this SubBuildInfo subBuild) => subBuild.Parent?.GetRootSubBuild() ?? subBuild;

    /// <summary>Whether both are copies of the same sub-build.</summary>
    public static bool IsSameMultiBuild(this SubBuildInfo one, SubBuildInfo other) => one.Id == other.Id;

    public static bool HasConflictingBricks(this BiStep step) => step.BrickConflicts.Count > 0;
    public static bool HasConflictingBrick(this BiStep step, SceneBrick brick) => step.GetLookAlikes(brick).Any();

    /// <summary>Returns the bricks that the builder can confuse with this one: another shape in the same colour.</summary>
    public static IEnumerable<BrickInfo> GetLookAlikes(this BiStep step, SceneBrick brick) =>
        (step.BrickConflicts.GetValueOrDefault(brick.Id) ?? []).Where(other => other.Brick.HasSimilarColorWith(brick.Brick));
}
