using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace ModelToolkit.Model;

public static class SubBuildExtensions
{
    /// <summary>The bricks of its steps in their order, repeats kept.</summary>
    public static List<Brick> GetBricks(this SubBuild? subBuild) => subBuild is null ? [] : [.. subBuild.Steps.SelectMany(static step => step.GetBricks())];

    /// <summary>Each part once.</summary>
    public static List<Part> GetParts(this SubBuild? subBuild) => [.. subBuild.GetBricks().SelectMany(static brick => brick.Parts).Distinct()];
}
