using InstructionsLibrary.Bricks;

namespace InstructionsLibrary.Reading;

// One instruction may show a part in another variant, decoration or pose. It then has its own copy of the brick,
// and the bricks of the file and of the other instructions stay as they are.
internal partial class QbxfLoader
{
    private void ReadOverrides(Element instruction, BrickMap brickMap)
    {
        var overrides = instruction.Child("Configuration");
        foreach (var element in overrides.ChildrenNamed("Part")) ReadPartOverrides(element, brickMap);
        foreach (var element in overrides.ChildrenNamed("Bone")) ReadBoneOverrides(element, brickMap);
    }

    private void ReadPartOverrides(Element element, BrickMap brickMap)
    {
        var id = element.ReadUuidReference("partRef");
        var original = loaded.GetPart(id) ?? throw new FormatException($"A changed part names no part: \"{id}\"");
        if (brickMap.GetPart(id) is null) brickMap.AddFullBrickMapping(original.Parent!.Clone());
        var part = brickMap.GetPart(id)!;

        if (ReadOptionalIdentifier(element, "variantID") is { } variant)
        {
            var bones = original.CopyBones(variant, part);
            brickMap.ReplaceBones(part, bones);
            part.ReplaceBones(bones, variant);
        }
        if (element.ReadDecorationDescriptions("decoration") is { Count: > 0 } decorations) part.Decorations = decorations;
        var place = element.Child("Sticker");
        if (!place.Exists || part.PartType != Part.Type.Sticker) return;
        var sticker = part.Sticker with { Anchor = place.ReadOptionalVector2("anchor") ?? part.Sticker.Anchor };
        part.Sticker = sticker;
        var below = place.ReadUuidReference("stuckToPartRef");
        deferred.Add(() => part.Sticker = sticker with { PartStuckTo = DereferencePart(below, brickMap) });
    }

    private void ReadBoneOverrides(Element element, BrickMap brickMap)
    {
        var id = element.ReadUuidReference("boneRef");
        if (brickMap.GetBone(id) is null)
        {
            var original = loaded.GetBone(id) ?? throw new FormatException($"A changed bone names no bone: \"{id}\"");
            brickMap.AddFullBrickMapping(original.Parent!.Parent!.Clone());
        }
        // A bone of a shape that the part does not show has no copy.
        if (brickMap.GetBone(id) is { } bone) bone.Transformation = element.ReadTransformation();
    }
}
