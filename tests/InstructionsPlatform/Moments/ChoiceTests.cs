/*
 * Checks how ChoiceFactory ties paths to choices, in both directions: Create tells which choice
 * comes before or after a path, and Find turns a chosen id into a model and a path. The models are
 * built in memory from short XML and JSON texts by the helpers Model and Set. Newer instructions
 * hold the choice in their own graph, while older sets have it in a dependency graph between
 * models. The engine is started by hand for each test and ended in Dispose.
 */
using Engine;
using Engine.Pictures;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Moments.Choices;
using InstructionsPlatform.Sets;
using ModelToolkit.Assets;

namespace InstructionsPlatform.Tests.Moments;

public sealed class ChoiceTests : IDisposable
{
    /// <summary>
    /// Path A, as node na, leads to a choice between nb and nc, which stand for the paths B and C.
    /// Nodes point to instructions by uuid, while the tests name paths by their names.
    /// </summary>
    private const string Instructions = """
        <QBXF versionMajor="9" versionMinor="0"><BuildingInstructions>
          <BuildingInstruction uuid="a" name="A"><Steps name="A"/></BuildingInstruction>
          <BuildingInstruction uuid="b" name="B"><Steps name="B"/></BuildingInstruction>
          <BuildingInstruction uuid="c" name="C"><Steps name="C"/></BuildingInstruction>
        </BuildingInstructions><BIGraph><GraphNode uuid="g">
          <Dependency predecessorRef="na" successorRef="choice"/><BINode uuid="na" buildingInstructionRef="a"/>
          <ChoiceNode uuid="choice">
            <BINode uuid="nb" buildingInstructionRef="b"/><BINode uuid="nc" buildingInstructionRef="c"/>
          </ChoiceNode>
        </GraphNode></BIGraph></QBXF>
        """;

    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    /// <summary>
    /// A has the choice ahead of it and B has it behind. Story data is used when it names the uuid
    /// of this choice node; with another uuid, or with no story, the fallback steps in.
    /// </summary>
    [Theory]
    [InlineData("A", null, typeof(FallbackChoiceData), null)]
    [InlineData("B", null, null, typeof(FallbackChoiceData))]
    [InlineData("A", """{"StoryChoices":{"ChoiceNodeUuid":"choice"}}""", typeof(EnrichmentChoiceData), null)]
    [InlineData("A", """{"StoryChoices":{"ChoiceNodeUuid":"other"}}""", typeof(FallbackChoiceData), null)]
    public void A_path_leads_to_a_choice_or_comes_from_one(string path, string? story, Type? upcoming, Type? previous)
    {
        var subModel = Model("m", Instructions, story);
        var choices = ChoiceFactory.Create(Set(new() { SubModels = [subModel] }), subModel, new(null, path), [],
            (_, _) => new Texture(2, 2))!;
        Assert.Equal((upcoming, previous), (choices.UpcomingChoices?.GetType(), choices.PreviousChoices?.GetType()));
        if (choices.UpcomingChoices is FallbackChoiceData data) Assert.Equal(["B", "C"], data.GetChoiceImageSets().Keys);
    }

    /// <summary>
    /// In turn: a node's uuid (nc refers to c, named C), a path's name, another model's id in
    /// different case, and that model's name. The last two lead to the model's first path. An
    /// unknown id finds nothing.
    /// </summary>
    [Theory]
    [InlineData("nc", "M/C")]
    [InlineData("B", "M/B")]
    [InlineData("vo", "Other/First")]
    [InlineData("Other", "Other/First")]
    [InlineData("nobody", null)]
    public void A_choice_leads_to_a_path(string choice, string? expected)
    {
        var model = Model("m", Instructions, null);
        (model.Name, model.Paths) = ("M", [new() { Name = "A" }, new() { Name = "B" }, new() { Name = "C" }]);
        var other = new SubModelInfo { VxId = "VO", Name = "Other", Paths = [new() { Name = "First" }, new() { Name = "Second" }] };
        var found = ChoiceFactory.Find(new() { SubModels = [model, other] }, model, choice);
        Assert.Equal(expected, found is { } way ? $"{way.Model.Name}/{way.Path.Name}" : null);
    }

    [Fact]
    public void In_older_sets_the_first_model_leads_to_the_others()
    {
        const string Single = """
            <QBXF versionMajor="9" versionMinor="0"><BuildingInstructions><BuildingInstruction uuid="i"/></BuildingInstructions></QBXF>
            """;
        var (first, other) = (Model("VA", Single, """{"StoryChoices":[{"Choices":[]}]}"""), Model("VB", Single, null));
        var set = new SkuInfo { SubModels = [first, other] };
        // Without a dependency graph these models have no choice at all, although the story of the
        // first one lists some.
        Assert.Null(Choose(first));
        // The graph writes va and vb where the models have VA and VB, so the ids must match
        // regardless of case.
        set.DependencyGraphAsset = new(new(), """{"BuildGraph":[{"Id":"va","Unlocks":[{"Id":"vb"}]}]}""", forceComplete: true);
        Assert.NotNull(Choose(first)!.UpcomingChoices);
        Assert.NotNull(Choose(other)!.PreviousChoices);
        Assert.Null(Choose(other)!.UpcomingChoices);

        // Builds a new accessor on each call, so the graph added to the set in between is seen.
        ChoiceImplementation? Choose(SubModelInfo model) =>
            ChoiceFactory.Create(Set(set), model, new(null, null), [], (_, _) => new Texture(2, 2));
    }

    private static SkuAssetAccessor Set(SkuInfo set) => new(set, null!, new());

    private static SubModelInfo Model(string id, string instructions, string? story) => new()
    {
        VxId = id,
        QbxfAsset = new XmlAsset(new(), instructions),
        EnrichmentAsset = story is null ? null : new JsonAsset(new(), story, forceComplete: true),
    };
}
