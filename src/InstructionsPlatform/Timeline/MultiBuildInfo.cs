using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace InstructionsPlatform.Timeline;

/// <summary>One copy of a sub-build that is built several times.</summary>
public sealed class MultiBuildInfo
{
    /// <summary>The first copy: its bricks stand for themselves.</summary>
    public MultiBuildInfo(IEnumerable<Brick> bricks, int multiBuildCount)
    {
        MultiBuildCount = multiBuildCount;
        BrickMap = bricks.Distinct().ToDictionary(static brick => brick);
    }

    public MultiBuildInfo(MultiBuild multiBuild, int multiBuildIndex, int multiBuildCount) =>
        (BrickMap, MultiBuildIndex, MultiBuildCount) = (multiBuild.BrickMap, multiBuildIndex, multiBuildCount);

    /// <summary>The copy's own sub-build.</summary>
    public SubBuildInfo Master { get; set; } = null!;

    /// <summary>0 for the first copy.</summary>
    public int MultiBuildIndex { get; }
    public int MultiBuildCount { get; }

    /// <summary>For each brick of this copy, the one of the first copy that has its place.</summary>
    public IReadOnlyDictionary<Brick, Brick> BrickMap { get; }
}
