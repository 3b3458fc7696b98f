using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using InstructionsLibrary.Reading;

namespace InstructionsLibrary.Tests.Reading;

/// <summary>Checks the differences between the versions of the format.</summary>
public sealed class VersionTests
{
    private const string EmptyInstruction = "<BuildingInstruction/>";

    [Theory]
    [InlineData("5.3", false)]
    [InlineData("5.4", true)]
    [InlineData("5.14", true)]
    [InlineData("5.15", false)]
    [InlineData("7.99", true)]
    [InlineData("4.0", false)]
    [InlineData("10.2", false)]
    public void Versions_5_4_to_9_are_read(string version, bool readable)
    {
        if (readable) Assert.Equal("File", TestFile.Read(version, EmptyInstruction).Name);
        else Assert.Equal("Unsupported QBXF version " + version,
            Assert.Throws<VersionException>(() => TestFile.Read(version, EmptyInstruction)).Message);
    }

    [Theory]
    [InlineData("5.10", "75", null)]
    [InlineData("5.12", "75", 0.75f)]
    [InlineData("5.13", "0.5", 0.5f)]
    [InlineData("9.0", "0.5", 0.5f)]
    public void Camera_scales_were_percentages_for_a_while(string version, string text, float? scale) =>
        Assert.Equal(scale, TestFile.ReadView(version, "", $"cameraScaleFactor='{text}'").Camera.ScaleFactor);

    [Fact]
    public void Revisions_moved_into_identifiers()
    {
        const string Old = """
            <Bricks><Brick refID="1" designID="71001" version="2"><Part refID="1" designID="5" variantID="12" version="3"/></Brick></Bricks>
            """;
        var brick = TestFile.ReadModel("5.4", Old).Bricks[0];
        Assert.Equal(new Identifier(71001, "2"), brick.Design);
        Assert.Equal((new Identifier(12, "3"), new Identifier(5, null)), (brick.Parts[0].Variant, brick.Parts[0].Design));
        Assert.Equal("Invalid identifier 71001", Assert.Throws<FormatException>(() => TestFile.ReadModel("5.5", Old)).Message);

        Identifier Design(string text) =>
            TestFile.ReadModel("9.0", $"<Bricks><Brick uuid='b' designID='{text}'/></Bricks>").Bricks[0].Design;
        Assert.Equal(new Identifier(71001, ""), Design("71001;"));
        Assert.Throws<FormatException>(() => Design("71001;2;x"));
    }

    [Theory]
    [InlineData("5.5", "Instruction", "Instruction")]
    [InlineData("5.6", "Instruction", "Steps")]
    [InlineData("6.0", "Instruction", "Steps")]
    [InlineData("7.0", "File", "Steps")]
    public void The_root_sub_build_and_the_names_moved(string version, string instructionName, string rootName)
    {
        var instruction = TestFile.Read(version, """
            <BuildingInstruction name="Instruction" cameraType="Inherited">
              <Steps name="Steps" cameraType="StandardReverse"><Step refID="1"/></Steps>
            </BuildingInstruction>
            """).BuildingInstructions[0];
        Assert.Equal((instructionName, rootName), (instruction.Name, instruction.RootSubBuild.Name));
        Assert.Equal(rootName == "Steps" ? BICamera.Type.StandardReverse : BICamera.Type.Inherited,
            instruction.RootSubBuild.BICamera.CameraType);
        Assert.Single(instruction.RootSubBuild.Steps);
    }

    [Theory]
    [InlineData("5.12", "a,b,c")]
    [InlineData("5.13", "d")]
    [InlineData("8.0", "d")]
    public void Extra_views_had_two_names(string version, string names)
    {
        var step = TestFile.ReadSteps(version, """
            <Step refID="1" uuid="s"><RealSize name="c"/><View name="a"/><View name="b"/>
              <ExtraView name="d"/><RealSizeView cameraType="Standard"/></Step>
            """).Steps[0];
        Assert.Equal(names.Split(','), step.ExtraViews.Select(view => view.Name));
        Assert.True(step.RealSizeViews[0].View.Camera.Orthographic);
        Assert.All(step.ExtraViews, view => Assert.Equal((step, view), (view.View.Step, view.View.Parent)));
    }

    [Fact]
    public void Views_say_more_over_time()
    {
        const string Numbered = """
            <Added brickRefs="1,99,2"/><Added brickRefs="1"/><Ghosted brickRefs="2" opacity="0.5"/>
            <FunctionArrows><ArcArrow/></FunctionArrows>
            """;
        Assert.Null(TestFile.ReadView("5.13", Numbered).AddedBricks);
        var last5 = TestFile.ReadView("5.14", Numbered);
        Assert.Equal([1, 2, 1], last5.AddedBricks!.Select(added => (int)added.Brick.Parts[0].Bones[0].Transformation.Position.Value.X));
        Assert.Equal(0.5f, Assert.Single(last5.GhostedBricks!).Opacity);
        Assert.Empty(last5.RemovedBricks!);
        Assert.Empty(last5.ArcFunctionArrows);

        var arrow = Assert.Single(TestFile.ReadView("6.0", Numbered).ArcFunctionArrows);
        Assert.Equal((1f, FunctionArrow.TipStyle.Pointed, FunctionArrow.TipStyle.Flat), (arrow.WidthScale, arrow.HeadTip, arrow.TailTip));

        var named = TestFile.ReadView("8.0", """<Removed><Brick brickRef="b2"/><Brick/><Brick brickRef="x"/></Removed>""");
        Assert.Equal("b2", Assert.Single(named.RemovedBricks!).Brick.PersistentId);
    }

    [Theory]
    [InlineData("5.12", 0)]
    [InlineData("5.13", 1)]
    public void Visibility_ranges_came_with_5_13(string version, int count)
    {
        var ranges = TestFile.Read(version, TestFile.NumberedBricks + """
            <BuildingInstruction><Steps><Step refID="7"/></Steps>
            <VisibilityRanges><VisibilityRange visibilityState="hidden" startStepRef="7" brickRefs="2,99"/></VisibilityRanges>
            </BuildingInstruction>
            """).BuildingInstructions[0].VisibilityRanges;
        Assert.Equal(count, ranges.Count);
        Assert.All(ranges, range =>
        {
            Assert.NotNull(range.StartStep);
            Assert.Null(range.EndStep);
            Assert.Single(range.Bricks);
        });
    }

    [Fact]
    public void A_model_has_the_bricks_and_what_its_version_knows_besides()
    {
        const string Contents = """<Configurations><Configuration type="POSE"/></Configurations><Bags><NumberedBag name="1"/></Bags>""";
        var models = new[] { "5.14", "6.0", "7.0" }
            .Select(version => TestFile.ReadModel(version, TestFile.NumberedBricks + Contents)).ToList();
        Assert.All(models, model => Assert.Equal(2, model.Bricks.Count));
        Assert.Equal([null, 1, 1], models.Select(model => model.Configurations?.Count));
        Assert.Equal([null, null, 1], models.Select(model => model.Bags?.Numbered.Count));
    }
}
