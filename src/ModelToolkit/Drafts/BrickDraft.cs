/*
 * Works out from a brick's parts and decoration which bundle assets it needs, and gives them to
 * the compound entity as its data entities. The brick alone determines the list, so there are no
 * base entities and no recipe to read.
 */
using System.Globalization;
using InstructionsLibrary.Bricks;
using ModelToolkit.Assets;
using ModelToolkit.Providers;

namespace ModelToolkit.Drafts;

/// <summary>The bundles that one kind of brick is made of: the geometry of its parts, and its prints.</summary>
public class BrickDraft : CompoundEntity
{
    protected readonly AssetProvider assetProvider;

    public BrickDraft(AssetProvider provider, Brick brick) : base(interruptOnFail: true) => (assetProvider, Brick) = (provider, brick);

    /// <summary>A draft whose bundles are already loaded.</summary>
    public BrickDraft(AssetProvider provider, Brick brick, Entity[] resourceEntities) : this(provider, brick)
    {
        // The given entities are taken as they are, and the status says complete without a look at
        // theirs.
        dataEntities = resourceEntities;
        EntityStatus = EntityStatus.Complete;
    }

    public Brick Brick { get; set; }

    public override float Progress() => RequestOperator.GetNormalizedEntityProgress(dataEntities);

    protected override void PopulateBaseEntities() => baseEntities = [];

    protected override void ReadRecipe() { }

    protected override void PopulateDataEntities()
    {
        var designs = new List<(string, string)>();
        foreach (var part in Brick.Parts)
        {
            // A variant comes in addition to the part's design, not in its place.
            if (part.Variant is { } variant) designs.Add(Describe(variant));
            designs.Add(Describe(part.Design));
        }
        var assets = AssetCache.GetAddBundleAssets<BrickGeometryAsset>(assetProvider, [.. designs]);
        // An id of 0 stands for a brick without decoration.
        if (Brick.DecorationBrief.Id != 0)
            assets.AddRange(AssetCache.GetAddBundleAssets<CompoundDecorationAsset>(assetProvider, [Describe(Brick.DecorationBrief)]));
        // Parts may share a design; each asset is listed once.
        dataEntities = [.. assets.Distinct()];
    }

    private static (string Id, string Revision) Describe(Identifier identifier) =>
        (identifier.Id.ToString(CultureInfo.InvariantCulture), identifier.Revision ?? "");
}
