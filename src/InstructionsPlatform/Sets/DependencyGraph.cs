namespace InstructionsPlatform.Sets;

/// <summary>In which order a set's models can be built.</summary>
public sealed class DependencyGraph
{
    public string? ProductNumber { get; set; }

    /// <summary>The first one opens the set.</summary>
    public List<BuildGraph> BuildGraph { get; set; } = [];
}

public sealed class BuildGraph
{
    public string? Name { get; set; }

    /// <summary>The sub-model's id.</summary>
    public string? Id { get; set; }
    public List<Unlock> Unlocks { get; set; } = [];
}

/// <summary>A build that another one opens.</summary>
public sealed class Unlock
{
    public string? Name { get; set; }
    public string? Id { get; set; }
}
