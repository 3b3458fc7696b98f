using System.Numerics;
using InstructionsLibrary.Bricks;

namespace InstructionsLibrary.Tests.Reading;

/// <summary>From version 9 on, an instruction can change bricks without affecting other instructions.</summary>
public sealed class OverrideTests
{
    private const string Bricks = """
        <Bricks>
          <Brick uuid="b" designID="1;1">
            <Part uuid="p" designID="10;1" decoration="old:Front">
              <Bone uuid="o1"/><Bone uuid="o2"/>
              <Variant variantID="11;1"><Bone uuid="v1" position="5,0,0"/></Variant>
            </Part>
            <Part uuid="q" designID="20;1"><Bone uuid="o3" position="3,0,0"/></Part>
          </Brick>
          <Brick uuid="s"><Part uuid="sticker" partType="Sticker" decoration="1_1:Front">
            <Sticker anchor="1,1" stuckToPartRef="p"/></Part></Brick>
        </Bricks>
        """;

    private static List<Brick[]> ReadInstructions(string overrides)
    {
        const string Steps = """<In brickRef="b"/><In brickRef="s"/>""";
        return [.. TestFile.Read("9.0", $"""
            {Bricks}
            <BuildingInstructions>
              <BuildingInstruction uuid="changed"><Configuration>{overrides}</Configuration>
                <Steps><Step uuid="1">{Steps}</Step></Steps></BuildingInstruction>
              <BuildingInstruction uuid="plain"><Steps><Step uuid="2">{Steps}</Step></Steps></BuildingInstruction>
            </BuildingInstructions>
            """).BuildingInstructions.Select(instruction =>
                instruction.RootSubBuild.Steps[0].InBricks.Select(into => into.Brick).ToArray())];
    }

    [Fact]
    public void A_changed_part_is_a_copy_that_only_its_instruction_shows()
    {
        var instructions = ReadInstructions("""
            <Part partRef="p" variantID="11;1" decoration=""/><Part partRef="q" decoration="a:x,b:y"/><Bone boneRef="o3"/>
            """);
        var (changed, plain) = (instructions[0][0], instructions[1][0]);
        Assert.Same(plain, changed.OriginalBrick);
        Assert.Equal((new Identifier(11, "1"), new Identifier(10, "1")), (changed.Parts[0].Shape, plain.Parts[0].Shape));
        Assert.Equal(["v1"], changed.Parts[0].Bones.Select(bone => bone.PersistentId));
        Assert.Equal(["o1", "o2"], plain.Parts[0].Bones.Select(bone => bone.PersistentId));
        Assert.NotSame(plain.Parts[0].GetShapeSpecificBones(new(11, "1"))[0], changed.Parts[0].Bones[0]);
        Assert.Equal("old", Assert.Single(changed.Parts[0].Decorations).ImageId);
        Assert.Equal((2, 0), (changed.Parts[1].Decorations.Count, plain.Parts[1].Decorations.Count));
        Assert.Equal((Vector3.Zero, new Vector3(3, 0, 0)), (PlaceOf(changed), PlaceOf(plain))); // a missing position is the origin

        static Vector3 PlaceOf(Brick brick) => brick.Parts[1].Bones[0].Transformation.Position.Value;
    }

    [Fact]
    public void A_changed_sticker_sits_on_the_instructions_own_copy()
    {
        var instructions = ReadInstructions("""
            <Part partRef="sticker"><Sticker anchor="7" stuckToPartRef="p"/></Part><Part partRef="p"/>
            """);
        var sticker = instructions[0][1].Parts[0].Sticker;
        Assert.Same(instructions[0][0].Parts[0], sticker.PartStuckTo);
        Assert.Equal(Vector2.One, sticker.Anchor);
        Assert.Same(instructions[1][0].Parts[0], instructions[1][1].Parts[0].Sticker.PartStuckTo);

        Assert.Null(ReadInstructions("""<Part partRef="sticker"><Sticker/></Part>""")[0][1].Parts[0].Sticker.PartStuckTo);
    }

    [Fact]
    public void A_bone_of_a_shape_that_is_not_shown_cannot_change_a_copied_brick()
    {
        var alone = ReadInstructions("""<Bone boneRef="v1" position="9,9,9"/>""")[0][0];
        Assert.NotNull(alone.OriginalBrick);
        Assert.Equal(Vector3.Zero, alone.Parts[0].Bones[0].Transformation.Position.Value);
        Assert.Throws<FormatException>(() => ReadInstructions("""<Part partRef="q"/><Bone boneRef="v1"/>"""));
        Assert.Throws<FormatException>(() => ReadInstructions("""<Part partRef="missing"/>"""));
        Assert.Throws<FormatException>(() => ReadInstructions("""<Bone/>"""));
    }
}
