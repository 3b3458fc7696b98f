using System.Globalization;
using Foundation.Logging;
using InstructionsLibrary;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using InstructionsLibrary.Reading;
using ModelToolkit.Assets;
using ModelToolkit.Materials;
using ModelToolkit.Providers;
using ModelToolkit.Queries;
using ModelToolkit.Utilities;
using TuqModelFile = InstructionsLibrary.Bricks.Model;

namespace ModelToolkit.Drafts;

/// <summary>Why a model could not be loaded or built.</summary>
public enum ModelErrorLoadCode { None, MissingModelRecipe, BadBrickDownload, InconsistentData, Unsupported, Cancelled, Unknown }

/// <summary>A whole model: its file, then the bundles of each kind of brick in it.</summary>
public class ModelDraft : CompoundEntity
{
    private const string LogName = "ModelSDK.Model";

    private readonly AssetProvider assetProvider;
    private readonly LoadMethod _loadMethod;
    private readonly string _qbxfUrl = "", _skuId = "", _vxId = "";
    private (TuqModelFile? Model, Exception? Problem)? reading;

    /// <param name="provider">The model generator's.</param>
    /// <param name="skuId">With the instruction's id it names the sheets of the model's stickers; without them there are none.</param>
    public ModelDraft(AssetProvider provider, LoadMethod loadMethod, string qbxfUrl, string skuId, string vxId, bool interruptOnFail)
        : this(provider, interruptOnFail)
    {
        _loadMethod = loadMethod;
        _qbxfUrl = qbxfUrl;
        _skuId = skuId;
        _vxId = vxId;
    }

    public ModelDraft(AssetProvider provider, string qbxfText, bool interruptOnFail) : this(provider, interruptOnFail)
    {
        baseEntities = [new XmlAsset(new(), qbxfText)];
        ReadRecipe();
        GatherBricks();
    }

    public ModelDraft(AssetProvider provider, TuqModelFile model, bool interruptOnFail) : this(provider, interruptOnFail)
    {
        TuqModel = model;
        GatherBricks();
    }

    protected ModelDraft(AssetProvider provider, bool interruptOnFail) : base(interruptOnFail) => assetProvider = provider;

    public ModelErrorLoadCode ErrorCode { get; private set; }
    public TuqModelFile? TuqModel { get; private set; }

    /// <summary>In the model's order. Equal bricks share a draft; a sticker whose sheet is unknown has none.</summary>
    public OrderedDictionary<Brick, BrickDraft?> BricksMap { get; } = [];
    public List<Asset> FailedAssets { get; } = [];

    private protected virtual IEnumerable<Brick>? Bricks => TuqModel?.Bricks;

    public override float Progress() => RequestOperator.GetNormalizedEntityProgress(dataEntities);

    public void SetBrickDraftsState(EntityStatus targetStatus)
    {
        foreach (var draft in dataEntities ?? []) draft.EntityStatus = targetStatus;
    }

    /// <summary>Lists what could not be loaded, and says so with the error code.</summary>
    public void CacheFailedAssets()
    {
        if (baseEntities is [Asset recipe, ..] && recipe.IsFailed())
        {
            FailedAssets.Add(recipe);
            ErrorCode = ModelErrorLoadCode.MissingModelRecipe;
            return;
        }
        foreach (var draft in (dataEntities ?? []).OfType<BrickDraft>())
            // A sheet that did not come has left its stickers without any pieces.
            foreach (var asset in (draft.GetDataEntities() ?? draft.GetBaseEntities() ?? []).OfType<Asset>())
            {
                if (!asset.IsFailed()) continue;
                if (!FailedAssets.Contains(asset)) FailedAssets.Add(asset);
                ErrorCode = ModelErrorLoadCode.BadBrickDownload;
            }
    }

    protected override void PopulateBaseEntities() =>
        baseEntities = [((ModelGeneratorAssetProvider)assetProvider).QbxfAsset(_qbxfUrl, _loadMethod) ?? new XmlAsset(new(), null)];

    protected override Action PrepareRecipe()
    {
        AssetCache.Install();
        return () =>
        {
            reading = Read();
            MaterialFactory.ReadAhead();
        };
    }

    protected override void ReadRecipe()
    {
        var (model, problem) = reading ?? Read();
        (TuqModel, reading) = (model, null);
        if (problem is VersionException)
        {
            ZEKOLogger.LogWarning(LogName, "QBXF version is not supported!");
            ErrorCode = ModelErrorLoadCode.Unsupported;
        }
        else if (problem is not null)
        {
            ZEKOLogger.LogWarning(LogName, $"Unknown TUQLib Exception -> {problem}");
            ErrorCode = ModelErrorLoadCode.Unknown;
        }
    }

    protected override void PopulateDataEntities()
    {
        if (Bricks is not { } bricks) return;
        foreach (var brick in bricks) BricksMap[brick] = BrickStore.GetOrAdd(brick, () => MakeDraft(brick));
        BrickStore.ClearStore();
        dataEntities = [.. BricksMap.Values.OfType<BrickDraft>().Distinct()];
    }

    private protected void GatherBricks()
    {
        PopulateDataEntities();
        EntityStatus = EntityStatus.Partial;
    }

    private (TuqModelFile? Model, Exception? Problem) Read()
    {
        using var stream = Utils.GenerateStreamFromString(((XmlAsset)baseEntities![0]).XmlText ?? "");
        try { return (ModelFactory.Create(stream), null); }
        catch (Exception error) { return (null, error); }
    }

    private BrickDraft? MakeDraft(Brick brick)
    {
        if (!brick.IsStickerBrick()) return new(assetProvider, brick);
        if (string.IsNullOrEmpty(_skuId) || string.IsNullOrEmpty(_vxId)) return null;
        var sheet = brick.GetStickerSheet();
        return new StickerDraft(assetProvider,
            (string.Create(CultureInfo.InvariantCulture, $"{_skuId}_{_vxId}_{sheet.Id}"), sheet.Revision ?? ""), brick);
    }
}

/// <summary>The same for the bricks of one sub-build. Its stickers have only the drafts that others have made.</summary>
public sealed class ModelSubBuildDraft : ModelDraft
{
    public ModelSubBuildDraft(AssetProvider provider, SubBuild subBuild) : base(provider, interruptOnFail: true)
    {
        TuqSubBuild = subBuild;
        GatherBricks();
    }

    public SubBuild? TuqSubBuild { get; }

    private protected override IEnumerable<Brick>? Bricks => TuqSubBuild?.GetBricks();
}
