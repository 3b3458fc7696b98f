using Engine;
using InstructionsPlatform.Sets;
using InstructionsPlatform.StepCameras;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.Utilities;
using static InstructionsPlatform.Steps.MultiBuildOptions;

namespace InstructionsPlatform.Tests.Timeline;

/// <summary>Which steps the builder goes through, and in which order.</summary>
public sealed class WayTests : IDisposable
{
    private const string Plain = """
        <Step uuid="1" name="S1"/>
        <Step uuid="2" name="S2"><SubBuild uuid="a" name="A"><Step uuid="a1" name="A1"/><Step uuid="a2" name="A2"/></SubBuild></Step>
        <Step uuid="3" name="S3"/><Step uuid="4" name="S4"/>
        """;

    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    [Theory]
    [InlineData("x", "y", "X X_M1 X_M1_MBO Y Y_M1 Y_M1_MBO S1 S2")]
    [InlineData("x", null, "X X_M1 X_M1_MBO Y S1 S2")]
    [InlineData(null, null, "X Y S1 S2")]
    public void After_its_last_copy_something_is_shown_as_a_whole(string? first, string? second, string expected) =>
        Assert.Equal(expected, Way($"""
            <Step uuid="s1" name="S1">
              <SubBuild uuid="x" name="x"><Step uuid="x1" name="X"/></SubBuild>{Copy(first)}
              <SubBuild uuid="y" name="y"><Step uuid="y1" name="Y"/></SubBuild>{Copy(second)}
            </Step><Step uuid="s2" name="S2"/>
            """));

    [Fact]
    public void Copies_within_copies_are_shown_where_each_is_done() =>
        Assert.Equal("O1 I I_M1 I_M1_MBO O2 O1_M1 I_M1 I_M1_M1 I_M1_M1_MBO O2_M1 O2_M1_MBO S1 S2", Way($"""
            <Step uuid="s1" name="S1">
              <SubBuild uuid="o" name="o"><Step uuid="o1" name="O1"/>
                <Step uuid="o2" name="O2"><SubBuild uuid="i" name="i"><Step uuid="i1" name="I"/></SubBuild>{Copy("i")}</Step>
              </SubBuild>{Copy("o")}
            </Step><Step uuid="s2" name="S2"/>
            """));

    [Theory]
    [InlineData("""{ "StartStepUuid": "1", "EndStepUuid": "1" }, VIDEO, { "StartStepUuid": "3", "EndStepUuid": "4" }""",
        "S1 Video-film S3 S4")]
    [InlineData("""{ "StartStep": 1, "EndStep": 2, "Steps": [{ "Uuid": "a1" }, { "Uuid": "2" }] }, VIDEO""", "A1 A2 S2 Video-film")]
    [InlineData("""VIDEO, { "StartStepUuid": "gone", "EndStepUuid": "4" }, { "StartStepUuid": "3", "EndStepUuid": "3" }""",
        "Video-film S3")]
    [InlineData("""{ "StartStepUuid": "1", "EndStepUuid": "3" }, VIDEO, { "StartStepUuid": "2", "EndStepUuid": "4" }""",
        "S1 A1 A2 S2 S3 Video-film S4")]
    [InlineData("""VIDEO, { "StartStepUuid": "gone", "EndStepUuid": "4" }, { "StartStepUuid": "4", "EndStepUuid": "1" }""",
        "S1 A1 A2 S2 S3 S4")]
    [InlineData("VIDEO", "S1 A1 A2 S2 S3 S4")]
    public void A_story_tells_which_steps_there_are(string story, string expected) => Assert.Equal(expected, Way(Plain, Story(story)));

    [Fact]
    public void A_story_changes_the_look_from_one_of_its_items_on()
    {
        var story = Story("""{ "StartStepUuid": "1", "EndStepUuid": "2" }, VIDEO, { "StartStepUuid": "3", "EndStepUuid": "4" }""");
        var (night, day) = (new FranchiseData { ThemeName = "night" }, new FranchiseData { ThemeName = "day" });
        (story.Paths[0].Story[1].FranchiseData, story.Paths[0].Story[2].FranchiseData) = (night, day);
        var steps = Open(Plain, story).Timeline;
        Assert.Equal([null, null, null, null, night, day, day], steps.Select(step => step.StyledThemeOverride));
        Assert.Equal(Enumerable.Range(0, 7), steps.Select(step => step.IndexInCurrentTimeline));
        Assert.Same(steps[^1], Assert.Single(steps, step => step.IsLastInCurrentTimeline));
    }

    [Fact]
    public void Some_steps_are_passed_over()
    {
        var root = Root(Plain);
        root.Steps[2].MiscData = new() { ShouldIgnoreStep = true };
        Assert.Equal("S1 A1 A2 S2 S4", Names(Open(root, Story("""{ "StartStepUuid": "1", "EndStepUuid": "4" }"""))));
        Assert.Equal("S1 S2 S3 S4", Names(Open(root, null, TimelineType.Shallow)));
    }

    [Fact]
    public void The_cursor_stays_within_the_steps_and_remembers_where_it_was()
    {
        var way = Open(Plain);
        Assert.Equal((0, 0, "S1"), (way.Cursor, way.PreviousCursor, way.GetPreviousStep()?.Name));
        foreach (var (wish, cursor, previous) in new[] { (3, 3, 0), (-5, 0, 3), (-1, 0, 0), (1000, 5, 0), (6, 5, 5) })
        {
            way.SetCursor(wish);
            Assert.Equal((cursor, previous), (way.Cursor, way.PreviousCursor));
        }
        Assert.True(way.IsFinished);
        way.Previous();
        Assert.Equal((false, "S3", "S4"), (way.IsFinished, way.GetCurrentStep()?.Name, way.GetPreviousStep()?.Name));
    }

    private static string Copy(string? of) => of is null ? "" : $"""<MultiBuild masterSubBuildRef="{of}"/>""";

    private static EnrichmentDataModel Story(string items) => ContentJson.Read<EnrichmentDataModel>($$"""
        { "Paths": [{ "Name": "Model", "Story": [{{items.Replace("VIDEO", """{ "Type": "Video", "TrackingName": "film" }""")
            .Replace("{ \"Start", "{ \"Type\": \"StepRange\", \"Start")}}] }] }
        """)!;

    private static SubBuildInfo Root(string steps)
    {
        var root = SmallModel.Read(steps).BuildingInstructions[0].RootSubBuild;
        root.Name = "Model";
        return SubBuildInfo.Root(root, Expand | RenameSteps);
    }

    private static string Way(string steps, EnrichmentDataModel? story = null) => Names(Open(steps, story));
    private static string Names(IInstructionsTimeline way) => string.Join(' ', way.Timeline.Select(step => step.Name));
    private static IInstructionsTimeline Open(string steps, EnrichmentDataModel? story = null) => Open(Root(steps), story);

    private static IInstructionsTimeline Open(SubBuildInfo root, EnrichmentDataModel? story, TimelineType type = TimelineType.Deep) =>
        TimelineFactory.CreateInstructionTimeline(root, new(null, "Model", type), new() { RootSubBuild = root, EnrichmentData = story },
            new StepCameraProcessor(null!, false, default, false));
}
