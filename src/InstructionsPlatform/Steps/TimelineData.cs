using Engine.Objects;
using InstructionsLibrary.Bricks;
using InstructionsPlatform.Sets;
using ModelToolkit.Drafts;
using ModelToolkit.Materials;
using ModelToolkit.Model;

namespace InstructionsPlatform.Steps;

/// <summary>
/// The scene of one loaded path: its bricks, its bags, and the tree of its sub-builds and steps. The timeline builder fills it,
/// and the view only reads it.
/// </summary>
public sealed class TimelineData
{
    public List<SceneBrick> SceneBricksList { get; set; } = [];
    public Dictionary<Brick, SceneBrick> BricksMap { get; set; } = [];

    /// <summary>The parent of all bricks.</summary>
    public SceneObject? BricksRoot { get; set; }
    public HashSet<ScenePart> Parts { get; } = [];

    public IReadOnlyDictionary<Brick, Bag?> BrickBagMapping { get; set; } = new Dictionary<Brick, Bag?>();

    /// <summary>The bricks of each bag, by bag number.</summary>
    public IReadOnlyDictionary<int, List<BrickInfo>> BagBricksInfoMap { get; set; } = new Dictionary<int, List<BrickInfo>>();

    /// <summary>Empty if the timeline has no bags.</summary>
    public IReadOnlyList<Bag> Bags { get; set; } = [];
    public IReadOnlyList<BrickInfo> LooseBricks { get; set; } = [];
    public bool DisableBags { get; set; }

    public SubBuildInfo RootSubBuild { get; set; } = null!;

    /// <summary>
    /// All steps of the file in building order: the steps of a sub-build, copy by copy, come before the step that needs it.
    /// </summary>
    public List<QbxfStep> Steps { get; } = [];
    public List<VisibilityRangeInfo> VisibilityRanges { get; set; } = [];

    /// <summary>Whether the position of a brick is that of its first part.</summary>
    public bool UseBrickFirstPartTransform { get; set; }
    public EnrichmentDataModel? EnrichmentData { get; set; }

    /// <summary>Whether the set is for young builders.</summary>
    public bool IsFourPlus { get; set; }

    public HashSet<SceneBrick> GetSceneBricks(IEnumerable<Brick> bricks) => [.. bricks.Select(brick => BricksMap[brick])];

    /// <summary>Returns false if the timeline contains none of the bricks.</summary>
    public bool ContainsBricks(IEnumerable<Brick> bricks, out HashSet<Brick> pathBricks)
    {
        pathBricks = [.. bricks.Where(BricksMap.ContainsKey)];
        return pathBricks.Count > 0;
    }

    /// <summary>Searches depth first.</summary>
    public SubBuildInfo? GetSubBuildByIdFromRoot(string subBuildId, int multiBuildIndex) =>
        GetSubBuildById(RootSubBuild, subBuildId, multiBuildIndex);

    public static SubBuildInfo? GetSubBuildById(SubBuildInfo root, string subBuildId, int multiBuildIndex) =>
        FindDepthFirst(root, one => one.Id == subBuildId && one.MultibuildIndex == multiBuildIndex);

    public SubBuildInfo? GetSubBuildByNameFromRootDF(string subBuildName, int multiBuildIndex) =>
        GetSubBuildByNameDF(RootSubBuild, subBuildName, multiBuildIndex);

    public static SubBuildInfo? GetSubBuildByNameDF(SubBuildInfo root, string subBuildName, int multiBuildIndex) =>
        FindDepthFirst(root, one => one.Name == subBuildName && one.MultibuildIndex == multiBuildIndex);

    /// <summary>Searches breadth first. Without a name, the root is returned.</summary>
    public SubBuildInfo? GetSubBuildByNameFromRootBF(string? subBuildName, int multiBuildIndex) =>
        string.IsNullOrEmpty(subBuildName) ? RootSubBuild : GetSubBuildByNameFromRootBF(RootSubBuild, subBuildName, multiBuildIndex);

    public static SubBuildInfo? GetSubBuildByNameFromRootBF(SubBuildInfo root, string subBuildName, int multiBuildIndex)
    {
        return IsMeant(root) ? root : Below(root);

        bool IsMeant(SubBuildInfo one) => one.Name == subBuildName && one.MultibuildIndex == multiBuildIndex;
        SubBuildInfo? Below(SubBuildInfo at) =>
            ChildrenOf(at).FirstOrDefault(IsMeant) ?? ChildrenOf(at).Select(Below).FirstOrDefault(static found => found is not null);
    }

    /// <param name="multiBuildIndex">
    /// The number of the copy that contains the step; below 0 for any copy. Steps that are not part of a copy count as part of
    /// the first one.
    /// </param>
    public QbxfStep? GetStepByName(string stepName, int multiBuildIndex) =>
        Steps.Find(step => step.Name == stepName && IsInCopy(step, multiBuildIndex));

    /// <inheritdoc cref="GetStepByName"/>
    public QbxfStep? GetStepById(string stepId, int multiBuildIndex) =>
        Steps.Find(step => step.Id == stepId && IsInCopy(step, multiBuildIndex));

    /// <summary>Removes the bricks from the scene. It can be called several times.</summary>
    public void Cleanup()
    {
        foreach (var brick in SceneBricksList) brick.RestoreMaterials();
        SceneBricksList.Clear();
        BricksMap.Clear();
        BricksRoot.ZEKODestroy(unloadAssets: true, destroyAll: true);
        BricksRoot = null;
        MaterialFactory.Instance.commonCombinedMeshes.Clear(); // bricks of other timelines keep the meshes that they use
    }

    private static IEnumerable<SubBuildInfo> ChildrenOf(SubBuildInfo subBuild) => subBuild.Steps.SelectMany(static step => step.SubBuilds);

    private static SubBuildInfo? FindDepthFirst(SubBuildInfo root, Predicate<SubBuildInfo> isMeant) => isMeant(root) ? root
        : ChildrenOf(root).Select(child => FindDepthFirst(child, isMeant)).FirstOrDefault(static found => found is not null);

    private static bool IsInCopy(QbxfStep step, int multiBuildIndex) =>
        multiBuildIndex < 0 || Math.Max(0, step.GetFirstAncestorMultiBuildIndex()) == multiBuildIndex;
}
