using System.Numerics;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace InstructionsLibrary.Tests.Reading;

public sealed class StructureTests
{
    [Fact]
    public void Comments_count_as_metadata_and_behaviours_but_white_space_does_not()
    {
        var file = TestFile.Read("7.0", """
            <Meta> <Author name="Mika" year="2"/> <!-- x --> <Tool/> </Meta>
            <BuildingInstruction><Behaviors xml:space="preserve"> <rightVsWrong/> <!-- x --> </Behaviors>
            <Steps><Step refID="1"><Behaviors><RightVsWrong/></Behaviors></Step></Steps></BuildingInstruction>
            """);
        Assert.Equal(["Author", "#comment", "Tool"], file.Metas.Select(meta => meta.Name));
        Assert.Equal([new("name", "Mika"), new("year", "2")], file.Metas[0].Attributes);
        Assert.Equal(["rightVsWrong", "#comment"], file.BuildingInstructions[0].Behaviors.Select(behavior => behavior.Name));
        Assert.False(file.BuildingInstructions[0].RootSubBuild.Steps[0].RightVsWrong); // letter case counts
    }

    [Fact]
    public void Stickers_find_the_part_below_them_wherever_it_stands()
    {
        static Part ReadSticker(string attributes, string place = "", string version = "6.0") => TestFile.ReadModel(version, $"""
            <Bricks><Brick refID="5"><Part refID="5" partType="Sticker" {attributes}>{place}</Part></Brick></Bricks>
            """).Bricks[0].Parts[0];

        var bricks = TestFile.ReadModel("6.0", """
            <Bricks>
              <Brick refID="1"><Part refID="1" partType="Sticker" decoration="300_7:Front">
                <Sticker anchor="1,2" stuckToPartRef="9"/></Part></Brick>
              <Brick refID="2"><Part refID="9"/></Brick>
            </Bricks>
            """).Bricks;
        var sticker = bricks[0].Parts[0].Sticker;
        Assert.Equal((new Identifier(300, null), new Vector2(1, 2)), (sticker.StickerSheet, sticker.Anchor));
        Assert.Same(bricks[1].Parts[0], sticker.PartStuckTo);

        Assert.Equal(new Identifier(500, "1"), ReadSticker("decoration='x:Front' stickerSheetId='500;1'").Sticker.StickerSheet);
        Assert.Equal(Vector2.Zero, ReadSticker("decoration='3_7:Front'", "<Sticker anchor='1,2'/>", "5.11").Sticker.Anchor);
        Assert.EndsWith("<stickersheetid>_<stickernumber> 3007",
            Assert.Throws<FormatException>(() => ReadSticker("decoration='3007:Front'")).Message);
        Assert.Equal("Sticker parts must contain exactly one decoration: Identifier, Id:0, Revision: has invalid decorations: 2",
            Assert.Throws<FormatException>(() => ReadSticker("decoration='3_7:a,3_8:b'")).Message);
    }

    [Fact]
    public void A_copy_of_a_sub_build_may_come_before_its_master()
    {
        var root = TestFile.ReadSteps("8.0", """
            <Step uuid="s1"><MultiBuild masterSubBuildRef="x">
              <MultiBuildBrick actualBrickRef="b2" originalBrickRef="b1"/></MultiBuild></Step>
            <Step uuid="s2"><SubBuild uuid="x"><Step uuid="x1"><In brickRef="b1"/><In brickRef="missing"/></Step></SubBuild></Step>
            """);
        var (copy, master) = (root.Steps[0].MultiBuilds[0], root.Steps[1].SubBuilds[0]);
        Assert.Same(master, copy.Master);
        Assert.Same(copy, Assert.Single(master.MultiBuilds));
        Assert.Equal(2, master.Multiplier);
        Assert.Same(Assert.Single(master.Steps[0].InBricks).Brick, copy.BrickMap[copy.Bricks[0]]);
    }

    [Fact]
    public void Bags_count_by_category()
    {
        var bags = TestFile.Read("7.0", """
            <Bags><NumberedBag name="a"/><ColorSortedBag/><NumberedBag name="b"/><ExcludedBag/>
              <LooseBag uuid="l1"/><LooseBag uuid="l2"/></Bags>
            <BuildingInstruction/>
            """).Bags;
        Assert.Equal([(1u, "a"), (2u, "b")], bags.Numbered.Select(bag => (bag.Number, bag.Name!)));
        Assert.Equal((1u, 0u, "l1"), (bags.ColorSorted[0].Number, bags.Excluded[0].Number, bags.Loose.UUID));
        Assert.Equal(Bag.BagCategory.loose, TestFile.Read("7.0", "<BuildingInstruction/>").Bags.Loose.Category);
    }

    [Fact]
    public void A_graph_orders_the_instructions_of_a_file()
    {
        const string Instructions =
            """<BuildingInstructions><BuildingInstruction uuid="a"/><BuildingInstruction uuid="b"/></BuildingInstructions>""";
        static BuildingExperience Read(string graph) => TestFile.Read("8.0", $"{Instructions}<BIGraph>{graph}</BIGraph>");

        var file = Read("""
            <GraphNode uuid="g">
              <Dependency predecessorRef="c" successorRef="n3"/>
              <ChoiceNode uuid="c"><BINode uuid="n1" buildingInstructionRef="a"/><BINode uuid="n2" buildingInstructionRef="b"/></ChoiceNode>
              <BINode uuid="n3"/>
            </GraphNode>
            """);
        var choice = Assert.IsType<ChoiceNode>(file.Graph!.Children[0]);
        Assert.Equal(file.BuildingInstructions, choice.Children.Cast<BINode>().Select(node => node.BI));
        Assert.Same(file.Graph, choice.Parent);
        Assert.Equal((choice, file.Graph.Children[1]), (file.Graph.Dependencies[0].Predecessor, file.Graph.Dependencies[0].Successor));

        Assert.Equal("The root of a BI Graph must be a GraphNode",
            Assert.Throws<FormatException>(() => Read("<BINode uuid='n'/>")).Message);
        Assert.Equal("A BI Graph must have a single root node",
            Assert.Throws<FormatException>(() => Read("<GraphNode uuid='n'/><GraphNode uuid='m'/>")).Message);
        Assert.Throws<FormatException>(() => Read("""
            <GraphNode uuid="g"><GraphNode uuid="early"><Dependency predecessorRef="late"/></GraphNode><GraphNode uuid="late"/></GraphNode>
            """));
    }
}
