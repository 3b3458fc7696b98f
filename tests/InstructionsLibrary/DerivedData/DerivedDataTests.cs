/*
 * Reads short instruction files written inline and checks what the model derives from them: the
 * order of steps, the cameras, fittings, arrow designs and poses that a step takes over from its
 * surroundings, the bags of older files, and the copies of repeated sub-builds. TestFile turns
 * each text into a model, and the version it is given can change how the same markup is
 * understood. Each test builds its own model, so they share no state.
 */
using System.Numerics;
using InstructionsLibrary.Geometry;

namespace InstructionsLibrary.Tests.DerivedData;

public sealed class DerivedDataTests
{
    [Fact]
    public void Sub_builds_come_before_the_step_that_uses_them()
    {
        var root = TestFile.ReadSteps("8.0", """
            <Step uuid="1" name="S1"/>
            <Step uuid="2" name="S2"><SubBuild uuid="x"><Step uuid="3" name="X1"/><Step uuid="4" name="X2"/></SubBuild></Step>
            """);
        // S2 holds the sub-build, so X1 and X2 come before it. The index counts through the whole
        // sequence from 0 and does not start again inside a sub-build.
        Assert.Equal(["S1", "X1", "X2", "S2"], root.ChronologicalSteps.Select(step => step.Name));
        Assert.Equal([0, 1, 2, 3], root.ChronologicalSteps.Select(step => step.ChronologicalIndex));
        Assert.Equal(["X1", "X2"], root.Steps[1].SubBuilds[0].ChronologicalSteps.Select(step => step.Name));
    }

    [Fact]
    public void Cameras_come_from_the_step_before_or_the_sub_build()
    {
        var steps = TestFile.Read("7.0", """
            <Cameras><Camera refID="1" name="Named"/></Cameras>
            <BuildingInstruction><Steps cameraType="StandardReverse" cameraDistance="99">
              <Step refID="1" cameraDistance="10" cameraFocusPoint="1,2,3"/>
              <Step refID="2" cameraRef="1"/>
              <Step refID="3"><ExtraView/><RealSizeView cameraFocusPoint="1,2,3" cameraDistance="7"/></Step>
              <Step refID="4" cameraType="Standard"/>
            </Steps></BuildingInstruction>
            """).BuildingInstructions[0].RootSubBuild.Steps;
        var first = steps[0].View.Camera;
        // The step's own distance of 10 wins over the 99 given for all steps.
        Assert.Equal(("standard camera", 25.36f, 10f), (first.Name, first.HorizontalFieldOfView, first.Distance));
        // Seen from the focus (1, 2, 3), the camera is offset by (4.6871, 5.7630, 6.6946), which
        // has the length 10, the camera distance.
        Assert.Equal(0, (first.Transformation.Position.Value - new Vector3(5.6871f, 7.7630f, 9.6946f)).Length(), 1e-3f);
        Assert.Equal("Named", steps[1].View.Camera.Name);
        // Step 3 says nothing about a camera, so it and its extra view get the very object that
        // step 2 uses, not an equal one.
        Assert.Same(steps[1].View.Camera, steps[2].View.Camera);
        Assert.Same(steps[1].View.Camera, steps[2].ExtraViews[0].View.Camera);
        // A real size view looks straight along the z axis: the focus at z = 3 plus the distance 7
        // puts its camera at z = 10, without any rotation.
        Assert.Equal(new Transformation(new Vector3(1, 2, 10), Quaternion.Identity), steps[2].RealSizeViews[0].View.Camera.Transformation);
        // Naming a camera type is enough to end the use of the camera taken over from the earlier
        // steps.
        Assert.Equal("standard camera", steps[3].View.Camera.Name);
    }

