/*
 * Reads the bricks with their parts, stickers and bones, and the groups that sort those bricks.
 * ReadBricks registers each brick in loaded before it descends to parts and bones, which are
 * registered in turn, so that later sections can find them by reference. Groups look bricks up and
 * therefore need ReadBricks to have run. The grammar decides how identifiers, references and
 * variants are written. A sticker may lie on a part that is read later, so that link is left to
 * the deferred actions.
 */
using System.Numerics;
using InstructionsLibrary.Bricks;

namespace InstructionsLibrary.Reading;

internal partial class QbxfLoader
{
    private static List<Meta> ReadMetas(Element element)
    {
        var metas = new List<Meta>();
        foreach (var child in element.Child("Meta").Children) metas.Add(new() { Name = child.Name, Attributes = child.Attributes });
        return metas;
    }

    /// <summary>Null for an element without behaviours, as most are.</summary>
    private static List<Behavior>? ReadBehaviors(Element element)
    {
        var list = element.Child("Behaviors");
        // Null tells a missing list from one that is present but empty, which gives an empty list.
        if (!list.Exists) return null;
        var behaviors = new List<Behavior>();
        foreach (var child in list.Children) behaviors.Add(new() { Name = child.Name, Attributes = child.Attributes });
        return behaviors;
    }

    /// <param name="revisionName">The attribute that held the revision before identifiers did.</param>
    private Identifier ReadIdentifier(Element element, string idName, string? revisionName = null)
    {
        // Older grammars keep the number and the revision in two attributes; a caller that passes
        // no revisionName gets a null revision.
        if (!grammar.RevisionsInIdentifiers)
            return new(element.ReadInt(idName), revisionName is null ? null : element.ReadString(revisionName));
        if (!element.TryRead(idName, out var text)) return default;
        // Number and revision share one text here: "3001;2" gives id 3001 and revision "2", while
        // a text that can't be split is a format error. Revision "1" reuses the literal instead of
        // allocating a new string from the span.
        return GenericParser.SplitInTwo(text, ';', out var id, out var revision)
            ? new(GenericParser.ParseInt(id, idName), revision is "1" ? "1" : revision.ToString())
            : throw new FormatException($"Invalid identifier {text}");
    }

    /// <summary>
    /// Null means that the attribute is absent, which ReadIdentifier alone would not show, as it
    /// returns a default identifier in that case.
    /// </summary>
    private Identifier? ReadOptionalIdentifier(Element element, string idName, string? revisionName = null) =>
        element.Has(idName) ? ReadIdentifier(element, idName, revisionName) : null;

    private void ReadBricks(Element root)
    {
        loaded.Expect(root.Child("Bricks").ChildCount);
        foreach (var element in root.Child("Bricks").ChildrenNamed("Brick"))
        {
            var uuid = element.ReadString("uuid");
            // With Uuids the uuid is the key that references use. Otherwise refID is the key, and
            // the uuid is passed along only if the grammar has BrickUuids; PersistentId takes it
            // in both cases.
            var brick = grammar.Uuids
                ? loaded.AddBrick(uuid)
                : loaded.AddBrick(element.ReadReference("refID"), grammar.BrickUuids ? uuid : null);
            brick.Design = ReadIdentifier(element, "designID", "version");
            brick.PersistentId = uuid;
            brick.DecorationBrief = ReadIdentifier(element, "decorationBriefId", "decorationBriefVersion");
            brick.ItemNos = element.ReadString("itemNos");
            brick.Behaviors = ReadBehaviors(element);
            ReadParts(element, brick);
        }
    }

    private void ReadParts(Element brickElement, Brick brick)
    {
        brick.Parts.EnsureCapacity(brickElement.ChildCount);
        foreach (var element in brickElement.ChildrenNamed("Part"))
        {
            var part = loaded.AddPart(ReadId(element));
            brick.Parts.Add(part);
            part.Parent = brick;
            element.ReadSurfaceDescriptions("materials", part.Surfaces);
            part.PartType = element.ReadPartType("partType");
            part.Variant = ReadOptionalIdentifier(element, "variantID", "version");
            // The version attribute is the variant's where there is one.
            part.Design = ReadIdentifier(element, "designID", part.Variant is null ? "version" : null);
            // PartType must be set by now, as it picks the branch. A sticker keeps its decoration
            // in part.Sticker; another part has its Decorations replaced only if the list isn't
            // empty.
            if (part.PartType == Part.Type.Sticker) ReadSticker(element, part);
            else if (element.ReadDecorationDescriptions("decoration") is { Count: > 0 } decorations) part.Decorations = decorations;

            // Bones directly below the part are filed under the shape of the part itself, those
            // below a Variant under its variantID, so one part can hold bones of several shapes.
            ReadBones(element, part, part.Shape);
            if (!grammar.VariantBones) continue;
            foreach (var variant in element.ChildrenNamed("Variant")) ReadBones(variant, part, ReadIdentifier(variant, "variantID"));
        }
    }

