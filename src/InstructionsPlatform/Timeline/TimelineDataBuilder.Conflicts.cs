/*
 * Finds bricks that are easy to mix up and fills each step's BrickConflicts, AlignmentConflicts
 * and SpecialElements from AdditionalBrickData. SetupElementWarnings notes the last step that uses
 * each brick, then tests the candidates of each step with Counts, and AddBrickConflict stores
 * look-alikes without repeats. It reads designIdToSceneBricks from CreateBricks and the brick
 * lists from SetupSteps, so both must run first.
 */
using InstructionsLibrary.Bricks;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;
using ModelToolkit.Queries;

namespace InstructionsPlatform.Timeline;

internal sealed partial class TimelineDataBuilder
{
    /// <summary>The looks of bricks that have been compared. Most are compared with many others.</summary>
    private readonly Dictionary<SceneBrick, string> looks = [];

    /// <summary>Finds for each step the bricks that can be confused with others that are needed later from the same bag.</summary>
    public void SetupElementWarnings()
    {
        if (configuration.AdditionalBrickData is not { } elements) return;
        // Later steps overwrite earlier ones: a brick used at positions 2 and 5 ends with 5, so at
        // position 3 it still counts as needed later.
        var lastSteps = new Dictionary<SceneBrick, (int Index, int ChronologicalIndex)>();
        foreach (var (index, step) in TimelineData.Steps.Index())
            foreach (var brick in step.Bricks.Concat(step.BricksInMultiBuilds)) lastSteps[brick] = (index, step.ChronologicalIndex);

        var lookAlikes = elements.ConflictingElements.GetConflictingBricks(designIdToSceneBricks.Keys);
        var sameKind = elements.AlignmentElements.GetConflictingBricks(designIdToSceneBricks.Keys);
        // Several keys can share a design, and ToDictionary would throw on the second, so the
        // first one stands for the design.
        var keys = sameKind.Keys.DistinctBy(static key => key.DesignId).ToDictionary(static key => key.DesignId);
        foreach (var (index, step) in TimelineData.Steps.Index())
        {
            foreach (var brick in step.Bricks)
                foreach (var lookAlike in lookAlikes.GetValueOrDefault(brick.Id) ?? [])
                    AddBrickConflict(step, brick, BricksOf(lookAlike.Id)
                        .Find(other => Counts(brick, other, IsLater) && LookOf(brick) == LookOf(other)));
            foreach (var brick in step.Bricks.Concat(step.BricksInMultiBuilds))
            {
                if (keys.TryGetValue(brick.Id, out var key) && !step.AlignmentConflicts.Contains(key)
                    && sameKind[key].SelectMany(other => BricksOf(other.DesignId)).Any(other => Counts(brick, other, ComesAfter)))
                    step.AlignmentConflicts.Add(key);
                if (elements.SpecialElements.SpecialElementsList.FindLast(special => special.DesignId == brick.Id) is { } special)
                    step.SpecialElements[brick.Id] = special;
            }

            bool IsLater(SceneBrick other) =>
                lastSteps.TryGetValue(other, out var last) && last.ChronologicalIndex > step.ChronologicalIndex;
            // Goes by position in the list, whereas IsLater compares ChronologicalIndex, where an
            // equal value does not count as later.
            bool ComesAfter(SceneBrick other) => lastSteps.TryGetValue(other, out var last) && last.Index > index;
        }
    }

    private string LookOf(SceneBrick brick)
    {
        if (!looks.TryGetValue(brick, out var look)) looks[brick] = look = brick.Brick.GetColorIdentifier();
        return look;
    }

    private List<SceneBrick> BricksOf(string designId) => designIdToSceneBricks.GetValueOrDefault(designId) ?? [];

    /// <summary>
    /// With the bypass on, neither bag nor step matters. Otherwise both tests must hold, and two
    /// bricks without a bag pass the first, since null equals null.
    /// </summary>
    private bool Counts(SceneBrick brick, SceneBrick other, Predicate<SceneBrick> isLater) =>
        configuration.BypassFiltersForBrickConflicts || other.Bag == brick.Bag && isLater(other);

    private static void AddBrickConflict(QbxfStep step, SceneBrick brick, SceneBrick? lookAlike)
    {
        // If the step needs both bricks, the builder sees both anyway.
        if (lookAlike is null || step.Bricks.Any(own => LooksLike(own.Brick))) return;
        if (!step.BrickConflicts.TryGetValue(brick.Id, out var known)) step.BrickConflicts.Add(brick.Id, known = []);
        // One entry is enough for look-alikes that share a design and have a similar color.
        if (!known.Exists(info => LooksLike(info.Brick))) known.Add(new(lookAlike.Brick, lookAlike.Draft));

        bool LooksLike(Brick one) => one.Design.Id == lookAlike.Brick.Design.Id && one.HasSimilarColorWith(lookAlike.Brick);
    }
}
