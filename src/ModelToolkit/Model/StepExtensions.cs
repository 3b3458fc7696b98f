/*
 * Answers questions about one building step: which named behaviours it has, which bricks it places
 * and which parts its view pulls apart. GetBricks joins three sources, and the sub-build source
 * goes through SubBuild.GetBricks, which calls GetBricks again for each nested step, so the whole
 * tree of sub-builds is walked. The lists are built anew at each call, so changing one leaves the
 * step as it was.
 */
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using InstructionsLibrary.Views;

namespace ModelToolkit.Model;

public static class StepExtensions
{
    /// <summary>
    /// The name must match exactly, case included.
    /// </summary>
    public static bool HasBehaviour(this Step step, string name) => step.Behaviors.Exists(behavior => behavior.Name == name);

    public static bool DontShowEopStep(this Step step) => step.HasBehaviour("noEOP");
    public static bool SpecialEopStep(this Step step) => step.HasBehaviour("customEOP");
    public static bool MinibuildEopStep(this Step step) => step.HasBehaviour("showMiniBuild");
    public static bool SkipCameraTransition(this Step step) => step.HasBehaviour("skipCameraTransition");
    public static bool SkipSubBuildTransition(this Step step) => step.HasBehaviour("skipSubBuildTransition");
    public static bool SkipAllTransition(this Step step) => step.HasBehaviour("skipAllTransition");
    public static bool StepHasSticker(this Step step) => step.InBricks.Exists(static inBrick => inBrick.Brick.IsStickerBrick());

    /// <summary>The step's own bricks, then those built within it, then those of the further copies.</summary>
    public static List<Brick> GetBricks(this Step step) =>
        [.. step.GetBricksFromInBricks(), .. step.GetBricksFromSubbuilds(), .. step.GetBricksFromMultibuilds()];

    public static List<Brick> GetBricksFromInBricks(this Step step) => [.. step.InBricks.Select(static inBrick => inBrick.Brick)];
    public static List<Brick> GetBricksFromSubbuilds(this Step step) => [.. step.SubBuilds.SelectMany(static subBuild => subBuild.GetBricks())];
    public static List<Brick> GetBricksFromMultibuilds(this Step step) => [.. step.MultiBuilds.SelectMany(static copy => copy.Bricks)];

    /// <summary>Each part once.</summary>
    public static List<Part> GetExplodedPartsList(this Step step) => GetExplodedPartsList(step.View.Explosions);

    public static List<Part> GetExplodedPartsList(this List<Explode> explosions)
    {
        // An explosion's own parts come before those of the explosions nested in it, and repeats
        // are dropped: parts a and b with a nested explosion of b and c give a, b, c.
        return [.. explosions.SelectMany(PartsOf).Distinct()];

        static IEnumerable<Part> PartsOf(Explode explosion) =>
            explosion.ExplodedParts.Select(static exploded => exploded.Part).Concat(explosion.Explosions.SelectMany(PartsOf));
    }
}
