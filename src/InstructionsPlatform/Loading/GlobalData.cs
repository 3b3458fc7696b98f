using System.Globalization;
using Engine.Pictures;
using Foundation.Logging;
using InstructionsPlatform.Loading.Content;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Utilities;
using ModelToolkit.Assets;
using ModelToolkit.Materials;
using ModelToolkit.Storage;

namespace InstructionsPlatform.Loading;

/// <summary>The data that all sets share.</summary>
/// <param name="NpsConfiguration">Null if builders are not to be asked for feedback.</param>
/// <param name="StickerRotations">The rotations in degrees, by sheet and sticker.</param>
/// <param name="AdditionalBrickData">Null if look-alikes are switched off or could not be loaded.</param>
/// <param name="SpecialMaterials">The service's table of bricks with special materials; null if the packaged one is used.</param>
public sealed record GlobalDataAccessor(
    ZorvAssetProvider ZorvAssetProvider, NpsConfiguration? NpsConfiguration,
    IReadOnlyDictionary<string, Dictionary<string, int>> StickerRotations,
    IReadOnlyList<SkuPerformanceConfigModel> SkuPerformanceConfig, ElementsData? AdditionalBrickData, string? SpecialMaterials)
{
    /// <summary>Puts the shared table in use. Each visit needs that, because the material library ends with the one before.</summary>
    internal void ApplySpecialMaterials()
    {
        if (SpecialMaterials is null) return;
        try { MaterialFactory.Instance.MaterialLibrary.ProcessLibraryJson(SpecialMaterials); }
        catch (Exception error)
        {
            ZEKOLogger.LogWarning(ZORVPlatformLogCategories.Loaders, $"The material library of the service cannot be read: {error}");
        }
    }
}

/// <summary>The cards that ask builders for feedback.</summary>
/// <param name="CompletionCondition">The percentage of a set that must be finished before builders are asked.</param>
public sealed record NpsConfiguration(int CompletionCondition, Texture? AvailableNpsCard, Texture? TaknNpsCard, Texture? OptionATexture,
    Texture? OptionBTexture)
{
    public const string OptionA = "npscard_option_a", OptionB = "npscard_option_b";
}

/// <summary>The memory requirements of a set.</summary>
public sealed class SkuPerformanceConfigModel
{
    public enum Platform { iOS, Android }

    public string SkuId { get; set; } = "";
    public List<PlatformEntry> Platforms { get; set; } = [];

    /// <summary>Returns 0 if there is no value. The platform of the content applies, not that of the device.</summary>
    public int GetMinRequiredMemoryInGb() => Own?.Min ?? 0;

    /// <summary>The memory needed for simplified graphics.</summary>
    public int GetReducedRequiredMemoryInGb() => Own?.Reduced ?? 0;

    private PlatformEntry? Own => Platforms.Find(static entry => entry.Platform == Platform.Android);

    public sealed class PlatformEntry
    {
        public Platform Platform { get; set; }
        public int Min { get; set; }
        public int Reduced { get; set; }
    }
}

internal static class GlobalDataLoader
{
    private const string AnyLanguage = "default";

    public static async Task<GlobalDataAccessor> Load(BiLoadManagerOptions options, ConfigurationAccessor configuration,
        CancellationToken cancellationToken)
    {
        var provider = configuration.Provider;
        var rotations = provider.StickerRotationsAsset() as XmlAsset;
        var performance = MarkOptional(provider.SkuPerformanceConfigAsset()) as JsonAsset;
        var materials = MarkOptional(provider.MaterialLibraryAsset()) as JsonAsset;
        // The packaged library works as well, so an unavailable service must not prevent building.
        if (materials is not null && DataDiskCache.CachePreferences.DataAccessMethod != DataAccessMethod.CacheOnly
            && !await NetworkUtils.HasInternetConnection(cancellationToken: cancellationToken)) materials = null;
        var cards = bool.TryParse(configuration.EnableNPS, out var asks) && asks ? new Cards(provider, options.Language) : null;
        var elements = options.EnableConflictingElements ? MarkOptional(provider.ConflictingElementsAsset()) as JsonAsset : null;
        await Downloads.Load([rotations, performance, materials, .. cards?.All ?? [], elements], null, cancellationToken);

        _ = int.TryParse(configuration.NPSCompletionCondition, NumberStyles.Integer, CultureInfo.InvariantCulture, out var completion);
        return new(provider, cards?.Read(completion), ReadStickerRotations(rotations?.XmlText),
            ContentJson.Read<List<SkuPerformanceConfigModel>>(performance?.JsonText) ?? [], ElementsData.Read(elements?.JsonText),
            materials?.JsonText);
    }

    private static Asset? MarkOptional(Asset? asset)
    {
        if (asset is not null) asset.Optional = true;
        return asset;
    }

    private static Dictionary<string, Dictionary<string, int>> ReadStickerRotations(string? xml)
    {
        var rotations = new Dictionary<string, Dictionary<string, int>>();
        if (xml is not null) StickerSheetAsset.ReadRotations(xml, rotations);
        return rotations;
    }

    private sealed class Cards(ZorvAssetProvider provider, string language)
    {
        private readonly TextureAsset? available = Card(provider, language, free: true), taken = Card(provider, language, free: false),
            optionA = Option(provider, NpsConfiguration.OptionA), optionB = Option(provider, NpsConfiguration.OptionB);

        public Asset?[] All => [available, taken, optionA, optionB];

        public NpsConfiguration Read(int completion) =>
            new(completion, available?.Texture, taken?.Texture, optionA?.Texture, optionB?.Texture);

        private static TextureAsset? Card(ZorvAssetProvider provider, string language, bool free) => provider.NpsCardTextureAsset(
            provider.ZorvEndpoints.NPSCard(free, language) ?? provider.ZorvEndpoints.NPSCard(free, AnyLanguage) ?? "") as TextureAsset;

        private static TextureAsset? Option(ZorvAssetProvider provider, string name) =>
            provider.ZorvEndpoints.TryGetEndpoint(name, out var address) ? provider.NpsCardTextureAsset(address!) as TextureAsset : null;
    }
}
