using InstructionsLibrary.Bricks;

namespace InstructionsLibrary.Instructions;

/// <summary>A further copy of a sub-build, with bricks of its own.</summary>
public sealed class MultiBuild
{
    public Step Parent { get; set; } = null!;
    public string? Name { get; set; }
    public List<Brick> Bricks { get; } = [];

    /// <summary>For each brick of this copy, the one that has its place in the master.</summary>
    public Dictionary<Brick, Brick> BrickMap { get; } = [];

    public SubBuild Master { get; set; } = null!;
}