    /// <summary>
    /// The expected number is the fourth one of the chosen fitting: 1 for inBricksFitting, 2 for
    /// visibleFitting, 3 for subBuildFitting and 4 for rangeFitting. Without a preference the
    /// result is 3, the step's own preference beats that of the step around it, and a range beats
    /// both unless it is all zeros.
    /// </summary>
    [Theory]
    [InlineData("", "", 3)]
    [InlineData("inBrick", "", 1)]
    [InlineData("inBrick", "visible", 2)]
    [InlineData("inBrick", "visible", 4, "0,0,0,4,0,0")]
    [InlineData("", "visible", 2, "0,0,0,0,0,0")]
    public void The_nearest_preferred_fitting_counts(string subBuild, string step, int fitted, string range = "")
    {
        static string Prefer(string fitting) => fitting == "" ? "" : $"preferredFitting='{fitting}'";
        var used = TestFile.ReadSteps("8.0", $"""
            <Step uuid="0" {Prefer(subBuild)}><SubBuild uuid="x">
              <Step uuid="1" {Prefer(step)} inBricksFitting="0,0,0,1,0,0" visibleFitting="0,0,0,2,0,0"
                  subBuildFitting="0,0,0,3,0,0" rangeFitting="{range}">
                <ExtraView inBricksFitting="0,0,0,1,0,0" visibleFitting="0,0,0,2,0,0"/>
              </Step>
            </SubBuild></Step>
            """).ChronologicalSteps[0];
        Assert.Equal(fitted, used.View.PreferredFitting.Max.Value.X);
        // The extra view states no preference and gives 2 in each case, even where the outer step
        // prefers inBrick.
        Assert.Equal(2, used.ExtraViews[0].View.PreferredFitting.Max.Value.X);
    }

    [Fact]
    public void Arrow_colours_and_styles_come_from_the_nearest_that_has_one()
    {
        var root = TestFile.ReadSteps("8.0", """
            <Step uuid="1" explosionArrowColor="4" functionArrowColor="6"><SubBuild uuid="x" explosionArrowStyle="2"><Step uuid="2">
              <Explode uuid="e"><Explode uuid="f"><Part partRef="p1"/><Arrow boneRef="o1"/></Explode></Explode>
              <FunctionArrows><StraightArrow/><BarrelArrow color="9"/></FunctionArrows>
            </Step></SubBuild></Step>
            """);
        var view = root.ChronologicalSteps[0].View;
        // Colour and style are looked up separately: the colour 4 comes from the outer step, the
        // style 2 from the sub-build in between, and the nested explosions add nothing.
        var design = view.Explosions[0].Explosions[0].ExplodedParts[0].Arrows[0].LocalDesign;
        Assert.Equal("VisualDesign, ColorId:4, Style:2", design.ToString());
        // The straight arrow takes the outer step's 6, while the barrel arrow keeps its own 9.
        Assert.Equal((6, 9), (view.StraightFunctionArrows[0].ColorId, view.BarrelFunctionArrows[0].ColorId));
        // Nothing is set at the root, so both values fall back to 1.
        Assert.Equal("VisualDesign, ColorId:1, Style:1", root.ArrowDesign.ToString());
    }

    [Fact]
    public void The_model_turns_about_its_pivot_until_another_orientation_is_given()
    {
        var steps = TestFile.ReadSteps("8.0", """
            <Step uuid="1" pivot="1,0,0" rotation="0,90,0" position="0,5,0"/><Step uuid="2"/><Step uuid="3" rotation="0,0,0"/>
            """).Steps;
        var turned = steps[1].View.ModelTransformation.ToMatrix();
        // Step 2 states no orientation and shows that of step 1. The pivot (1, 0, 0) is not moved
        // by the turn, only by the position, which lifts it by 5.
        AssertNear(new(1, 5, 0), Vector3.Transform(new(1, 0, 0), turned));
        // This point lies 1 beyond the pivot along x. The quarter turn about y points that
        // distance along -z, and the lift of 5 is added.
        AssertNear(new(1, 5, -1), Vector3.Transform(new(2, 0, 0), turned));
        // A rotation of zero still counts as a new orientation, and the lift of step 1 is gone
        // with it.
        AssertNear(Vector3.UnitX, Vector3.Transform(Vector3.UnitX, steps[2].View.ModelTransformation.ToMatrix()));
    }

