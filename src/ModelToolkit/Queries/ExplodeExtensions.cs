/*
 * Answers questions about a tree of explosions, in which each Explode holds exploded parts and
 * further explosions. The methods call themselves for the inner ones, and StepExtensions starts
 * them from a step's view.
 */
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace ModelToolkit.Queries;

public static class ExplodedPartExtension
{
    public static Identifier? GetVariant(this ExplodedPart explodedPart) => explodedPart.Variant;
}

public static class ExplodeExtension
{
    /// <summary>Adds its own exploded parts, then those of each explosion inside it.</summary>
    public static void GetExplodedParts(this Explode explode, List<ExplodedPart> list)
    {
        // Only appends, so one list can gather several explosions; duplicates stay in it.
        list.AddRange(explode.ExplodedParts);
        foreach (var inner in explode.Explosions) inner.GetExplodedParts(list);
    }

    /// <summary>
    /// Stops at the first part with an arrow, looking at its own parts before going deeper.
    /// </summary>
    public static bool HasArrows(this Explode explode) =>
        explode.ExplodedParts.Exists(part => part.Arrows.Count > 0) || explode.Explosions.Exists(HasArrows);

    public static bool HasVariants(this Explode explode) =>
        explode.ExplodedParts.Exists(part => part.Variant is not null) || explode.Explosions.Exists(HasVariants);
}
