namespace InstructionsLibrary.Bricks;

/// <summary>A file read as plain bricks, without its instructions.</summary>
public sealed class Model
{
    public string? Name { get; set; }
    public List<Meta> Metas { get; set; } = [];
    public List<Brick> Bricks { get; set; } = [];
    public List<Configuration>? Configurations { get; set; }
    public BagStructure? Bags { get; set; }
}
