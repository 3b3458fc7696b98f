using System.Numerics;
using InstructionsPlatform.PartsPanel;
using ModelToolkit.Model;

namespace InstructionsPlatform.Snapshots;

/// <summary>One group of bricks to draw. Each is one of its own, also where two have the same bricks.</summary>
public sealed class BatchBrickEntry(
    ElementOverviewGroupEntry? groupEntry, IReadOnlyList<SceneBrick> bricks, ElementOverviewGroupType groupType, int count = 1, Vector2 rotation = default)
{
    public ElementOverviewGroupEntry? GroupEntry => groupEntry;
    public IReadOnlyList<SceneBrick> Bricks => bricks;
    public ElementOverviewGroupType GroupType => groupType;
    public int Count => count;

    /// <summary>Degrees around the x and the y axis.</summary>
    public Vector2 Rotation { get; set; } = rotation;
}
