/*
 * Reads one step of a building instruction: the behaviours named on it, the bricks it brings, the
 * parts that its explosions move, and its depth. Each list is built anew on every call, so
 * changing it leaves the step as it was. Bricks of sub-builds are gathered through
 * SubBuildExtensions, exploded parts through ExplodeExtension.
 */
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace ModelToolkit.Queries;

/// <summary>What a step asks for, and the bricks that it brings.</summary>
public static class StepExtensions
{
    /// <summary>
    /// The name must match exactly, including case.
    /// </summary>
    public static bool HasBehaviour(this Step step, string name) => step.Behaviors.Exists(behavior => behavior.Name == name);

    public static bool DontShowEopStep(this Step step) => step.HasBehaviour("noEOP");
    public static bool SpecialEopStep(this Step step) => step.HasBehaviour("customEOP");
    public static bool MinibuildEopStep(this Step step) => step.HasBehaviour("showMiniBuild");
    public static bool SkipCameraTransition(this Step step) => step.HasBehaviour("skipCameraTransition");
    public static bool SkipSubBuildTransition(this Step step) => step.HasBehaviour("skipSubBuildTransition");
    public static bool SkipAllTransition(this Step step) => step.HasBehaviour("skipAllTransition");

    /// <summary>
    /// Looks at the step's own bricks only, not at those of its sub-builds or their copies.
    /// </summary>
    public static bool StepHasSticker(this Step step) => step.InBricks.Exists(inBrick => inBrick.Brick.IsStickerBrick());
    public static bool HasArrows(this Step step) => step.View.Explosions.Exists(ExplodeExtension.HasArrows);
    public static bool HasInBricks(this Step step) => step.InBricks.Count > 0;
    public static bool HasSubBuilds(this Step step) => step.SubBuilds.Count > 0;

    /// <summary>Its own, then those of its sub-builds, then those of their further copies.</summary>
    public static List<Brick> GetBricks(this Step step) =>
        [.. step.GetBricksFromInBricks(), .. step.GetBricksFromSubbuilds(), .. step.GetBricksFromMultibuilds()];

    public static List<Brick> GetBricksFromInBricks(this Step step) => [.. step.InBricks.Select(inBrick => inBrick.Brick)];
    public static List<Brick> GetBricksFromSubbuilds(this Step step) => [.. step.SubBuilds.SelectMany(SubBuildExtensions.GetBricks)];
    public static List<Brick> GetBricksFromMultibuilds(this Step step) => [.. step.MultiBuilds.SelectMany(copy => copy.Bricks)];

    public static List<Part> GetExplodedPartsList(this Step step) => GetExplodedPartsList(step.View.Explosions);

    /// <summary>
    /// A part that several explosions move is listed once, at its first place.
    /// </summary>
    public static List<Part> GetExplodedPartsList(IEnumerable<Explode> explosions)
    {
        var parts = new List<ExplodedPart>();
        foreach (var explosion in explosions) explosion.GetExplodedParts(parts);
        return [.. parts.Select(exploded => exploded.Part).Distinct()];
    }

    /// <summary>How many sub-builds lie between the step and the root.</summary>
    public static int GetDepth(this Step step)
    {
        var depth = 0;
        // Each round climbs from a step to the step that holds its sub-build. A step of the root
        // has none above it and gives 0; a step in a sub-build of a root step climbs once and
        // gives 1.
        for (var above = step.Parent.Parent; above is not null; above = above.Parent.Parent) depth++;
        return depth;
    }
}
