using System.Numerics;
using ModelToolkit.Model;

namespace InstructionsPlatform.Snapshots;

/// <summary>One group of bricks to draw. Groups are compared by reference, because two of them may have the same bricks.</summary>
public sealed class BatchBrickEntry(
    ElementOverviewGroupEntry? groupEntry, IReadOnlyList<SceneBrick> bricks, ElementOverviewGroupType groupType, int count = 1,
    Vector2 rotation = default)
{
    public ElementOverviewGroupEntry? GroupEntry => groupEntry;
    public IReadOnlyList<SceneBrick> Bricks => bricks;
    public ElementOverviewGroupType GroupType => groupType;
    public int Count => count;

    /// <summary>The rotation in degrees about the x and the y axis.</summary>
    public Vector2 Rotation { get; set; } = rotation;
}
