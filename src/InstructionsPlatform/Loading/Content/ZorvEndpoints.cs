using ModelToolkit.Providers;
using ModelToolkit.Settings;

namespace InstructionsPlatform.Loading.Content;

/// <summary>The addresses of the services that instructions are loaded from. The configuration fills them in.</summary>
public sealed class ZorvEndpoints(ServiceBackend serviceEnvironment) : BaseEndpoints(serviceEnvironment)
{
    public string? BiAppProductsEndpoint => Named("biapp_products");
    public string? StickerRotations => Named("stickersrotation");
    public string? SkuPerformanceConfigs => Named("sku_performance_configs");

    public string BIEndpoint => Microservice + "/buildinginstructions";
    public string BISpecificEndpoint => BIEndpoint + "/specific";
    public string BIBatchSpecificEndpoint => BIEndpoint + "/batchspecific";
    public string Enrichment => BIEndpoint + "/enrichment";
    public string ConflictingElements => Microservice + "/conflictingelements";
    public string MaterialLibrary => Microservice + "/SpecialMaterials";
    public string MiscData => Microservice + "/Misc";

    /// <summary>The address for uploading edited misc data. The configuration does not change it.</summary>
    public static string MiscDataSave => ContentHosts.Protected + "/api/v1/Misc/save-misc";

    /// <param name="free">Whether the card asks for an answer; otherwise it thanks for one.</param>
    public string? NPSCard(bool free, string language) => Named($"npscard_{(free ? "available" : "taken")}_{language}");

    public bool TryGetEndpoint(string name, out string? address) => endpoints.TryGetValue(name, out address);

    private string? Named(string name) => endpoints.GetValueOrDefault(name);
}
