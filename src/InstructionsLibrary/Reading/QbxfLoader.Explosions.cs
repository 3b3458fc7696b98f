/*
 * Reads explosions: which parts move, their variants and deformations, and the arrows that point
 * at them. ReadExplosions decides where an explosion belongs and descends where the grammar nests
 * them; ReadExplode fills in a single one. It collects the parts first, because variants,
 * deformations and arrows are then attached through the byPart table. References go through
 * brickMap, so an instruction with its own copies of bricks gets those copies.
 */
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Geometry;
using InstructionsLibrary.Instructions;

namespace InstructionsLibrary.Reading;

internal partial class QbxfLoader
{
    // Early files write explosions side by side, a nested one naming its parent. In versions 5.6 to 7 an explosion
    // that still does so belongs to no list: files of that time rely on it.
    private void ReadExplosions(Element element, Explode? parent, List<Explode> explosions)
    {
        CheckDepth();
        foreach (var child in element.ChildrenNamed("Explode"))
        {
            var explosion = ReadExplode(child, parent);
            // Without nesting, parent is null here: an explosion that names no parent joins the
            // list, and one that names a parent goes to that parent's Explosions below.
            if (explosion.Parent == parent) explosions.Add(explosion);
            if (grammar.NestedExplosions) ReadExplosions(child, explosion, explosion.Explosions);
            else explosion.Parent?.Explosions.Add(explosion);
        }
    }

    private Explode ReadExplode(Element element, Explode? parent)
    {
        var explosion = loaded.AddExplode(ReadId(element));
        explosion.RigTransformation = element.ReadTransformation();
        explosion.ExplodedTransformation = element.ReadTransformation("explosion");
        explosion.Name = element.ReadString("name");
        // An enclosing explosion wins over parentRef. The attribute is only looked at in grammars
        // without Uuids, and it can find only explosions that have been registered so far.
        explosion.Parent = parent ?? (grammar.Uuids ? null : loaded.GetExplode(element.ReadReference("parentRef")));
        // The explosion is registered before its parent is looked up, so it can find itself; left
        // in place, that would make a cycle.
        if (explosion.Parent == explosion) explosion.Parent = null;

        // What follows goes to the first entry of a part that is listed twice.
        var byPart = new Dictionary<Part, ExplodedPart>();
        foreach (var part in ReadExplodedParts(element))
        {
            var exploded = new ExplodedPart { Parent = explosion, Part = part };
            explosion.ExplodedParts.Add(exploded);
            byPart.TryAdd(part, exploded);
        }
        foreach (var child in element.ChildrenNamed("PartVariant"))
        {
            // Here alone, a number that is left out is 0.
            Reference id = grammar.Uuids ? child.ReadUuidReference("partRef") : child.ReadInt("partRef");
            Exploded(child, id).Variant = ReadOptionalIdentifier(child, "variantID");
        }
        // Deformations of other part types are passed over without an error. A Flex one must name
        // a part of this explosion.
        foreach (var child in element.ChildrenNamed("PartDeformation"))
            if (child.ReadPartType("type") == Part.Type.Flex)
            {
                var exploded = Exploded(child, ReadReference(child, "partRef"));
                exploded.PartDeformation = new SkeletalDeformation(exploded.Part, ReadDeformedBones(child, exploded.Part));
            }
        foreach (var child in element.ChildrenNamed("Arrow"))
        {
            var arrow = ReadArrow(child);
            var bone = arrow.Bone = DereferenceBone(ReadReference(child, "boneRef"), brickMap);
            // The arrow needs a bone that resolves, whose part shows it, and that part must be
            // listed in this explosion. Failing any of these is a format error, as the arrow would
            // have no entry to hang on.
            if (bone?.Parent is not { } part || !part.Shows(bone) || !byPart.TryGetValue(part, out var exploded))
                throw new FormatException($"An arrow of explosion \"{explosion.Name}\" names no bone of its parts");
            exploded.Arrows.Add(arrow);
        }
        return explosion;

        // Finds the entry for a referenced part. A reference that resolves to nothing and one to a
        // part outside this explosion both throw.
        ExplodedPart Exploded(Element child, Reference id) =>
            DereferencePart(id, brickMap) is { } part && byPart.TryGetValue(part, out var exploded)
                ? exploded
                : throw new FormatException($"A {child.Name} of explosion \"{explosion.Name}\" names none of its parts");
    }

    private IEnumerable<Part> ReadExplodedParts(Element element) => grammar.Uuids
        ? ReadPartRefs(element)
        : element.Child("Parts").ReadIntList("partRefs").Select(reference => loaded.GetPart(reference)).OfType<Part>();

    /// <summary>
    /// References that resolve to no part are left out, as they are in the older number lists,
    /// where OfType drops the nulls.
    /// </summary>
    private List<Part> ReadPartRefs(Element element)
    {
        var parts = new List<Part>();
        foreach (var child in element.ChildrenNamed("Part"))
            if (DereferencePart(child.ReadUuidReference("partRef"), brickMap) is { } part)
                parts.Add(part);
        return parts;
    }

    /// <summary>
    /// Bones are named by their place in part.Bones: a part of 4 bones accepts 0 to 3. A bone may
    /// appear once only, so that no pose silently replaces another.
    /// </summary>
    private static Dictionary<Bone, Transformation> ReadDeformedBones(Element element, Part part)
    {
        var deformed = new Dictionary<Bone, Transformation>();
        foreach (var child in element.ChildrenNamed("Bone"))
        {
            var index = child.ReadInt("index");
            if (index < 0 || index >= part.Bones.Count)
                throw new FormatException($"A part of {part.Bones.Count} bones has no bone {index}");
            if (!deformed.TryAdd(part.Bones[index], child.ReadTransformation()))
                throw new FormatException($"Bone {index} is deformed twice");
        }
        return deformed;
    }
}
