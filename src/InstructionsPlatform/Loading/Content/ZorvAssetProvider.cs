using System.Globalization;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Utilities;
using ModelToolkit.Assets;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;

namespace InstructionsPlatform.Loading.Content;

/// <summary>
/// Knows the location of all content of the instructions: in the packaged files, in the program's data, or at the services. It
/// only creates the assets; the callers load them.
/// </summary>
public sealed class ZorvAssetProvider(
    LoadMethod configMethod, LoadMethod recipesMethod, LoadMethod resourcesMethod, WebBackend webEnvironment, ICacheManifest manifest,
    ZorvEndpoints endpoints, bool useBrickRevisions, IZorvOstrelService ostrelService, bool saveToDisk)
    : AssetProvider(configMethod, resourcesMethod, webEnvironment, manifest, endpoints, useBrickRevisions, ostrelService, saveToDisk)
{
    private const string Market = "us", Culture = "en-us";

    /// <summary>The load method for all content of a set.</summary>
    public LoadMethod RecipesMethod => recipesMethod;
    public ZorvEndpoints ZorvEndpoints => endpoints;
    public string NpsUrl { get; set; } = "";

    /// <summary>Whether stories are read from the packaged resources.</summary>
    public bool LoadEnrichmentFromResources { get; init; }

    /// <summary>Whether this is the protected environment, the only one that accepts edited content.</summary>
    public bool IsOnProtectedEnvironment => BackendEnvironment == ServiceBackend.PROTECTED;

    private bool IsPackaged => recipesMethod == LoadMethod.STREAMING_ASSETS;
    private LoadMethod StoryMethod => LoadEnrichmentFromResources ? LoadMethod.RESOURCES : recipesMethod;

    // Content that all sets share.

    public Asset? StickerRotationsAsset(LoadMethod overrideMethod = LoadMethod.NONE) => Load<XmlLoader>(Or(overrideMethod), new()
    {
        Web = endpoints.StickerRotations,
        Streaming = "Text/sticker_rotations.xml", File = "Text/sticker_rotations.xml", Resource = "ZORV/sticker_rotations",
    });

    public Asset? ConflictingElementsAsset(LoadMethod overrideMethod = LoadMethod.NONE) => Load<JsonLoader>(Or(overrideMethod), new()
    {
        Web = endpoints.ConflictingElements,
        Streaming = "Text/ZORVConflictingElements.json",
        File = "Text/ZORVConflictingElements.json",
        Resource = "ZORV/ZORVConflictingElements",
    });

    /// <summary>Is empty and needs no loading if the configuration does not name this document.</summary>
    public Asset? SkuPerformanceConfigAsset() => ConfigMethod == LoadMethod.WEB && string.IsNullOrEmpty(endpoints.SkuPerformanceConfigs)
        ? new JsonAsset(new(), "", forceComplete: true)
        : Load<JsonLoader>(ConfigMethod, new() { Web = endpoints.SkuPerformanceConfigs, Streaming = "Text/sku_performance_config.json" });

    /// <summary>Returns null if the configuration names no content service.</summary>
    public Asset? MaterialLibraryAsset() => endpoints.Microservice == ""
        ? null
        : Load<JsonLoader>(LoadMethod.WEB, new() { Web = endpoints.MaterialLibrary });
    public Asset? NpsCardTextureAsset(string address) => Load<TextureLoader>(LoadMethod.WEB, new() { Web = address });

    // Content of one set.

    public Asset? SkuRecipeAsset(string setId) =>
        Load<JsonLoader>(recipesMethod, Recipe(setId) with { Web = endpoints.BIEndpoint, Queries = [("ProductNumber", setId)] });

    /// <summary>The recipe of one revision of one sub-model.</summary>
    public Asset? SpecificBIRecipeAsset(string setId, string modelId, string revision) => Load<JsonLoader>(recipesMethod, Recipe(setId) with
    {
        Web = endpoints.BISpecificEndpoint,
        Queries = [("ProductNumber", setId), ("BuildingInstructionId", modelId), ("Revision", revision)],
    });

    /// <summary>The recipe of the given revisions of several sub-models.</summary>
    public Asset? BatchSpecificBIRecipeAsset(string setId, IEnumerable<(string ModelId, string Revision)> subModels) =>
        Load<JsonLoader>(recipesMethod, Recipe(setId) with
        {
            Web = endpoints.BIBatchSpecificEndpoint,
            KeyFor = endpoints.BIEndpoint,
            Queries = [("ProductNumber", setId),
                .. subModels.Select(static one => ("Instructions", (string?)$"{one.ModelId}_{one.Revision}"))],
        });

    /// <summary>An instruction file. Packaged files are named after the sub-model.</summary>
    public Asset? SubmodelAsset(string subModelName, string address, string setId)
    {
        var file = IsPackaged ? $"{setId}_{subModelName}.xml" : address;
        return Load<XmlLoader>(recipesMethod, OfSet(setId, file));
    }

    public Asset? MiscDataAsset(string setId, string modelId, string revision) => Load<JsonLoader>(recipesMethod, new()
    {
        Web = endpoints.MiscData, Queries = [("ProductNumber", setId), ("ModelId", modelId), ("Revision", revision)],
        Streaming = $"MiscData/{setId}/{modelId}_{revision}.json", Resource = $"MiscData/{setId}/{modelId}_{revision}",
    });

    /// <summary>The request that uploads edited misc data.</summary>
    public Asset MiscPostDataAsset(string setId, string modelId, string revision, MiscDataSubmodel miscData)
    {
        var args = new AssetArgs { FullUrl = ZorvEndpoints.MiscDataSave, OperationType = HTTPMethod.POST, DisposeOnFinish = false };
        args.AddAccessKey(OstrelService, endpoints.MiscData);
        args.CustomHeaders!["Content-Type"] = "application/json";
        return new JsonAsset(args, ContentJson.Write(new { productNumber = setId, modelId, revision, body = ContentJson.Write(miscData) }),
            forceComplete: false);
    }

    /// <summary>The story of a sub-model. The packaged one is in English, the service has it in the user's language.</summary>
    public Asset? StoryEnrichmentAsset(string setId, string modelId, string revision, string locale) => Load<JsonLoader>(StoryMethod, new()
    {
        Web = endpoints.Enrichment,
        Queries = [("ProductNumber", setId), ("BuildingInstructionId", modelId), ("Revision", revision),
            ("Language", locale.ToLowerInvariant())],
        Streaming = StoryFile($"Skus/{setId}/{setId}.{modelId}.{revision}", locale), Resource = setId + "_enrichment",
    });

    public Asset? FullPortfolioEnrichmentAsset(string address, string setId) =>
        Load<JsonLoader>(StoryMethod, new() { Web = address, Resource = setId + "_enrichment" });
    public Asset? StyledThemeAsset(string address) => Load<JsonLoader>(MethodFor(address), new() { Web = address, Streaming = address });
    public Asset? DependencyGraphAsset(string address) => Load<JsonLoader>(recipesMethod, new() { Web = address });

    public JsonAsset? GetProductDataAsset(string setId)
    {
        var asset = Load<JsonLoader>(recipesMethod, new()
        {
            Web = $"{endpoints.BiAppProductsEndpoint}/{setId}",
            KeyFor = endpoints.BiAppProductsEndpoint,
            Queries = [("culture", Culture), ("market", Market)],
            Streaming = $"ProductData/{setId}/{setId}.json", Resource = $"ProductData/{setId}/{setId}",
        });
        if (asset is not null) asset.Optional = true;
        return asset as JsonAsset;
    }

    // Pictures and sounds. Packaged pictures are named after their subject.

    public Asset? SkuTextureAsset(string address, string setId) => Picture(address, setId);

    public Asset? TextureSubModelCoverAsset(string subModelName, string coverUrl, string setId) =>
        Picture(IsPackaged ? $"{setId}_{subModelName}.png" : coverUrl, setId);

    public Asset? TextureCoverAsset(string subModelName, string pathName, string coverUrl, string setId) =>
        Picture(IsPackaged ? $"{setId}_{subModelName}_{pathName}.png" : coverUrl, setId);

    /// <summary>Returns null if there is no film.</summary>
    public Asset? PathVideoTextureCoverAsset(string subModelName, string pathName, string coverUrl, string setId) =>
        IsPackaged ? Picture($"{setId}_{subModelName}_{pathName}VideoCover.png", setId) : coverUrl == "" ? null : Picture(coverUrl, setId);

    /// <summary>The cover of the film about the whole sub-model.</summary>
    public Asset? PathVideoTextureAsset(string subModelName, string coverUrl, string setId) =>
        Picture(IsPackaged ? $"{setId}_{subModelName}ModelVideoCover.png" : coverUrl, setId);

    /// <param name="width">In pixels; 0 leaves the size to the service.</param>
    public Asset? BoxImageTextureAsset(string address, string setId, int width) =>
        Load<TextureLoader>(recipesMethod, OfSet(setId, NetworkUtils.CleanUrl(address) + ".png") with
        {
            Web = address,
            Queries = [("autocrop", "0"), ("width", width > 0 ? width.ToString(CultureInfo.InvariantCulture) : null)],
        });

    /// <summary>A picture of a story in the screen's size.</summary>
    public Asset? StoryAsset(string address, string setId, LoadMethod method) => Load<TextureLoader>(method, OfSet(setId, address) with
    {
        Web = AssetAccessorUtils.InScreenSize(address),
        KeyFor = address,
        IsKept = true,
    });

    public Asset? FranchiseTextureAsset(string address) => Load<TextureLoader>(MethodFor(address), new() { Web = address, IsKept = true });
    public Asset? ChoiceTextureAsset(string address) => Load<TextureLoader>(LoadMethod.WEB, new() { Web = address, IsKept = true });
    public Asset? AudioAsset(string address) => Load<AudioLoader>(LoadMethod.WEB, new() { Web = address });

    /// <summary>Returns the complete address for a path in a set's document.</summary>
    public string GetFullUrl(string path, string setId) =>
        path.HasUrlPrefix() || !IsPackaged ? path : BaseProvider.FindStreaming($"Skus/{setId}/{path}") ?? "";

    /// <summary>A packaged story in the builder's language; the English one where there is no other.</summary>
    private static string StoryFile(string name, string locale)
    {
        var own = $"{name}.{locale.ToLowerInvariant()}.json";
        return File.Exists(BaseProvider.FindStreaming(own)) ? own : name + ".en-us.json";
    }

    private static ContentPlace Recipe(string setId) => OfSet(setId, setId + ".json") with { Resource = $"Skus/{setId}/{setId}" };

    private static ContentPlace OfSet(string setId, string file) =>
        new() { Web = file, Streaming = $"Skus/{setId}/{file}", File = $"SKUs/{setId}/{file}" };

    private Asset? Picture(string address, string setId) =>
        Load<TextureLoader>(recipesMethod, OfSet(setId, address) with { IsKept = true });

    /// <summary>The documents of packaged sets can name content at web addresses, too.</summary>
    private LoadMethod MethodFor(string address) => address.HasUrlPrefix() ? LoadMethod.WEB : recipesMethod;

    private LoadMethod Or(LoadMethod overrideMethod) => overrideMethod == LoadMethod.NONE ? ConfigMethod : overrideMethod;

    private Asset? Load<TLoader>(LoadMethod method, ContentPlace place) where TLoader : BaseProvider, new() =>
        place.Load<TLoader>(method, OstrelService)?.WithSaveToDisk(SaveToDisk);
}
