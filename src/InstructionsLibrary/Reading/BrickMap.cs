/*
 * Indexes bricks with their parts and bones by uuid, in one table per kind. AddFullBrickMapping
 * fills the tables, ReplaceBones keeps them in step when a part gets other bones, and the getters
 * return null for a null or unknown uuid.
 */
using InstructionsLibrary.Bricks;

namespace InstructionsLibrary.Reading;

/// <summary>One instruction's own copies of the bricks that it changes, under the uuids of what they copy.</summary>
internal sealed class BrickMap
{
    private readonly Dictionary<string, Brick> bricks = [];
    private readonly Dictionary<string, Part> parts = [];
    private readonly Dictionary<string, Bone> bones = [];

    public void AddFullBrickMapping(Brick brick)
    {
        Add(bricks, brick.PersistentId!, brick);
        foreach (var part in brick.Parts)
        {
            Add(parts, part.PersistentId, part);
            foreach (var bone in part.Bones) Add(bones, bone.PersistentId, bone);
        }
    }

    public Brick? GetBrick(string? uuid) => uuid is null ? null : bricks.GetValueOrDefault(uuid);
    public Part? GetPart(string? uuid) => uuid is null ? null : parts.GetValueOrDefault(uuid);
    public Bone? GetBone(string? uuid) => uuid is null ? null : bones.GetValueOrDefault(uuid);

    /// <summary>The caller changes the part itself.</summary>
    public void ReplaceBones(Part part, List<Bone> newBones)
    {
        // Takes the old bones from the part, so it must run before the caller assigns the new
        // list. Removing comes first so that a new bone may reuse the uuid of an old one.
        foreach (var bone in part.Bones) bones.Remove(bone.PersistentId);
        foreach (var bone in newBones) Add(bones, bone.PersistentId, bone);
    }

    private static void Add<T>(Dictionary<string, T> table, string uuid, T item)
    {
        // A uuid may occur once per table; a brick and a part may still share one.
        if (!table.TryAdd(uuid, item)) throw new FormatException($"The instruction changes \"{uuid}\" twice");
    }
}
