/*
 * Registers a file's objects under their ids and resolves references to them. The Add methods for
 * objects with ids refuse a missing or duplicate id with a FormatException; the Get methods return
 * null for no reference. An object must be added before it can be looked up. The tables are taken
 * from a static spare for one read and handed back by Release, after which this instance must no
 * longer use them.
 */
using System.Collections;
using Engine;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace InstructionsLibrary.Reading;

/// <summary>Everything that one place of a file may name in another, for one read. Bricks, parts and bones may be
/// missing when they are looked up; anything else that is named must be there.</summary>
internal sealed class LoadMap
{
    /// <summary>
    /// Limits both what Expect reserves and what Release keeps: tables are kept at exactly 50,000
    /// bricks and dropped at 50,001.
    /// </summary>
    private const int MostBricksKept = 50_000;

    [OutlivesRun("room to work in")] private static Tables? spare;

    /// <summary>
    /// Taking the spare and leaving null is one atomic step, so two reads at once cannot share
    /// tables; the one that finds null makes its own.
    /// </summary>
    private readonly Tables tables = Interlocked.Exchange(ref spare, null) ?? new();

    public List<Configuration> Configurations { get; } = [];
    public BagStructure Bags { get; } = new();
    public List<BrickGroupSystem> BrickGroupSystems { get; } = [];

    /// <summary>Every brick once, in the file's order.</summary>
    public List<Brick> BrickList { get; } = [];

    /// <summary>
    /// Hands the tables on to the next file. Those of a large set are arrays that would cost more to collect than to fill.
    /// </summary>
    public void Release()
    {
        if (BrickList.Count > MostBricksKept) return;
        // Must come before the tables are published in spare, or another read could take them with
        // old entries inside and report false duplicates.
        tables.Clear();
        spare = tables;
    }

    /// <summary>Makes room, so that the tables of a large set need not grow.</summary>
    public void Expect(int brickCount)
    {
        brickCount = Math.Min(brickCount, MostBricksKept); // the count may be wrong
        tables.Bricks.EnsureCapacity(brickCount);
        // Parts and bones get room for one per brick; beyond that their tables grow as usual.
        tables.Parts.EnsureCapacity(brickCount);
        tables.Bones.EnsureCapacity(brickCount);
        BrickList.EnsureCapacity(brickCount);
    }

    public CameraInfo AddCamera(Reference id)
    {
        // A blank uuid was always let through here, unlike everywhere else.
        var camera = new CameraInfo();
        // Replaces the usual IsNone test: only a null or empty key is refused, so one of spaces is
        // stored.
        Store(tables.Cameras, id, camera, "camera", refused: string.IsNullOrEmpty(id.Key));
        if (!id.IsNumber) camera.PersistentId = id.Key!;
        return camera;
    }

    public Brick AddBrick(string? uuid)
    {
        var brick = CreateBrick(uuid);
        brick.PersistentId = uuid;
        return brick;
    }

    /// <summary>A brick with a uuid can be found under both.</summary>
    public Brick AddBrick(int refId, string? uuid)
    {
        Reference number = refId;
        // Without a uuid the brick is found by number only, and its PersistentId is left unset.
        if (string.IsNullOrEmpty(uuid)) return CreateBrick(number);
        // Checked before the brick is made; Store would refuse the number too, but only after the
        // brick had entered BrickList.
        if (number.IsNone) throw Refusal(number, "brick");
        var brick = AddBrick(uuid);
        // Stores the same brick a second time without CreateBrick, which would make and list
        // another. With 7 and "ab", both lead to one brick that stands once in BrickList.
        Store(tables.Bricks, number, brick, "brick");
        return brick;
    }

    private Brick CreateBrick(Reference id)
    {
        var brick = new Brick();
        // Comes before the list is touched, so a refused or duplicate id leaves no brick in
        // BrickList.
        Store(tables.Bricks, id, brick, "brick");
        BrickList.Add(brick);
        return brick;
    }

    /// <summary>
    /// A uuid is also kept on the part, while a number serves only as a table key.
    /// </summary>
    public Part AddPart(Reference id) => Store(tables.Parts, id, id.IsNumber ? new() : new() { PersistentId = id.Key! }, "part");

    public Bone AddBone(Reference id) => Store(tables.Bones, id, id.IsNumber ? new() : new() { PersistentId = id.Key! }, "bone");

    public SubBuild AddSubBuild(Reference id) =>
        Store(tables.SubBuilds, id, id.IsNumber ? new() : new() { PersistentId = id.Key }, "subbuild");

    /// <summary>
    /// Step has no PersistentId, so even a uuid lives on only as the table key.
    /// </summary>
    public Step AddStep(Reference id) => Store(tables.Steps, id, new Step(), "step");

    public Explode AddExplode(Reference id) =>
        Store(tables.Explodes, id, id.IsNumber ? new() : new() { PersistentId = id.Key! }, "explode");

    public BuildingInstruction AddBuildingInstruction(string? uuid) =>
        Store(tables.BuildingInstructions, uuid, new BuildingInstruction { PersistentId = uuid! }, "building instruction");

