/*
 * Turns a configuration into TimelineData, which the build methods fill one after another.
 * CreateSteps flattens the tree of sub-builds into a list, CreateBricks makes the hidden scene
 * bricks and indexes them, and SetupSteps links the two and adds bags and manual data. The order
 * matters, because each of them reads what the earlier ones stored. When creation fails, the
 * caller has to call Cleanup, since the bricks made so far remain.
 */
using System.Globalization;
using Engine.Objects;
using InstructionsLibrary.Bricks;
using InstructionsPlatform.StepView;
using ModelToolkit.Model;

namespace InstructionsPlatform.Timeline;

/// <summary>Builds the scene and the steps of one path. Each instance builds one timeline.</summary>
internal sealed partial class TimelineDataBuilder(TimelineBuilderConfiguration configuration)
{
    private const string BRICKS_SCENE_ROOT_OBJECT_NAME = "ZorvSceneBricksRoot";

    /// <summary>
    /// Filled by CreateBricks under each brick's Id and read by the search for conflicts, which
    /// needs all bricks of a design.
    /// </summary>
    private readonly Dictionary<string, List<SceneBrick>> designIdToSceneBricks = [];

    /// <summary>
    /// Disabled bags become an empty list, which also makes SetupBags return early and keeps bricks
    /// from being marked as loose.
    /// </summary>
    public TimelineData TimelineData { get; } = new()
    {
        BrickBagMapping = configuration.BagMapping,
        Bags = configuration.DisableBags ? [] : configuration.Bags,
        DisableBags = configuration.DisableBags,
        BagBricksInfoMap = configuration.SubBuildDraft.BagBricksMap,
        LooseBricks = [.. configuration.LooseBricks.Where(loose => !configuration.BricksOfEarlierPaths.Contains(loose.Brick))],
        UseBrickFirstPartTransform = configuration.ShouldUseBrickFirstPartTransformation,
        EnrichmentData = configuration.EnrichmentData,
        IsFourPlus = configuration.IsFourPlus,
    };

    /// <summary>
    /// Walks the tree anew on each use, and needs the root that CreateSteps sets.
    /// </summary>
    private IEnumerable<SubBuildInfo> AllSubBuilds =>
        [TimelineData.RootSubBuild, .. TimelineDataUtils.GetAllSubBuilds(TimelineData.RootSubBuild)];

    public void CreateSteps()
    {
        TimelineData.RootSubBuild = SubBuildInfo.Root(configuration.SubBuildDraft.SubBuild, configuration.MultiBuilds);
        TimelineData.Steps.AddRange(TimelineDataUtils.GetAllSteps(TimelineData.RootSubBuild));
    }

    /// <summary>Creates all bricks in the scene, hidden. Returns false if one of them cannot be created.</summary>
    public bool CreateBricks()
    {
        // An existing root of this name is used again instead of adding a second one.
        var root = TimelineData.BricksRoot = Scenes.FindObject(BRICKS_SCENE_ROOT_OBJECT_NAME) ?? new(BRICKS_SCENE_ROOT_OBJECT_NAME);
        foreach (var (brick, draft) in configuration.SubBuildDraft.BricksMap)
        {
            // The mapping needs an entry for each brick of the draft: a null value means no bag,
            // but a missing key throws.
            var bag = TimelineData.BrickBagMapping[brick];
            // The count before adding serves as a running number across designs: a first brick of
            // design 3001 becomes "3001-0", a next one of design 3002 "3002-1".
            var name = string.Create(CultureInfo.InvariantCulture, $"{brick.Design.Id}-{TimelineData.BricksMap.Count}");
            var made = SceneBrickFactory.CreateBrick(draft, brick, root, name, bag, TimelineData.UseBrickFirstPartTransform,
                useDefaultGeometry: false, buildCollisionVolumes: false);
            if (made is null) return false;
            // Without bags, a brick that has none is nothing special, so it is not marked.
            made.IsLooseBrick = TimelineData.Bags.Count > 0 && bag is null;
            made.IsFromEarlierPath = configuration.BricksOfEarlierPaths.Contains(brick);
            TimelineData.BricksMap.Add(brick, made);
            TimelineData.SceneBricksList.Add(made);
            TimelineData.Parts.UnionWith(made.Parts);
            if (!designIdToSceneBricks.TryGetValue(made.Id, out var same)) designIdToSceneBricks.Add(made.Id, same = []);
            same.Add(made);
            VisibilityManager.SetVisibility(made, SceneBrickVisibility.Hidden);
        }
        return true;
    }

