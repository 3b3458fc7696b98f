using System.Globalization;
using InstructionsLibrary.Bricks;
using InstructionsPlatform.Utilities;
using Newtonsoft.Json;

namespace InstructionsPlatform.Sets;

/// <summary>The content team's data about single designs: look-alikes, parts that differ only in length, and parts with a film.</summary>
public sealed class ElementsData
{
    public ConflictingElementsModel ConflictingElements { get; set; } = new();
    public AlignmentElementsModel AlignmentElements { get; set; } = new();
    public SpecialElementsModel SpecialElements { get; set; } = new();

    public static ElementsData? Read(string? json)
    {
        var data = ContentJson.Read<ElementsData>(json);
        data?.AlignmentElements.Init();
        return data;
    }
}

/// <summary>Designs that are easily confused with each other.</summary>
public sealed class ConflictingElementsModel
{
    private const string Default = "default";

    public List<ConflictingElementsConfiguration> Configurations { get; set; } = [];

    /// <summary>The configuration that is used, both for finding look-alikes and for loading them.</summary>
    [JsonIgnore]
    public ConflictingElementsConfiguration? Current =>
        Configurations.Find(static one => one.Id == Default) ?? Configurations.FirstOrDefault();

    /// <summary>Returns null for a design without look-alikes.</summary>
    public IReadOnlyList<ConflictingBrick>? GetConflictingBricks(string designId) => Current?.GetConflictingBricks(designId);

    /// <summary>Returns the look-alikes of all given designs that have any.</summary>
    public Dictionary<string, List<ConflictingBrick>> GetConflictingBricks(IEnumerable<string> designIds)
    {
        var found = new Dictionary<string, List<ConflictingBrick>>();
        foreach (var id in designIds)
            if (GetConflictingBricks(id) is { } bricks) found[id] = [.. bricks];
        return found;
    }
}

public sealed class ConflictingElementsConfiguration
{
    private ILookup<string, List<ConflictingBrick>>? map;

    public string Id { get; set; } = "";
    public List<Conflict> Conflicts { get; set; } = [];

    /// <summary>If a design is listed twice, its first entry counts.</summary>
    public IReadOnlyList<ConflictingBrick>? GetConflictingBricks(string designId) =>
        (map ??= Conflicts.ToLookup(static conflict => conflict.Id, static conflict => conflict.Bricks))[designId].FirstOrDefault();
}

/// <summary>A design with its look-alikes.</summary>
public sealed class Conflict
{
    public string Id { get; set; } = "";
    public List<ConflictingBrick> Bricks { get; set; } = [];
}

public sealed class ConflictingBrick
{
    /// <summary>The number of a design.</summary>
    public string Id { get; set; } = "";

    public bool IsBrick(Brick brick) => Id == brick.Design.Id.ToString(CultureInfo.InvariantCulture);
}

/// <summary>Designs that differ only in length, and are compared by a picture in real size.</summary>
public sealed class AlignmentElementsModel
{
    private List<AlignmentBrick>? allBricks;

    public List<AlignmentBrick> Axels { get; set; } = [];
    public List<AlignmentBrick> Beams { get; set; } = [];
    public List<AlignmentBrick> Panels { get; set; } = [];

    /// <summary>The bricks that can be found by their design; panels cannot.</summary>
    [JsonIgnore] public IReadOnlyList<AlignmentBrick> AllBricks => allBricks ??= [.. Axels, .. Beams];

    /// <summary>Sets the type of each brick from the list that contains it, whatever the document says.</summary>
    public void Init()
    {
        foreach (var brick in Axels) brick.Type = AlignmentBrick.BrickType.Axle;
        foreach (var brick in Beams) brick.Type = AlignmentBrick.BrickType.Beam;
        foreach (var brick in Panels) brick.Type = AlignmentBrick.BrickType.Panels;
    }

    public AlignmentBrick? GetBrick(string designId) => AllBricks.FirstOrDefault(brick => brick.DesignId == designId);

    /// <summary>Returns all other bricks of the same type.</summary>
    public List<AlignmentBrick> GetConflictingBricks(AlignmentBrick brick) => [.. OfType(brick.Type).Except([brick])];

    public Dictionary<AlignmentBrick, List<AlignmentBrick>> GetConflictingBricks(IEnumerable<string> designIds)
    {
        var found = new Dictionary<AlignmentBrick, List<AlignmentBrick>>();
        foreach (var id in designIds)
            if (GetBrick(id) is { } brick) found[brick] = GetConflictingBricks(brick);
        return found;
    }

    private List<AlignmentBrick> OfType(AlignmentBrick.BrickType type) => type switch
    {
        AlignmentBrick.BrickType.Axle => Axels,
        AlignmentBrick.BrickType.Beam => Beams,
        _ => Panels,
    };
}

public sealed class AlignmentBrick
{
    public enum BrickType { Axle, Beam, Panels }

    private float? zekoLength;

    public string DesignId { get; set; } = "";

    /// <summary>The length in building units as written by the content team, with a comma or a point.</summary>
    public string Text { get; set; } = "";
    public BrickType Type { get; set; }

    /// <summary>The length in building units.</summary>
    [JsonIgnore] public float ZekoLength => zekoLength ??= float.Parse(Text.Replace(',', '.'), CultureInfo.InvariantCulture);
}

/// <summary>Designs with a film that shows how to use them.</summary>
public sealed class SpecialElementsModel
{
    public List<SpecialElementModel> SpecialElementsList { get; set; } = [];
}

public sealed class SpecialElementModel
{
    public string DesignId { get; set; } = "";
    public string VideoUrl { get; set; } = "";
    public string CoverUrl { get; set; } = "";
}
