using System.Globalization;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.Sets;
using ModelToolkit.Assets;
using ModelToolkit.Drafts;
using ModelToolkit.Providers;
using ModelToolkit.Queries;

namespace InstructionsPlatform.Loading;

/// <summary>The bricks of one path with the assets that they are made of. Equal bricks share a draft.</summary>
public sealed class SubBuildDraft
{
    /// <summary>The number of bricks that is enough to fill the picture of a bag.</summary>
    private const int MAX_BRICK_COUNT = 100;

    private readonly AssetProvider provider;
    private readonly List<Brick> bricks;
    private readonly Dictionary<int, StickerSheetAsset> stickerSheets = [];

    internal SubBuildDraft(AssetProvider provider, SubBuild subBuild, PathData? pathData)
    {
        (this.provider, SubBuild, PathData) = (provider, subBuild, pathData);
        // A copy of a sub-build may be declared in another path.
        bricks = [.. subBuild.GetBricks(), .. subBuild.Parent?.GetBricksFromMultibuilds() ?? [],
            .. subBuild.GetSubBuildSteps().SelectMany(static step => step.SubBuilds).SelectMany(static built => built.MultiBuilds)
                .SelectMany(static copy => copy.Bricks)];
        ExplosionDraft = new(provider, subBuild);
    }

    public SubBuild SubBuild { get; }
    public PathData? PathData { get; }
    public Dictionary<Brick, BrickDraft> BricksMap { get; } = [];

    /// <summary>The first bricks of each bag, by bag number.</summary>
    public Dictionary<int, List<BrickInfo>> BagBricksMap { get; } = [];
    public ExplosionsDraft ExplosionDraft { get; }

    /// <summary>The film at the end of the path.</summary>
    public VideoAsset? VideoAsset { get; private set; }

    /// <summary>Adds look-alikes of the path's bricks, so that both can be shown.</summary>
    internal void AddConflictingBricks(IEnumerable<Brick> lookAlikes) => bricks.AddRange(lookAlikes);

    /// <param name="sheetPrefix">The prefix for the numbers of sticker sheets, which are unique only within a set.</param>
    /// <param name="modelRevision">The prefix for the revisions of sticker sheets.</param>
    internal async Task Load(IReadOnlyList<Bag> bags, string sheetPrefix, string modelRevision, IProgress<float>? progress,
        CancellationToken cancellationToken)
    {
        // In older files, several bags can have the same number.
        var inBags = bags.GroupBy(static bag => (int)bag.Number)
            .ToDictionary(same => same.Key, same => same.SelectMany(static bag => bag.Bricks).Take(MAX_BRICK_COUNT).ToArray());
        foreach (var sheet in bricks.Concat(inBags.Values.SelectMany(static bag => bag)).Where(static brick => brick.IsStickerBrick())
            .Select(static brick => brick.GetStickerSheet()).DistinctBy(static sheet => sheet.Id))
            stickerSheets[sheet.Id] = (StickerSheetAsset)AssetCache.GetAddBundleAssets<StickerSheetAsset>(provider,
                [(sheetPrefix + sheet.Id.ToString(CultureInfo.InvariantCulture), $"{modelRevision}_{sheet.Revision}")])[0];
        await Downloads.Load([.. stickerSheets.Values], null, cancellationToken);

        foreach (var brick in bricks) BricksMap[brick] = DraftOf(brick);
        foreach (var (number, bag) in inBags) BagBricksMap[number] = [.. bag.Select(brick => new BrickInfo(brick, DraftOf(brick)))];
        BrickStore.ClearStore();
        if (PathData?.VideoAssetBundleUrlAndroid is { Length: > 0 } video)
            VideoAsset = AssetCache.GetAddBundleAssets<VideoAsset>(provider, [(video, "")]).FirstOrDefault() as VideoAsset;
        await Downloads.Load(
            [.. BricksMap.Values, .. BagBricksMap.Values.SelectMany(static bag => bag.Select(static info => info.Draft)), ExplosionDraft,
                VideoAsset], progress, cancellationToken);
    }

    private BrickDraft DraftOf(Brick brick) => BrickStore.GetOrAdd(brick, () =>
        brick.IsStickerBrick() && stickerSheets.TryGetValue(brick.GetStickerSheet().Id, out var sheet)
            ? new StickerDraft(provider, sheet, brick)
            : new BrickDraft(provider, brick))!;
}

/// <summary>The shapes of bricks that bend while they are shown apart from the model.</summary>
public sealed class ExplosionsDraft(AssetProvider provider, SubBuild pathBI) : CompoundEntity(interruptOnFail: true)
{
    private List<Identifier> variants = [];

    public override float Progress() => RequestOperator.GetNormalizedEntityProgress(dataEntities);

    protected override void PopulateBaseEntities() => baseEntities = [];
    protected override void ReadRecipe() => variants = pathBI.GetVariantsInSteps();

    protected override void PopulateDataEntities() => dataEntities = [.. AssetCache.GetAddBundleAssets<BrickGeometryAsset>(provider,
        [.. variants.Select(static variant => (variant.Id.ToString(CultureInfo.InvariantCulture), variant.Revision ?? ""))]).Distinct()];
}
