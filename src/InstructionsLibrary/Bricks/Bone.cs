using System.Diagnostics.CodeAnalysis;
using InstructionsLibrary.Cloning;
using InstructionsLibrary.Geometry;

namespace InstructionsLibrary.Bricks;

[NeverClone]
public sealed class Bone
{
    public string PersistentId { get; set; } = "";
    public Transformation Transformation { get; set; }
    [AllowNull] public List<Behavior> Behaviors { get => field ??= []; set; }
    public Part? Parent { get; set; }

    /// <summary>The shape of the part that the bone belongs to.</summary>
    internal Identifier Shape { get; set; }

    /// <summary>The caller gives the copy its part.</summary>
    public Bone Clone() => new() { PersistentId = PersistentId, Transformation = Transformation, Behaviors = Behaviors.DeepClone() };
}
