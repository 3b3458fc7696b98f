/*
 * Holds a brick with its parts and tags, and copies it together with its parts for changes that
 * must not touch the source.
 */
using System.Diagnostics.CodeAnalysis;
using InstructionsLibrary.Cloning;

namespace InstructionsLibrary.Bricks;

[NeverClone]
public sealed class Brick
{
    public Identifier Design { get; set; }
    public Identifier DecorationBrief { get; set; }
    public string? PersistentId { get; set; }
    public string? ItemNos { get; set; }
    public List<Part> Parts { get; set; } = [];
    [AllowNull] public List<Behavior> Behaviors { get => field ??= []; set; }

    /// <summary>For a copy that one instruction changes, the brick that it was copied from.</summary>
    public Brick? OriginalBrick { get; set; }

    /// <summary>
    /// The copy refers to the brick it was made from, so a copy of a copy leads back step by step.
    /// </summary>
    public Brick Clone()
    {
        var copy = new Brick
        {
            PersistentId = PersistentId,
            Design = Design,
            DecorationBrief = DecorationBrief,
            ItemNos = ItemNos,
            Behaviors = Behaviors.DeepClone(),
            OriginalBrick = this,
        };
        foreach (var part in Parts)
        {
            var partCopy = part.Clone();
            // Part.Clone leaves Parent null, so it is set here.
            partCopy.Parent = copy;
            copy.Parts.Add(partCopy);
        }
        return copy;
    }
}