    /// <summary>
    /// Node types share one table, so a ChoiceNode and a BINode cannot have the same uuid.
    /// </summary>
    public T AddNode<T>(string? uuid) where T : BaseNode, new()
    {
        var node = new T { PersistentId = uuid! };
        Store(tables.Nodes, uuid, node, "BI graph node");
        return node;
    }

    public CameraInfo? GetCamera(Reference id) => id.IsNone ? null : Required(tables.Cameras, id, "camera");
    /// <summary>
    /// Null means either no reference or an unknown id, and the caller cannot tell which.
    /// </summary>
    public Brick? GetBrick(Reference id) => id.IsNone ? null : tables.Bricks.GetValueOrDefault(id.Key!);
    public Part? GetPart(Reference id) => id.IsNone ? null : tables.Parts.GetValueOrDefault(id.Key!);
    public Bone? GetBone(Reference id) => id.IsNone ? null : tables.Bones.GetValueOrDefault(id.Key!);
    public SubBuild? GetSubBuild(Reference id) => id.IsNone ? null : Required(tables.SubBuilds, id, "subbuild");
    public Step? GetStep(Reference id) => id.IsNone ? null : Required(tables.Steps, id, "step");
    public Explode? GetExplode(Reference id) => id.IsNone ? null : Required(tables.Explodes, id, "explode");
    public BaseNode? GetNode(string? uuid) => string.IsNullOrWhiteSpace(uuid) ? null : Required(tables.Nodes, uuid, "BI graph node");

    public BuildingInstruction? GetBuildingInstruction(string? uuid) =>
        string.IsNullOrEmpty(uuid) ? null : Required(tables.BuildingInstructions, uuid, "building instruction");

    /// <summary>
    /// Returns the live list, not a copy: changes to it change BrickList.
    /// </summary>
    public List<Brick> GetBricks() => BrickList;

    /// <summary>Numbered and colour-sorted bags are counted from 1; a second loose bag replaces the first.</summary>
    public Bag AddBag(string? uuid, Bag.BagCategory category, string? name)
    {
        var bag = new Bag(uuid, category, 0, name);
        switch (category)
        {
            case Bag.BagCategory.numbered:
                Bags.Numbered.Add(bag);
                // Read after the Add, so the first bag gets 1 and the second 2. Excluded and loose
                // bags keep the 0 given above.
                bag.Number = (uint)Bags.Numbered.Count;
                break;
            case Bag.BagCategory.colorSorted:
                Bags.ColorSorted.Add(bag);
                bag.Number = (uint)Bags.ColorSorted.Count;
                break;
            case Bag.BagCategory.excluded:
                Bags.Excluded.Add(bag);
                break;
            default:
                Bags.Loose = bag;
                break;
        }
        return bag;
    }

    public Configuration AddConfiguration(ConfigType type)
    {
        var configuration = new Configuration(type);
        Configurations.Add(configuration);
        return configuration;
    }

    private static T Store<T>(Dictionary<string, T> table, Reference id, T item, string kind) =>
        Store(table, id, item, kind, id.IsNone);

    private static T Store<T>(Dictionary<string, T> table, Reference id, T item, string kind, bool refused)
    {
        // Must precede TryAdd, which would meet a null key with an ArgumentNullException instead
        // of a FormatException.
        if (refused) throw Refusal(id, kind);
        return table.TryAdd(id.Key!, item) ? item : throw new FormatException($"Two objects have the {kind} id \"{id.Key}\"");
    }

    /// <summary>
    /// Callers rule out missing references first, since a null key cannot be looked up.
    /// </summary>
    private static T Required<T>(Dictionary<string, T> table, Reference id, string kind) =>
        table.TryGetValue(id.Key!, out var item) ? item : throw new FormatException($"No {kind} has the id \"{id.Key}\"");

    private static FormatException Refusal(Reference id, string kind) =>
        new(id.IsNumber ? $"Invalid refId for {kind}: -1" : $"Empty UUID for {kind}");

    /// <summary>
    /// One table per kind lets a step and a brick use the same id.
    /// </summary>
    private sealed class Tables
    {
        public readonly Dictionary<string, CameraInfo> Cameras = [];
        public readonly Dictionary<string, Brick> Bricks = [];
        public readonly Dictionary<string, Part> Parts = [];
        public readonly Dictionary<string, Bone> Bones = [];
        public readonly Dictionary<string, SubBuild> SubBuilds = [];
        public readonly Dictionary<string, Explode> Explodes = [];
        public readonly Dictionary<string, Step> Steps = [];
        public readonly Dictionary<string, BaseNode> Nodes = [];
        public readonly Dictionary<string, BuildingInstruction> BuildingInstructions = [];

        public void Clear()
        {
            // A table added to this class must be listed here too, or its entries would carry over
            // into the next file.
            foreach (var table in (IDictionary[])[Cameras, Bricks, Parts, Bones, SubBuilds, Explodes, Steps, Nodes, BuildingInstructions])
                table.Clear();
        }
    }
}
