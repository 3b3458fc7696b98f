using InstructionsPlatform.Timeline;
using ModelToolkit.Model;

namespace InstructionsPlatform.PartsPanel;

public enum ElementOverviewGroupType { SingleBrick, Sticker, SimpleBuild, MultiBuild, MiniBuild }

/// <summary>One item of the parts panel.</summary>
/// <param name="Bricks">All bricks of an assembly; otherwise one brick that stands for all equal ones.</param>
/// <param name="Count">How many of them the step needs.</param>
public sealed record ElementOverviewGroupEntry(BiStep BiStep, IReadOnlyList<SceneBrick> Bricks, int Count,
    ElementOverviewGroupType GroupType)
{
    public ElementOverviewGroupEntry(BiStep biStep, SceneBrick brick, int count)
        : this(biStep, [brick], count, brick.IsStickerBrick ? ElementOverviewGroupType.Sticker : ElementOverviewGroupType.SingleBrick) { }

    public bool IsAssembly => GroupType >= ElementOverviewGroupType.SimpleBuild;
}
