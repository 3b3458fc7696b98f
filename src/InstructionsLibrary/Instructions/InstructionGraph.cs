/*
 * Models instructions as a tree of nodes, in which choice and graph nodes hold children. A graph
 * node keeps order apart from its child list, as Dependency pairs that point at nodes. Parent and
 * Children do not update each other, so code that links nodes must set both.
 */
using System.Diagnostics.CodeAnalysis;
using InstructionsLibrary.Bricks;

namespace InstructionsLibrary.Instructions;

public abstract class BaseNode
{
    public string PersistentId { get; set; } = "";
    public string? Name { get; set; }
    public BaseNode? Parent { get; set; }
    /// <summary>
    /// Created on first read, and again after null is assigned, so readers never get null.
    /// </summary>
    [AllowNull] public List<Behavior> Behaviors { get => field ??= []; set; }
}

/// <summary>Stands for one instruction of the file.</summary>
public sealed class BINode : BaseNode
{
    public BuildingInstruction? BI { get; set; }
}

/// <summary>The children are alternatives.</summary>
public sealed class ChoiceNode : BaseNode
{
    public List<BaseNode> Children { get; set; } = [];
}

public sealed class GraphNode : BaseNode
{
    public List<BaseNode> Children { get; set; } = [];
    public List<Dependency> Dependencies { get; set; } = [];
}

/// <summary>The successor comes after the predecessor.</summary>
public sealed class Dependency
{
    public BaseNode? Predecessor { get; set; }
    public BaseNode? Successor { get; set; }
}
