/*
 * Arranges bricks in a tree: a configuration holds builds, and these hold bricks and further
 * builds.
 */
using InstructionsLibrary.Cloning;

namespace InstructionsLibrary.Bricks;

public enum ConfigType { design, pose, inspiration }

[NeverClone]
public sealed class Configuration(ConfigType type)
{
    public ConfigType Type { get; set; } = type;
    public List<Build> Builds { get; } = [];
}

/// <summary>A named set of bricks within a configuration.</summary>
[NeverClone]
public sealed class Build(string? uuid, string? name)
{
    public string? UUID { get; set; } = uuid;
    public string? Name { get; set; } = name;
    /// <summary>
    /// Bricks of nested builds are not merged into this build's own list, so a full listing must
    /// descend.
    /// </summary>
    public List<Build> NestedBuilds { get; } = [];
    public List<Brick> Bricks { get; set; } = [];
}
