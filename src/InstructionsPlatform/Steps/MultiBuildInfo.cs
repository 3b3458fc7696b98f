using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace InstructionsPlatform.Steps;

/// <summary>One copy of a sub-build that is built several times.</summary>
public sealed class MultiBuildInfo
{
    /// <summary>Creates the first copy, whose bricks are mapped to themselves.</summary>
    public MultiBuildInfo(IEnumerable<Brick> bricks, int multiBuildCount)
    {
        MultiBuildCount = multiBuildCount;
        BrickMap = bricks.Distinct().ToDictionary(static brick => brick);
    }

    public MultiBuildInfo(MultiBuild multiBuild, int multiBuildIndex, int multiBuildCount) =>
        (BrickMap, MultiBuildIndex, MultiBuildCount) = (multiBuild.BrickMap, multiBuildIndex, multiBuildCount);

    /// <summary>The sub-build that represents this copy.</summary>
    public SubBuildInfo Master { get; set; } = null!;

    /// <summary>0 for the first copy.</summary>
    public int MultiBuildIndex { get; }
    public int MultiBuildCount { get; }

    /// <summary>Maps each brick of this copy to the brick of the first copy in the same place.</summary>
    public IReadOnlyDictionary<Brick, Brick> BrickMap { get; }
}
