using System.Text;
using InstructionsLibrary;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using ModelToolkit.Queries;
using Shader = InstructionsLibrary.Bricks.SurfaceDescription.Shader;

namespace ModelToolkit.Tests.Queries;

public class QueryTests
{
    private static readonly Part sticker = new()
    {
        PartType = Part.Type.Sticker,
        Surfaces = [new(1, Shader.ShinyPlastic)],
        Sticker = new(new(6123, "1"), new("", "", "7", ""), default, null),
    };

    public static TheoryData<Brick, string, string, string> Keys => new()
    {
        {
            new()
            {
                Design = new(71001, "2"),
                DecorationBrief = new(55, "1"),
                Parts =
                [
                    new() { Surfaces = [new(21, Shader.ShinyPlastic), new(26, Shader.Rubber)], Variant = new(12, "1") },
                    new() { Surfaces = [new(1, Shader.MattePlastic)], Decorations = [new("", "Front", "4711", "")], Variant = new(0, "1") },
                ],
            },
            "_21:ShinyPlastic_26:Rubber_1:MattePlastic_4711:Front", "71001_21:ShinyPlastic_26:Rubber_1:MattePlastic_4711:Front",
            "71001_1255"
        },
        { new() { Design = new(99, "1"), PersistentId = "s1", Parts = [sticker] }, "_s1", "99_6123_7", "s1" },
        { new() { Design = new(5, "1"), Parts = [new()] }, "", "5", "5" },
    };

    [Theory]
    [MemberData(nameof(Keys))]
    public void Keys_say_what_bricks_have_in_common(Brick brick, string colors, string look, string resource) =>
        Assert.Equal((colors, look, resource), (brick.GetColorIdentifier(), brick.UniqueEOPTag(), brick.ResourceTag()));

    [Fact]
    public void Steps_of_sub_builds_come_before_the_step_that_holds_them()
    {
        var experience = Read("""
            <Step uuid="a" name="a"><In brickRef="b1"/><SubBuild uuid="s" name="inner">
                <Step uuid="c" name="c"><In brickRef="b2"/>
                <SubBuild uuid="t"><Step uuid="e" name="e"><In brickRef="b4"/></Step></SubBuild></Step>
                <Step uuid="d" name="d"><In brickRef="b3"/></Step></SubBuild></Step>
            <Step uuid="f" name="f"><In brickRef="b5"/></Step>
            """);
        var root = experience.BuildingInstructions[0].RootSubBuild;
        Assert.Equal("e c d a f", string.Join(' ', root.GetSubBuildSteps().Select(step => step.Name)));
        Assert.Equal("b1 b2 b4 b3 b5", string.Join(' ', root.GetBricks().Select(brick => brick.PersistentId)));
        Assert.Equal([0, 1, 2], new[] { "a", "d", "e" }
            .Select(name => root.GetSubBuildSteps().First(step => step.Name == name).GetDepth()));
        var inside = new List<SubBuild>();
        root.GetAllSubBuilds(inside);
        Assert.Equal(["s", "t"], inside.Select(one => one.PersistentId!));
        Assert.Equal((root, inside[1], null), (root.GetSubBuildById("root"), root.GetSubBuildById("t"), root.GetSubBuildById("x")));
        Assert.Same(inside[0], root.GetSubBuildByName("inner"));
    }

    [Fact]
    public void Loose_bricks_go_to_the_bag_that_is_being_built_from()
    {
        var experience = Read("""
            <Step uuid="a"><In brickRef="b1"/></Step><Step uuid="b"><In brickRef="b2"/><In brickRef="b3"/></Step>
            <Step uuid="c"><In brickRef="b4"/></Step>
            <Step uuid="d"><In brickRef="b5"/><In brickRef="b6"/><In brickRef="b7"/></Step>
            """);
        var root = experience.BuildingInstructions[0].RootSubBuild;
        var bricks = root.GetBricks();
        Bag Numbered(uint number, Brick brick) => new("", Bag.BagCategory.numbered, number, null) { Bricks = [brick] };
        experience.Bags = new()
        {
            Numbered = [Numbered(1, bricks[1]), Numbered(2, bricks[4]), Numbered(2, bricks[5])], // older files repeat numbers
            Loose = new("", Bag.BagCategory.loose, 0, null) { Bricks = [bricks[0], bricks[2], bricks[3], bricks[6]] },
        };
        var given = experience.GetLooseBrickBagMapping(root);
        Assert.Equal(["b3 b4", "b7"], given.Values.Select(list => string.Join(' ', list.Select(brick => brick.PersistentId))));
        Assert.Equal([null, 1u, null, null, 2u, 2u, null], experience.GetBrickBagMapping(bricks).Values.Select(bag => bag?.Number));
    }

    private static BuildingExperience Read(string steps) => BuildingExperienceFactory.Create(new MemoryStream(Encoding.UTF8.GetBytes($"""
        <QBXF versionMajor="9" versionMinor="0"><Bricks>{string.Concat(Enumerable.Range(1, 9).Select(static n =>
            $"""<Brick uuid="b{n}" designID="{n};1"><Part uuid="p{n}" designID="{n};1"><Bone uuid="o{n}"/></Part></Brick>"""))}</Bricks>
        <BuildingInstructions><BuildingInstruction uuid="i"><Steps>{steps}</Steps></BuildingInstruction></BuildingInstructions></QBXF>
        """)), out _);
}
