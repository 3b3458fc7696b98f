using System.Globalization;
using InstructionsPlatform.Loading.Content;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Utilities;
using ModelToolkit.Assets;
using ModelToolkit.Providers;

namespace InstructionsPlatform.Loading;

/// <summary>A set as described by its recipe, with assets that have not been loaded yet.</summary>
internal sealed class SkuDraft
{
    // Values for the requests where the recipe has none.
    private const string Missing = "Missing!", Unknown = "Unknown";
    private const int YoungBuildersBefore = 5, AdultsFrom = 18;

    private readonly string setId;
    private readonly ZorvAssetProvider provider;
    private readonly BiLoadManagerOptions options;

    /// <exception cref="Newtonsoft.Json.JsonException">The recipe is not valid.</exception>
    public SkuDraft(string? recipeText, string setId, ZorvAssetProvider provider, BiLoadManagerOptions options)
    {
        (this.setId, this.provider, this.options) = (setId, provider, options);
        if (ContentJson.Read<SkuRecipe>(recipeText) is not { } recipe) return;
        // The numbers have a fixed format that does not depend on the user's language.
        if (recipe.Suitability is { } age) Suitability = (int)MathF.Round(float.Parse(age.From, CultureInfo.InvariantCulture));
        IsYoungBuilder = recipe.Suitability is not null && Suitability < YoungBuildersBefore;
        SubModels = [.. recipe.BuildingInstructions.Select(MakeSubModel)];
        if (recipe.HasDependencyGraph) DependencyGraphAsset = provider.DependencyGraphAsset(recipe.DependencyGraphUrl ?? "") as JsonAsset;
    }

    public IReadOnlyList<SubModelInfo> SubModels { get; } = [];
    public JsonAsset? DependencyGraphAsset { get; }

    /// <summary>The minimum age for the set, in whole years.</summary>
    public int Suitability { get; }
    public bool IsYoungBuilder { get; }
    public bool IsAdultSKU => Suitability >= AdultsFrom;

    public IReadOnlyList<Entity?> Assets =>
    [
        DependencyGraphAsset,
        .. SubModels.SelectMany(static one =>
            new Entity?[] { one.QbxfAsset, one.MiscDataAsset, one.ManifestAsset, one.EnrichmentAsset, one.StyledThemeAsset }),
    ];

    private SubModelInfo MakeSubModel(SkuRecipe.Instruction instruction, int index)
    {
        var (vxId, revision) = (instruction.Id.ToUpperInvariant(), Or(instruction.Revision, Missing));
        var isForPortfolio = instruction.HasEnrichment.Equals("true", StringComparison.OrdinalIgnoreCase);
        var themeUrl = Or(options.StylingUrl, instruction.StyledThemeUrl);
        return new()
        {
            Index = index,
            Name = instruction.Name,
            VxId = vxId,
            Revision = revision,
            LastModifiedDate = Or(instruction.LastModifiedDate, Missing),
            Maturity = Or(instruction.Maturity, Missing),
            TargetPlatform = Or(instruction.TargetPlatform, Unknown),
            QbxfUrl = instruction.Url,
            CoverUrl = FullUrl(instruction.ImageUrl),
            ModelImageMode = instruction.ModelImageMode,
            CYPImageMode = instruction.CYPImageMode,
            HasFullPortfolioEnrichment = isForPortfolio,
            FullPortfolioEnrichmentUrl = instruction.EnrichmentUrl,
            StyledThemeUrl = themeUrl,
            AnimationsLoadingOverride = options.AnimationsLoadingOverride,
            Paths = [.. instruction.Paths.Select(path => new PathData { Name = path.Name, CoverUrl = FullUrl(path.ImageUrl) })],
            QbxfAsset = provider.SubmodelAsset(instruction.Name, instruction.Url, setId) as XmlAsset,
            ManifestAsset = provider.ResourcesMethod == LoadMethod.WEB
                ? provider.BundleManifestAsset(setId, vxId, revision) as JsonAsset
                : null,
            MiscDataAsset = Optional(provider.MiscDataAsset(setId, vxId, revision)),
            EnrichmentAsset = isForPortfolio
                ? provider.FullPortfolioEnrichmentAsset(instruction.EnrichmentUrl, setId) as JsonAsset
                : Optional(provider.StoryEnrichmentAsset(setId, vxId, revision, options.Locale)),
            StyledThemeAsset = themeUrl == "" ? null : Optional(provider.StyledThemeAsset(themeUrl)),
        };
    }

    private string FullUrl(string address) => address == "" ? "" : provider.GetFullUrl(address, setId);

    private static string Or(string text, string other) => text == "" ? other : text;

    private static JsonAsset? Optional(Asset? asset)
    {
        if (asset is not null) asset.Optional = true;
        return asset as JsonAsset;
    }
}
