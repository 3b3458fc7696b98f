using InstructionsLibrary.Bricks;

namespace InstructionsLibrary.Instructions;

/// <summary>Bricks that leave the model for a range of steps.</summary>
public sealed class VisibilityRange
{
    public enum VisibilityState { Out, Hidden }

    public string? Name { get; set; }
    public VisibilityState State { get; set; }
    public Step? StartStep { get; set; }
    public Step? EndStep { get; set; }
    public List<Brick> Bricks { get; set; } = [];
}
