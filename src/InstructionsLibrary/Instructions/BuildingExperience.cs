using System.Diagnostics.CodeAnalysis;
using InstructionsLibrary.Bricks;

namespace InstructionsLibrary.Instructions;

/// <summary>One file read as building instructions.</summary>
public sealed class BuildingExperience
{
    public string? Name { get; set; }
    public List<Meta> Metas { get; set; } = [];
    public List<BrickGroupSystem> BrickGroupsSystems { get; set; } = [];
    public List<Configuration>? Configurations { get; set; }
    public BagStructure Bags { get; set; } = new();
    public List<BuildingInstruction> BuildingInstructions { get; set; } = [];

    /// <summary>How several instructions of one file follow each other.</summary>
    public GraphNode? Graph { get; set; }
}

public sealed class BuildingInstruction
{
    public string? Name { get; set; }
    public List<Meta> Metas { get; set; } = [];
    [AllowNull] public List<Behavior> Behaviors { get => field ??= []; set; }
    public SubBuild RootSubBuild { get; } = new();

    /// <summary>All steps in building order: those of a sub-build come before the step that uses it.</summary>
    public List<Step> ChronologicalSteps { get; } = [];

    public List<VisibilityRange> VisibilityRanges { get; set; } = [];
    public string PersistentId { get; set; } = "";
}
