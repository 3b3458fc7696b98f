using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.DeveloperTools.DebugPanel;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Tests.Timeline;
using InstructionsPlatform.Timeline;
using ModelToolkit.Providers;
using static InstructionsPlatform.DeveloperTools.DebugPanel.KeshWarningType;

namespace InstructionsPlatform.Tests.DeveloperTools;

public sealed class InstructionCheckTests : LoadingTest
{
    private static readonly string[] meant =
    [
        // The builder chooses a tower after the house, and only the tower's instruction closes the model.
        "81303 Moon Manor: No EOAH view detected",
        // The closer look shows the step's new bricks on purpose.
        "81304 Meadow Dragon: IN bricks present in FMP step Add the tail and the neck - 6",
        // Each of the two models closes by itself; the step in which the builder chooses shows them in pieces.
        "81304 Duck or Boat: No arrows found in transformation in step: Put on the deck and the cabin - 5",
        "81304 Duck or Boat: No arrows found in transformation in step: Swap_Config_Boat_End - 6",
        "81304 Duck or Boat: No EOAH view detected",
    ];

    [Theory]
    [MemberData(nameof(Sets))]
    public void Packaged_sets_have_only_the_known_warnings(string id)
    {
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var set = Await(Load(manager, id));
        var found = new List<string>();
        foreach (var (subModel, name) in set.SkuInfo.SubModels.SelectMany(static subModel =>
            subModel.Paths.Select(path => (subModel, path.Name))))
        {
            var path = Await(set.GetSubBuildLoader(subModel).LoadSubBuild(name, null, default));
            var timeline = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(subModel, path))!;
            var data = timeline.TimelineData;
            found.AddRange(InstructionChecks.OfVisibilityRanges(path.VisibilityRanges)
                .Concat(InstructionChecks.OfExplodedParts(data.Parts, data.Steps))
                .Concat(InstructionChecks.OfSteps(data.Steps, subModel.Maturity)).Select(warning => $"{id} {name}: {warning.Message}"));
            timeline.Cleanup();
        }
        var unmeant = found.Except(meant).ToArray();
        Assert.True(unmeant.Length == 0, string.Join('\n', unmeant));
        Assert.Empty(meant.Where(one => one.StartsWith(id, StringComparison.Ordinal)).Except(found));
    }

    [Fact]
    public void Each_fault_leads_to_its_step()
    {
        var inner = SmallModel.Read("""<Step uuid="s" name="Inner"/>""").BuildingInstructions[0].RootSubBuild;
        var stray = new Explode { Name = "stray", ExplodedParts = { new() { Part = new(), Variant = new(7, "A") } } };
        var step = new CustomBiStep(new CustomViewInfo(explosions: [stray]))
        {
            Name = "Roof",
            ChronologicalIndex = 4,
            HasAlignmentValidation = true,
            Bricks = [.. SmallModel.PutIntoScene([new Brick { PersistentId = "b", Design = new(3, "12"), Parts = [new()] }]).Values],
            SubBuilds = { SubBuildInfo.Root(inner, MultiBuildOptions.None) },
            ExtraViews = [new CustomViewInfo(explosions: [stray]) { Name = "side" }],
        };
        var warnings = InstructionChecks.OfSteps([step], "Almost FINAL").Concat(InstructionChecks.OfExplodedParts([], [step])).ToArray();
        Assert.Equal(
            [
                (InBricksInMountingStep, "IN bricks present in mounting step Roof - 5", "Roof"),
                (InBricksInFmp, "IN bricks present in FMP step Roof - 5", "Roof"),
                (VariantSubstitutionInExtraView, "Variant substitution in FMP step Roof - 5, view side", "Roof"),
                (NonFinalBrickInFinalBI, "Non-final brick 3-12", "Roof"),
                (EmptyExplodeNode, "No arrows found in transformation in step: Roof - 5", "Roof"),
                (NoEndOnAHighView, "No EOAH view detected", null),
                (ExplodedPartsOutOfCurrentTimeline, "Faulty explosion : stray", "Roof"),
                (ExplodedPartsOutOfCurrentTimeline, "Faulty explosion : stray", "Roof"),
            ],
            warnings.Select(static one => (one.Type, one.Message, one.Link)));
        Assert.DoesNotContain(InstructionChecks.OfSteps([step], ""), static warning => warning.Type == NonFinalBrickInFinalBI);
    }

    [Theory]
    [InlineData(3, 5, 1, false)]
    [InlineData(3, null, 1, false)]
    [InlineData(3, 3, 1, true)]
    [InlineData(3, 5, 0, true)]
    [InlineData(null, 5, 1, true)]
    public void A_range_needs_a_start_bricks_and_no_end_before_it(int? from, int? to, int bricks, bool isFaulty)
    {
        var range = new VisibilityRange
        {
            Name = "r",
            StartStep = At(from),
            EndStep = At(to),
            Bricks = [.. Enumerable.Range(0, bricks).Select(static _ => new Brick())],
        };
        Assert.Equal(isFaulty, InstructionChecks.OfVisibilityRanges([range]).Any());

        static Step? At(int? index) => index is { } at ? new() { ChronologicalIndex = at } : null;
    }

    private static async Task<SkuAssetAccessor> Load(BiLoadManager manager, string id) =>
        await (await manager.GetSkuLoader(new(id), default)).Load(null, default);
}