    private void ReadSticker(Element element, Part part)
    {
        var decorations = element.ReadDecorationDescriptions("decoration");
        // The list pattern matches exactly one entry, so a sticker with no decoration fails just
        // like one with two.
        if (decorations is not [var decoration])
            throw new FormatException(
                $"Sticker parts must contain exactly one decoration: {part.Design} has invalid decorations: {decorations.Count}");

        var sheet = ReadIdentifier(element, "stickerSheetId", "stickerSheetVersion");
        // Without a sheet id of its own, the sticker takes it from the image id: "6012_3" gives
        // sheet 6012 with no revision. An image id without exactly one underscore is a format
        // error.
        if (sheet.Id == 0)
            sheet = decoration.ImageId.Split('_') is [var sheetId, _]
                ? new(GenericParser.ParseInt(sheetId, "decoration"), null)
                : throw new FormatException(
                    $"Sticker image id is not in the expected format <stickersheetid>_<stickernumber> {decoration.ImageId}");

        // This basic sticker, with a zero anchor and no part below it, is what remains if the
        // grammar has no sticker places or the element is missing.
        part.Sticker = new(sheet, decoration, Vector2.Zero, null);
        var place = element.Child("Sticker");
        if (!grammar.StickerPlaces || !place.Exists) return;
        part.Sticker = part.Sticker with { Anchor = place.ReadVector2("anchor") };
        var below = ReadReference(place, "stuckToPartRef");
        // The part below may stand later in the file, so it is looked up when the deferred actions
        // run. The action starts from the sticker as it is at that moment and changes only
        // PartStuckTo.
        deferred.Add(() => part.Sticker = part.Sticker with { PartStuckTo = loaded.GetPart(below) });
    }

    private void ReadBones(Element element, Part part, Identifier shape)
    {
        if (!element.Child("Bone").Exists) return;
        // The list belongs to one shape of the part, and reading adds to what it holds, hence the
        // count in the capacity.
        var bones = part.GetShapeSpecificBones(shape);
        bones.EnsureCapacity(bones.Count + element.ChildCount);
        foreach (var child in element.ChildrenNamed("Bone"))
        {
            var bone = loaded.AddBone(ReadId(child));
            bones.Add(bone);
            (bone.Parent, bone.Shape) = (part, shape);
            bone.Transformation = child.ReadTransformation();
            bone.Behaviors = ReadBehaviors(child);
        }
    }

    private void ReadGroupSystems(Element root)
    {
        foreach (var element in root.Child("GroupSystems").ChildrenNamed("BrickGroupSystem")) ReadBrickGroupSystem(element);
    }

    private void ReadBrickGroupSystem(Element element)
    {
        var system = new BrickGroupSystem { Name = element.ReadString("name") };
        foreach (var child in element.ChildrenNamed("Group"))
        {
            var group = new BrickGroup { Name = child.ReadString("name"), Behaviors = ReadBehaviors(child) };
            // With Uuids a group names its bricks by child elements and has an identifier of its
            // own; before that, it lists their numbers in one attribute.
            if (grammar.Uuids)
            {
                group.PersistentId = child.ReadString("uuid");
                group.Bricks.AddRange(ReadBrickRefs(child));
            }
            else
                foreach (var reference in child.ReadIntList("brickRefs"))
                    group.Bricks.Add(loaded.GetBrick(reference));
            system.Groups.Add(group);
        }
        loaded.BrickGroupSystems.Add(system);
    }

    /// <summary>The bricks that an element's "Brick" children name. Names of missing bricks are passed over.</summary>
    private List<Brick> ReadBrickRefs(Element element, BrickMap? brickMap = null)
    {
        // The parameter hides the loader's own brickMap: a caller that passes none works with
        // null, not with the copies of the current instruction.
        var bricks = new List<Brick>();
        foreach (var child in element.ChildrenNamed("Brick"))
            if (DereferenceBrick(child.ReadUuidReference("brickRef"), brickMap) is { } brick)
                bricks.Add(brick);
        return bricks;
    }
}
