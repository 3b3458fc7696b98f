using Engine.Objects;
using Engine.Storage;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Loading.Content;
using ModelToolkit.Assets;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using Newtonsoft.Json;

namespace InstructionsPlatform.Tests.Loading;

public sealed class ProviderTests : LoadingTest
{
    [Fact]
    public void Each_document_is_asked_for_at_its_place()
    {
        var (web, packaged) = (Provider(LoadMethod.WEB), Provider(LoadMethod.STREAMING_ASSETS));
        Assert.Equal("s/api/v1/buildinginstructions ProductNumber=1", Ask(web.SkuRecipeAsset("1")));
        Assert.Equal("s/api/v1/buildinginstructions/specific ProductNumber=1 BuildingInstructionId=M Revision=2",
            Ask(web.SpecificBIRecipeAsset("1", "M", "2")));
        Assert.Equal("s/api/v1/buildinginstructions/batchspecific ProductNumber=1 Instructions=a_1 Instructions=b_2",
            Ask(web.BatchSpecificBIRecipeAsset("1", [("a", "1"), ("b", "2")])));
        Assert.Equal("s/api/v1/buildinginstructions/enrichment ProductNumber=1 BuildingInstructionId=M Revision=2 Language=de-de",
            Ask(web.StoryEnrichmentAsset("1", "M", "2", "de-DE")));
        Assert.Equal("s/api/v1/Misc ProductNumber=1 ModelId=M Revision=2", Ask(web.MiscDataAsset("1", "M", "2")));
        Assert.Equal("box autocrop=0 width=", Ask(web.BoxImageTextureAsset("box", "1", 0)));
        Assert.Equal("http://x/p?width=1280&q=1&height=800", Ask(web.StoryAsset("http://x/p?width=50&q=1", "1", LoadMethod.WEB)));
        Assert.Null(web.PathVideoTextureCoverAsset("m", "p", "", "1"));
        Assert.Equal("Skus/1/1_m.xml", Ask(packaged.SubmodelAsset("m", "anything.qbxf", "1")));
        Assert.Equal("Skus/1/1.M.2.en-us.json", Ask(packaged.StoryEnrichmentAsset("1", "M", "2", "de-DE")));
        Assert.Equal("sets/81304/81304.81304M.1.de-de.json", Ask(packaged.StoryEnrichmentAsset("81304", "81304M", "1", "de-DE")));
        Assert.Equal("Skus/1/1_m_p.png", Ask(packaged.TextureCoverAsset("m", "p", "", "1")));
        Assert.Equal("", Ask(packaged.SkuRecipeAsset("../../..")));
        Assert.Equal("HTTP://a", packaged.GetFullUrl("HTTP://a", "1"));
        Assert.True(((JsonAsset)web.SkuPerformanceConfigAsset()!).IsComplete());

        static string Ask(Asset? asset)
        {
            var args = asset!.Args;
            return string.Join(' ', (args.QueriesTuple ?? []).Select(query => $"{query.Key}={query.Value}")
                .Prepend(args.FullUrl.Replace(Folders.Packaged + "/", "")));
        }
    }

    [Fact]
    public void Queries_are_read_as_they_come()
    {
        Assert.Equal([new("a", "1,2"), new("b", ""), new("t", "x=y")], AssetAccessorUtils.DecodeQueryParameters("?a=1&a=2;b&=&t=x=y"));
        Assert.Equal("p?width=200&height=100", AssetAccessorUtils.FixImageResolutionsInUrlParams("p", 200, 100));
        Assert.Equal("x_a_b", NetworkUtils.CleanUrl("http://x/a/b"));
    }

    [Fact]
    public void A_configuration_without_addresses_is_refused()
    {
        const string whole = """{"configuration":{"zorvservices":[],"assets":[],"customvalues":{}}}""";
        var endpoints = new ZorvEndpoints(ServiceBackend.PRODUCTION);
        Assert.Empty(ConfigurationLoader.Apply(whole, endpoints, Provider(LoadMethod.WEB)).AbTestFrameworkConfig.AbTests);
        string[] lacking = [.. new[] { "zorvservices", "assets", "customvalues" }.Select(static name => whole.Replace(name, "x"))];
        foreach (var text in (string[])["", "{}", .. lacking])
            Assert.ThrowsAny<JsonException>(() => ConfigurationLoader.Apply(text, endpoints, Provider(LoadMethod.WEB)));
    }

    [Fact]
    public void A_host_can_package_the_stories_and_load_all_else_from_elsewhere()
    {
        var options = new BiLoadManagerOptions
        {
            WebEnvironment = WebBackend.LIVE,
            ConfigLoadMethod = LoadMethod.STREAMING_ASSETS,
            ModelLoadMethod = LoadMethod.STREAMING_ASSETS,
            LoadEnrichmentFromResources = true,
        };
        var provider = Await(ConfigurationLoader.Load(options, new ZorvOstrelService(1, new NoContentKeys()), default)).Provider;
        Templates.Add("1_enrichment", static () => "{}");
        Assert.Equal("{}", ((JsonAsset)provider.StoryEnrichmentAsset("1", "M", "2", "en-GB")!).JsonText);
        Assert.EndsWith("Skus/1/1_m.xml", provider.SubmodelAsset("m", "", "1")!.Args.FullUrl);
    }

    private static ZorvAssetProvider Provider(LoadMethod method)
    {
        var endpoints = new ZorvEndpoints(ServiceBackend.PRODUCTION);
        endpoints.AddService(ServiceBackend.PRODUCTION, "s");
        return new(method, method, method, WebBackend.LIVE, new BundleManifest(), endpoints, true,
            new ZorvOstrelService(1, new NoContentKeys()), false);
    }
}