    /// <summary>Assigns the bricks, the bags and the data that were added by hand to the steps.</summary>
    public void SetupSteps()
    {
        // Has to come before the loop, which reads the animations from MiscData.
        SetupMiscData();
        var brickById = new Dictionary<string, SceneBrick>();
        // If an id occurs twice, the first brick keeps it; animations for unknown ids are skipped
        // below.
        foreach (var brick in TimelineData.SceneBricksList) brickById.TryAdd(brick.Brick.PersistentId ?? "", brick);
        foreach (var step in TimelineData.Steps)
        {
            step.Bricks = TimelineData.GetSceneBricks(step.GetInBricks());
            step.BricksInSubBuilds = TimelineData.GetSceneBricks(step.GetSubBuildsBricks());
            step.BricksInMultiBuilds = TimelineData.GetSceneBricks(step.GetMultiBuildsBricks());
            step.ActualBricksInMultiBuilds = TimelineData.GetSceneBricks(step.GetMultiBuildActualBricks());
            foreach (var animation in step.MiscData?.BrickAnimationData ?? [])
                if (brickById.TryGetValue(animation.BrickId ?? "", out var brick))
                    step.SceneBrickAnimationData.Add(new(brick, animation.AnimationDirection, animation.Distance));
        }
        // Has to come after the loop, because it reads ActualBricksInMultiBuilds.
        SetupBags();
    }

    /// <summary>Removes everything that has been created so far.</summary>
    public void Cleanup() => TimelineData.Cleanup();

    /// <summary>Adds the data to the steps. If the steps of copies are renamed, only those of the first copy match.</summary>
    private void SetupMiscData()
    {
        var stepByName = new Dictionary<string, QbxfStep>();
        foreach (var step in TimelineData.Steps) stepByName.TryAdd(step.Name ?? "", step);
        // If several entries name the same step, the last one wins.
        foreach (var added in configuration.MiscDataBuildingInstruction?.Paths.SelectMany(static path => path.Steps) ?? [])
            if (stepByName.TryGetValue(added.Id ?? "", out var step)) step.MiscData = added;
    }

    /// <summary>Sets the bags of the steps. A step whose bricks are in no bag gets the bags of the previous step.</summary>
    private void SetupBags()
    {
        if (TimelineData.Bags.Count == 0) return;
        List<int> before = [];
        foreach (var step in TimelineData.Steps)
        {
            // Bricks of earlier paths are left out because their bags are open already. Steps with
            // the own numbers [1], [] and [2] get [1], [1] and [2].
            var own = NumbersOf(step.EopBricks.Where(static brick => !brick.IsFromEarlierPath));
            if (own.Count > 0) before = own;
            // Bricks of copies decide the bags of their step alone, but are not carried on to the
            // next one. The spread gives each step a list of its own.
            step.Bags = step.ActualBricksInMultiBuilds.Count > 0 ? NumbersOf(step.ActualBricksInMultiBuilds) : [.. before];
        }

        // OfType drops bricks without a bag, so bags 3, null, 1 and 3 give [1, 3].
        static List<int> NumbersOf(IEnumerable<SceneBrick> bricks) =>
            [.. bricks.Select(static brick => brick.Bag).OfType<Bag>().Select(static bag => (int)bag.Number).Distinct().Order()];
    }
}
