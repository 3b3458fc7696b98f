using Engine;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Steps;
using ModelToolkit.Queries;
using static InstructionsPlatform.Steps.MultiBuildOptions;

namespace InstructionsPlatform.Tests.Timeline;

public sealed class TimelineTests : IDisposable
{
    private const string Copies = """
        <Step uuid="s1" name="S1">
          <SubBuild uuid="x" name="X"><Step uuid="x1" name="X1"><In brickRef="b1"/></Step></SubBuild>
          <SubBuild uuid="y" name="Y"><Step uuid="y1" name="Y1"><In brickRef="b3"/></Step></SubBuild>
          <MultiBuild masterSubBuildRef="x"><MultiBuildBrick actualBrickRef="b2" originalBrickRef="b1"/></MultiBuild>
          <MultiBuild masterSubBuildRef="y"><MultiBuildBrick actualBrickRef="b4" originalBrickRef="b3"/></MultiBuild>
          <In brickRef="b9"/>
        </Step>
        """;

    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    [Theory]
    [InlineData(Expand | RenameSteps, "x0:X1,x1 x1:X1_M1,x1_M1 y0:Y1,y1 y1:Y1_M1,y1_M1")]
    [InlineData(Expand, "x0:X1,x1 x1:X1,x1 y0:Y1,y1 y1:Y1,y1")]
    [InlineData(None, "x0:X1,x1 y0:Y1,y1")]
    public void Each_copy_of_a_sub_build_has_steps_of_its_own(MultiBuildOptions options, string expected)
    {
        var step = Tree(Copies, options).Steps[0];
        Assert.Equal(expected, string.Join(' ',
            step.SubBuilds.Select(copy => $"{copy.Id}{copy.MultibuildIndex}:{copy.Steps[0].Name},{copy.Steps[0].Id}")));
        Assert.All(step.SubBuilds, copy => Assert.Same(copy, copy.Steps[0].FindParentMultiBuild()));
        Assert.Equal((null, -1), (step.FindParentMultiBuild(), step.GetFirstAncestorMultiBuildIndex()));
    }

    [Fact]
    public void Each_copy_takes_its_own_bricks()
    {
        var experience = SmallModel.Read(Copies);
        var root = experience.BuildingInstructions[0].RootSubBuild;
        var scene = SmallModel.PutIntoScene(experience.BuildingInstructions[0].RootSubBuild.GetBricks());
        foreach (var copy in SubBuildInfo.Root(root, Expand).Steps[0].SubBuilds)
        {
            copy.Steps[0].Bricks = [.. copy.Steps[0].GetInBricks().Select(brick => scene[brick])];
            Assert.Equal((copy.Id, copy.MultibuildIndex) switch { ("x", 0) => "b1", ("x", 1) => "b2", ("y", 0) => "b3", _ => "b4" },
                Assert.Single(copy.Steps[0].GetMultiBuildActualBricks()).PersistentId);
        }
    }

    [Fact]
    public void A_copy_within_a_copy_leads_to_the_innermost_brick()
    {
        var outer = Tree("""
            <Step uuid="s1" name="S1">
              <SubBuild uuid="o" name="Outer"><Step uuid="o1" name="O1">
                <SubBuild uuid="i" name="Inner"><Step uuid="i1" name="I1"><In brickRef="b1"/></Step></SubBuild>
                <MultiBuild masterSubBuildRef="i"><MultiBuildBrick actualBrickRef="b2" originalBrickRef="b1"/></MultiBuild>
              </Step></SubBuild>
              <MultiBuild masterSubBuildRef="o">
                <MultiBuildBrick actualBrickRef="b3" originalBrickRef="b1"/><MultiBuildBrick actualBrickRef="b4" originalBrickRef="b2"/>
              </MultiBuild>
            </Step>
            """, Expand | RenameSteps).Steps[0].SubBuilds;
        var inner = outer.SelectMany(copy => copy.Steps[0].SubBuilds).Select(copy => copy.Steps[0]).ToArray();
        Assert.Equal(["I1", "I1_M1", "I1_M1", "I1_M1_M1"], inner.Select(step => step.Name));
        var scene = SmallModel.PutIntoScene(inner[0].GetInBricks()).Values.Single();
        foreach (var step in inner) step.Bricks = [scene];
        Assert.Equal(["b1", "b2", "b3", "b4"], inner.Select(step => step.GetMultiBuildActualBricks().Single().PersistentId));
    }

