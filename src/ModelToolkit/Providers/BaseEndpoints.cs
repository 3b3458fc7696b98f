/*
 * Gives the providers the addresses they ask, for whichever environment is chosen. AddService and
 * AddEndpoint fill two tables, and each property reads its table anew, so a change of
 * ServiceEnvironment counts from the next read. The three configuration addresses use neither
 * table and can be read before anything is added.
 */
using ModelToolkit.Settings;
using ModelToolkit.Utilities;

namespace ModelToolkit.Providers;

/// <summary>The content service's address in each environment, and the endpoints that the configuration names.</summary>
public class BaseEndpoints(ServiceBackend serviceEnvironment)
{
    private const string _contentPostServiceNode = "zorv-content-post-service";
    private const string ConfigurationPath = "/go/313";

    protected readonly Dictionary<ServiceBackend, string> services = [];
    protected readonly Dictionary<string, string> endpoints = [];

    public ServiceBackend ServiceEnvironment { get; set; } = serviceEnvironment;

    public virtual string LiveConfigurationGOURL => ContentHosts.Live + ConfigurationPath;
    public virtual string QAConfigurationGOURL => ContentHosts.WebQa + ConfigurationPath;
    public virtual string DevConfigurationGOURL => ContentHosts.Development + ConfigurationPath;
    public virtual string DecorationEndpoint => Utils.UrlCombine(Microservice, "/decorations/");
    public virtual string GeometryEndpoint => Utils.UrlCombine(Microservice, "/bricks/");
    public virtual string StickerEndpoint => Utils.UrlCombine(Microservice, "/stickersheets/");
    public virtual string ManifestEndpoint => Utils.UrlCombine(Microservice, "/assetbundles/specificmanifest");
    /// <summary>
    /// Empty until AddService has run for the current environment; the four endpoints above are
    /// then joined to an empty base.
    /// </summary>
    public virtual string Microservice => services.GetValueOrDefault(ServiceEnvironment, "");
    public virtual string PostMicroservice => endpoints.GetValueOrDefault(_contentPostServiceNode, "");

    /// <summary>The first address of an environment stays.</summary>
    public void AddService(ServiceBackend backend, string url) => services.TryAdd(backend, url.TrimEnd('/') + "/api/v1");

    /// <summary>
    /// Here the last value of a name wins, while AddService keeps the first.
    /// </summary>
    public void AddEndpoint(string name, string value) => endpoints[name] = value;
}
