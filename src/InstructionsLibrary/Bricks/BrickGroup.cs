using System.Diagnostics.CodeAnalysis;

namespace InstructionsLibrary.Bricks;

public sealed class BrickGroupSystem
{
    public string? Name { get; set; }
    public List<BrickGroup> Groups { get; } = [];
}

public sealed class BrickGroup
{
    public string? Name { get; set; }

    /// <summary>Up to version 7 of the format, a reference that names no brick keeps its place as an empty entry.</summary>
    public List<Brick?> Bricks { get; set; } = [];

    [AllowNull] public List<Behavior> Behaviors { get => field ??= []; set; }
    public string? PersistentId { get; set; } = "";
}
