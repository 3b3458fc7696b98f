using System.Runtime.CompilerServices;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace InstructionsLibrary.Reading;

/// <summary>Reads a file section by section. The versions share one reader: what they write differently stands in
/// <see cref="Grammar"/>.</summary>
internal abstract partial class QbxfLoader(int major) : ILoader
{
    private LoadMap loaded = null!;

    /// <summary>References that may point to something later in the file, resolved in this order when all is read.</summary>
    private readonly List<Action> deferred = [];

    /// <summary>The sub-builds that enclose the reader's present place.</summary>
    private readonly HashSet<Reference> around = [];
    private QbxfVersion version;
    private Grammar grammar = null!;

    /// <summary>The running instruction's own copies of bricks, from version 9.</summary>
    private BrickMap? brickMap;

    public (BuildingExperience Experience, QbxfVersion Version) CreateBuildingExperience(Element root)
    {
        RequireVersion(root);
        ReadCameras(root);
        ReadModelSection(root);
        ReadGroupSystems(root);
        var experience = new BuildingExperience
        {
            Name = root.ReadString("name"),
            Metas = ReadMetas(root),
            BrickGroupsSystems = loaded.BrickGroupSystems,
            Configurations = grammar.Configurations ? loaded.Configurations : null,
            Bags = grammar.Bags ? loaded.Bags : new(),
        };
        if (grammar.SeveralInstructions) ReadInstructions(root, experience);
        else experience.BuildingInstructions.Add(ReadSingleInstruction(root));
        RunDeferred();
        loaded.Release();
        return (experience, version);
    }

    public (Model Model, QbxfVersion Version) CreateModel(Element root)
    {
        RequireVersion(root);
        ReadModelSection(root);
        var model = new Model
        {
            Name = root.ReadString("name"),
            Metas = ReadMetas(root),
            Bricks = loaded.GetBricks(),
            Configurations = grammar.Configurations ? loaded.Configurations : null,
            Bags = grammar.Bags ? loaded.Bags : null,
        };
        RunDeferred();
        loaded.Release();
        return (model, version);
    }

    private void RequireVersion(Element root)
    {
        version = QbxfVersion.Read(root);
        if (version.Major != major || (major == 5 && version.Minor is < 4 or > 14))
            throw new VersionException(version.Major, version.Minor);
        grammar = new(version);
        loaded = new();
        deferred.Clear();
    }

    private void ReadModelSection(Element root)
    {
        ReadBricks(root);
        if (grammar.Configurations) ReadConfigurations(root);
        if (grammar.Bags) ReadBags(root);
    }

    private void RunDeferred()
    {
        foreach (var resolve in deferred) resolve();
        deferred.Clear();
    }

    /// <summary>Files nest without limit, the stack does not, and its overflow would end the program.</summary>
    internal static void CheckDepth()
    {
        if (!RuntimeHelpers.TryEnsureSufficientExecutionStack()) throw new FormatException("The file's elements are nested too deeply");
    }

    /// <summary>The id under which an element is registered.</summary>
    private Reference ReadId(Element element) => ReadReference(element, grammar.Uuids ? "uuid" : "refID");

    /// <summary>What an attribute names.</summary>
    private Reference ReadReference(Element element, string name) =>
        grammar.Uuids ? element.ReadUuidReference(name) : element.ReadReference(name);

    // A reference within an instruction finds the instruction's own copy first.
    private Brick? DereferenceBrick(Reference id, BrickMap? brickMap) => brickMap?.GetBrick(id.Key) ?? loaded.GetBrick(id);
    private Part? DereferencePart(Reference id, BrickMap? brickMap) => brickMap?.GetPart(id.Key) ?? loaded.GetPart(id);
    private Bone? DereferenceBone(Reference id, BrickMap? brickMap) => brickMap?.GetBone(id.Key) ?? loaded.GetBone(id);
}