    [Fact]
    public void Steps_know_their_special_moments()
    {
        var steps = Tree("""
            <Step uuid="1"><Behaviors><onCLICKnow/><noEop/><rightVsWrong/></Behaviors><In brickRef="b1"/><ExtraView uuid="e"/></Step>
            <Step uuid="2"><Behaviors><noEOP/><rightVsWrong/><basicCustomization/></Behaviors>
              <In brickRef="b2"/><ExtraView uuid="e"/><ExtraView uuid="f"/></Step>
            <Step uuid="3"><RealSizeView uuid="r"/><EndOnHighView uuid="h"/><SubBuild uuid="x"><Step uuid="4"/></SubBuild></Step>
            """, None).Steps;
        Assert.Equal((true, false, false), (steps[0].HasClickIcon, steps[0].DontShowEop, steps[0].HasRightVsWrong));
        Assert.Equal((false, true, true, true),
            (steps[1].HasEopContent, steps[1].DontShowEop, steps[1].HasRightVsWrong, steps[1].HasCustomization));
        Assert.Equal((true, true), (steps[2].HasAlignmentValidation, steps[2].HasEopContent));
        Assert.Equal([ViewType.RealSize, ViewType.EndOnHigh], steps[2].AllMainViews.Select(view => view.Type));
        Assert.Same(steps[2].RealSizeViews[0], steps[2].CurrentView);
        Assert.False(steps[0].HasFmp());
        steps[0].AdvancedCallouts = new AdvCalloutsStep();
        Assert.True(steps[0].HasFmp());
    }

    [Fact]
    public void A_view_takes_the_state_of_its_sub_build_and_changes_it()
    {
        var experience = SmallModel.Read("""
            <Step uuid="1"><In brickRef="b1"/><In brickRef="b2"/><In brickRef="b3"/><In brickRef="b4"/>
              <Added><Brick brickRef="b3"/><Brick brickRef="b4"/></Added><Removed><Brick brickRef="b1"/></Removed>
              <Ghosted opacity="0.5"><Brick brickRef="b4"/></Ghosted>
            </Step>
            """);
        var root = experience.BuildingInstructions[0].RootSubBuild;
        var scene = SmallModel.PutIntoScene(root.GetBricks());
        var all = root.GetBricks().Select(brick => scene[brick]).ToArray();
        var view = (BiViewInfo)SubBuildInfo.Root(root, None).Steps[0].MainView;
        view.SetBricksState(all[..2], all[2..], scene);
        Assert.Equal(("b2 b3", "b1", "b4"),
            (SmallModel.Names(view.ActiveBricks), SmallModel.Names(view.InactiveBricks), SmallModel.Names(view.GhostableBricks)));
        Assert.Throws<KeyNotFoundException>(() => view.SetBricksState([], [], SmallModel.PutIntoScene([])));
        Assert.Equal("b2 b3", SmallModel.Names(view.ActiveBricks));
    }

    [Fact]
    public void Sub_builds_and_steps_are_found_by_name_and_copy()
    {
        var data = new TimelineData
        {
            RootSubBuild = Tree($"""
                <Step uuid="s0" name="S0"><SubBuild uuid="a" name="A"><Step uuid="a1" name="A1">
                  <SubBuild uuid="deep" name="B"><Step uuid="d1" name="D1"/></SubBuild>
                </Step></SubBuild></Step>
                <Step uuid="s9" name="S9"><SubBuild uuid="flat" name="B"><Step uuid="f1" name="F1"/></SubBuild></Step>
                {Copies}
                """, Expand),
        };
        Assert.Equal(("flat", "deep"), (data.GetSubBuildByNameFromRootBF("B", 0)?.Id, data.GetSubBuildByNameFromRootDF("B", 0)?.Id));
        Assert.Equal(1, data.GetSubBuildByNameFromRootBF("X", 1)?.MultibuildIndex);
        Assert.Same(data.RootSubBuild, data.GetSubBuildByNameFromRootBF("", 7));
        Assert.Null(data.GetSubBuildByIdFromRoot("x", 2));
        Assert.Equal("S0", data.GetSubBuildByIdFromRoot("deep", 0)?.RootSubBuildName);

        foreach (var copy in data.RootSubBuild.Steps[2].SubBuilds) data.Steps.AddRange(copy.Steps);
        data.Steps.AddRange(data.RootSubBuild.Steps);
        Assert.Equal([0, 0, 1], new[] { -1, 0, 1 }.Select(index => data.GetStepByName("X1", index)!.GetFirstAncestorMultiBuildIndex()));
        Assert.NotNull(data.GetStepById("s1", 0));
        Assert.Null(data.GetStepById("s1", 1));
    }

    private static SubBuildInfo Tree(string steps, MultiBuildOptions options) =>
        SubBuildInfo.Root(SmallModel.Read(steps).BuildingInstructions[0].RootSubBuild, options);
}
