/*
 * Finds inconsistencies in visibility ranges, exploded parts and steps, and returns each as a
 * KeshWarning with a text and, where one is known, the name of the step concerned. The methods
 * only read their input and keep no state. Their results are evaluated lazily, so the checks run
 * when the caller enumerates them, and again on a second enumeration. OfSteps covers the whole
 * timeline and calls Of for the rules that concern a single step.
 */
using System.Globalization;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;
using ModelToolkit.Queries;
using static InstructionsPlatform.DeveloperTools.DebugPanel.KeshWarningType;

namespace InstructionsPlatform.DeveloperTools.DebugPanel;

/// <summary>Checks loaded instructions for mistakes of their makers. The instructions can be built in spite of them.</summary>
public static class InstructionChecks
{
    /// <summary>
    /// A range is faulty without a start step, without bricks, or if it ends no later than it
    /// starts: 5 to 5 is reported, 5 to 6 is not. A missing end is accepted, because a comparison
    /// with null is false. The warning points to the start step, or to the end step if there is no
    /// start.
    /// </summary>
    public static IEnumerable<KeshWarning> OfVisibilityRanges(IEnumerable<VisibilityRange> ranges) => ranges
        .Where(static range => range.StartStep is not { } start || range.Bricks.Count == 0
            || range.EndStep?.ChronologicalIndex <= start.ChronologicalIndex)
        .Select(static range => new KeshWarning(InconsistentVisibilityRanges, $"Faulty visibility range : {range.Name}",
            (range.StartStep ?? range.EndStep)?.Name));

    /// <param name="parts">All parts that the timeline can show.</param>
    public static IEnumerable<KeshWarning> OfExplodedParts(IEnumerable<ScenePart> parts, IEnumerable<TimelineStep> steps)
    {
        // A set, because every exploded part of every view is looked up in it.
        var known = parts.Select(static part => part.PartRef).ToHashSet();
        return from step in steps.OfType<BiStep>()
               from view in (ViewInfo[])[step.MainView, .. step.ExtraViews, .. step.EndOnHighViews]
               from explosion in view.Explosions
               where !explosion.ExplodedParts.TrueForAll(exploded => known.Contains(exploded.Part))
               select new KeshWarning(ExplodedPartsOutOfCurrentTimeline, $"Faulty explosion : {explosion.Name}", step.Name);
    }

    /// <param name="maturity">The maturity that the set declares.</param>
    public static IEnumerable<KeshWarning> OfSteps(IReadOnlyList<TimelineStep> steps, string? maturity)
    {
        // Any text containing "final" counts, in upper or lower case. A missing maturity counts as
        // not final.
        var isFinal = maturity?.Contains("final", StringComparison.OrdinalIgnoreCase) ?? false;
        foreach (var warning in steps.OfType<BiStep>().SelectMany(step => Of(step, isFinal))) yield return warning;
        // Concerns the timeline as a whole, so it names no step. One step with such a view is
        // enough to avoid it, and a timeline without building steps is reported too.
        if (!steps.OfType<BiStep>().Any(static step => step.EndOnHighViews.Count > 0))
            yield return new(NoEndOnAHighView, "No EOAH view detected");
    }

    private static IEnumerable<KeshWarning> Of(BiStep step, bool isFinal)
    {
        var place = string.Create(CultureInfo.InvariantCulture, $"{step.Name} - {step.ChronologicalIndex + 1}");
        // A step that mounts sub-builds is expected to bring no bricks of its own.
        if (step.Bricks.Count > 0 && step.SubBuilds.Count > 0)
            yield return new(InBricksInMountingStep, $"IN bricks present in mounting step {place}", step.Name);
        if (step.HasFmp())
        {
            if (step.Bricks.Count > 0) yield return new(InBricksInFmp, $"IN bricks present in FMP step {place}", step.Name);
            foreach (var view in step.ExtraViews)
                foreach (var _ in view.Explosions.Where(static explosion =>
                    explosion.ExplodedParts.Exists(static part => part.Variant is not null)))
                    yield return new(VariantSubstitutionInExtraView,
                        $"Variant substitution in FMP step {place}, view {view.Name}", step.Name);
        }
        if (isFinal)
            foreach (var brick in step.Bricks.Where(static brick => brick.Brick is not { Design.Revision.Length: 1 }))
                yield return new(NonFinalBrickInFinalBI,
                    string.Create(CultureInfo.InvariantCulture,
                        $"Non-final brick {brick.Brick?.Design.Id}-{brick.Brick?.Design.Revision}"), step.Name);
        // Looks at the current view only and gives at most one warning for the step, even if
        // several explosions lack arrows.
        if (step.CurrentView.Explosions.Any(static explosion => !explosion.HasArrows()))
            yield return new(EmptyExplodeNode, $"No arrows found in transformation in step: {place}", step.Name);
    }
}
