namespace InstructionsLibrary.Bricks;

/// <summary>A free tag on an element, with the attributes in the file's order.</summary>
public sealed class Behavior
{
    public string Name { get; set; } = "";
    public List<KeyValuePair<string, string>> Attributes { get; set; } = [];
}

public sealed class Meta
{
    public string Name { get; set; } = "";
    public List<KeyValuePair<string, string>> Attributes { get; set; } = [];
}
