namespace InstructionsPlatform.Sets;

/// <summary>The order in which a set's models can be built.</summary>
public sealed class DependencyGraph
{
    public string? ProductNumber { get; set; }

    /// <summary>The builds. The first one opens the set.</summary>
    public List<BuildGraph> BuildGraph { get; set; } = [];
}

public sealed class BuildGraph
{
    public string? Name { get; set; }

    /// <summary>The id of the sub-model.</summary>
    public string? Id { get; set; }
    public List<Unlock> Unlocks { get; set; } = [];
}

/// <summary>A build that becomes available after another one.</summary>
public sealed class Unlock
{
    public string? Name { get; set; }
    public string? Id { get; set; }
}
