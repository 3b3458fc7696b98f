using InstructionsLibrary.Bricks;
using InstructionsLibrary.Geometry;

namespace InstructionsLibrary.Instructions;

/// <summary>Parts moved together from their rig pose to an exploded one. Both poses are relative to the enclosing explosion.</summary>
public sealed class Explode
{
    public string PersistentId { get; set; } = "";
    public string? Name { get; set; }
    public Explode? Parent { get; set; }
    public List<Explode> Explosions { get; set; } = [];
    public Transformation RigTransformation { get; set; }
    public Transformation ExplodedTransformation { get; set; }
    public List<ExplodedPart> ExplodedParts { get; } = [];
}

public sealed class ExplodedPart
{
    public Explode Parent { get; set; } = null!;
    public Part Part { get; set; } = null!;
    public IPartDeformation? PartDeformation { get; set; }
    public List<Arrow> Arrows { get; } = [];
    public Identifier? Variant { get; set; }
}