    // The reference bone stands at (1, 0, 0) and is lifted by 2; the model makes a quarter turn.
    [Theory]
    [InlineData("5.4", -1, -2, 0)]
    [InlineData("5.5", 0, -2, 0)]
    [InlineData("5.7", 1, 0, 1)]
    [InlineData("6.0", 1, 0, 1)]
    public void With_a_reference_bone_the_model_turns_relative_to_it(string version, float x, float y, float z)
    {
        // The lift of 2 is the way from y = 7 to y = 9. For 5.4 the expected position is the
        // lifted bone's (1, 2, 0) negated, and for 5.5 just the lift is taken off. For 5.7 and 6.0
        // the bone stays in place: the turn takes (1, 0, 0) to (0, 0, -1), and adding (1, 0, 1)
        // brings it back.
        var view = TestFile.Read(version, TestFile.NumberedBricks.Replace(";1", version == "5.4" ? "" : ";1") + """
            <BuildingInstruction><Steps><Step refID="1" rotation="0,90,0" originRef="1">
              <Explode refID="1" position="0,7,0" explosionPosition="0,9,0"><Parts partRefs="1"/></Explode>
            </Step></Steps></BuildingInstruction>
            """).BuildingInstructions[0].RootSubBuild.Steps[0].View;
        AssertNear(new(x, y, z), view.ModelTransformation.Position.Value);
    }

    /// <summary>
    /// The bags are numbered from 1 without gaps, whatever the groups are called: 5 and 7 become 1
    /// and 2, just as A and B do. The loose bricks are kept apart and use up no number.
    /// </summary>
    [Theory]
    [InlineData("3,1,Loose bricks,2", "1 2 3")]
    [InlineData("A,B", "1 2")]
    [InlineData("2,X", "1 2")]
    [InlineData("Loose bricks,5,7", "1 2")]
    public void Old_files_have_their_bags_as_groups(string names, string numbers)
    {
        var groups = string.Concat(names.Split(',').Select(name => $"<Group name='{name}' brickRefs='1,99'/>"));
        var contents = TestFile.NumberedBricks
            + $"<GroupSystems><BrickGroupSystem name='BOMBags'>{groups}</BrickGroupSystem></GroupSystems><BuildingInstruction/>";
        var file = TestFile.Read("6.0", contents);
        Assert.Empty(file.BrickGroupsSystems);
        Assert.Equal(numbers, string.Join(' ', file.Bags.Numbered.Select(bag => bag.Number)));
        // Each group names the bricks 1 and 99, and the unknown 99 is dropped here.
        Assert.All(file.Bags.Numbered, bag => Assert.Single(bag.Bricks));
        Assert.Equal(names.Contains("Loose") ? 1 : 0, file.Bags.Loose.Bricks.Count);

        // Since version 7, bags are a group system like any other; an unknown brick leaves an empty place in its group.
        Assert.Equal([true, false],
            Assert.Single(TestFile.Read("7.0", contents).BrickGroupsSystems).Groups[0].Bricks.Select(brick => brick is not null));
    }

