/*
 * Sorts bricks into bags, with one list of bags for each category except loose.
 */
namespace InstructionsLibrary.Bricks;

public sealed class Bag(string? uuid, Bag.BagCategory category, uint number, string? name)
{
    public enum BagCategory { numbered, colorSorted, excluded, loose }

    public string? UUID { get; set; } = uuid;
    public BagCategory Category { get; set; } = category;
    public uint Number { get; set; } = number;
    public string? Name { get; set; } = name;
    public List<Brick> Bricks { get; set; } = [];
}

public sealed class BagStructure
{
    public List<Bag> Numbered { get; set; } = [];
    public List<Bag> ColorSorted { get; set; } = [];
    public List<Bag> Excluded { get; set; } = [];
    /// <summary>
    /// Loose bricks share a single bag, which exists from the start with number 0 and no name.
    /// </summary>
    public Bag Loose { get; set; } = new("", Bag.BagCategory.loose, 0, null);
}