    [Fact]
    public void Repeated_sub_builds_can_be_written_out()
    {
        const string Steps = """
            <Step uuid="1" name="use">
              <SubBuild uuid="x"><Step uuid="2" name="x"><In brickRef="b1"/></Step></SubBuild>
              <SubBuild uuid="y"><Step uuid="3" name="y"/></SubBuild>
              <MultiBuild masterSubBuildRef="x"/><MultiBuild masterSubBuildRef="x"/>
            </Step>
            """;
        // By default repeats are only counted: the sub-build itself and its two repeats make 3.
        Assert.Equal(3, TestFile.ReadSteps("8.0", Steps).Steps[0].SubBuilds[0].Multiplier);

        var root = TestFile.ReadSteps("8.0", Steps, BuildingExperienceFactory.Options.DuplicateMultibuildMaster);
        // With the option, the two repeats become sub-builds of their own, directly behind the one
        // they repeat and before y. Each then counts once.
        Assert.Equal(["x", "x", "x", "y", "use"], root.ChronologicalSteps.Select(step => step.Name));
        var copies = root.Steps[0].SubBuilds;
        Assert.All(copies, built => Assert.Equal((1, root.Steps[0]), (built.Multiplier, built.Parent)));
        Assert.Equal(4, copies.Select(built => built.Steps[0]).Distinct().Count());
        // A copy has its own steps but refers to the same brick, while its inner references, such
        // as parent and view, lead to the copy and not back to the master.
        Assert.Same(copies[0].Steps[0].InBricks[0].Brick, copies[2].Steps[0].InBricks[0].Brick);
        Assert.Equal((copies[2], copies[2].Steps[0]), (copies[2].Steps[0].Parent, copies[2].Steps[0].View.Step));
    }

    [Fact]
    public void Copies_of_a_sub_build_share_what_lies_outside_it()
    {
        // Each sub-build contains a copy of the previous one.
        var steps = string.Concat(Enumerable.Range(1, 4).Select(i =>
            $"<Step uuid='s{i}'><SubBuild uuid='b{i}'><Step uuid='t{i}'>"
            + $"{(i > 1 ? $"<MultiBuild masterSubBuildRef='b{i - 1}'/>" : "")}</Step></SubBuild></Step>"));
        var root = TestFile.ReadSteps("8.0", steps, BuildingExperienceFactory.Options.DuplicateMultibuildMaster);
        // The copy of b1 that b2 asks for is placed beside b1, in the first step. The same happens
        // to b2 and b3, but nothing repeats b4.
        Assert.Equal([2, 2, 2, 1], root.Steps.Select(step => step.SubBuilds.Count));
        // Both b2 and its copy still name the first b1 as master, because b1 lies outside what was
        // copied.
        Assert.All(root.Steps[1].SubBuilds, built => Assert.Same(root.Steps[0].SubBuilds[0], built.Steps[0].MultiBuilds[0].Master));
    }

    [Fact]
    public void Copies_of_copies_cannot_fill_the_memory()
    {
        var steps = "<Step uuid='last'/>";
        // Each round wraps the steps so far in a sub-build and repeats it once, which doubles
        // them. After 40 rounds the innermost step would exist 2^40 times, so the reader has to
        // give up before it writes them out.
        for (var i = 0; i < 40; i++)
            steps = $"<Step uuid='s{i}'><SubBuild uuid='b{i}'>{steps}</SubBuild><MultiBuild masterSubBuildRef='b{i}'/></Step>";
        Assert.Throws<FormatException>(() => TestFile.ReadSteps("8.0", steps, BuildingExperienceFactory.Options.DuplicateMultibuildMaster));

        // Few steps, but each with thousands of bricks.
        var bricks = string.Concat(Enumerable.Repeat("<In brickRef='b1'/>", 3000));
        // 3000 copies of a step with 3000 bricks make nine million entries, which a limit on the
        // number of steps alone would not notice.
        var copies = string.Concat(Enumerable.Repeat("<MultiBuild masterSubBuildRef='x'/>", 3000));
        var crowd = $"<Step uuid='1'><SubBuild uuid='x'><Step uuid='2'>{bricks}</Step></SubBuild>{copies}</Step>";
        Assert.Throws<FormatException>(() => TestFile.ReadSteps("8.0", crowd, BuildingExperienceFactory.Options.DuplicateMultibuildMaster));
    }

    /// <summary>
    /// Compares by distance, since rotations in single precision leave small rounding errors.
    /// </summary>
    private static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True((expected - actual).Length() < 1e-4f, $"{actual} should be {expected}");
}
