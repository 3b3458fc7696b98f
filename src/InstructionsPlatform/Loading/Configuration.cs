using Foundation.Logging;
using InstructionsPlatform.Loading.Content;
using InstructionsPlatform.Services;
using InstructionsPlatform.Themes;
using ModelToolkit.Assets;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using Newtonsoft.Json;

namespace InstructionsPlatform.Loading;

/// <summary>The configuration, and the provider that loads all other content.</summary>
/// <param name="EnableNPS">The raw text of the document.</param>
public sealed record ConfigurationAccessor(
    ZorvAssetProvider Provider, FranchiseManager FranchiseManager, string EnableNPS, string NPSCompletionCondition,
    AbTestFrameworkConfig AbTestFrameworkConfig);

/// <summary>Loads the document with the addresses of the services.</summary>
internal static class ConfigurationLoader
{
    private const string CONFIG_PATH = "ZORV/ZORV_BundledConfig";

    /// <summary>The time-out in seconds for the log-in that gives access to protected content.</summary>
    private const int LogInTimeOut = 60;

    public static async Task<ConfigurationAccessor> Load(BiLoadManagerOptions options, IZorvOstrelService ostrelService,
        CancellationToken cancellationToken)
    {
        if (options.ServiceEnvironment is ServiceBackend.PROTECTED or ServiceBackend.QA
            && await NetworkUtils.HasInternetConnection(cancellationToken: cancellationToken))
            await EnsureOstrelKeys(options.ServiceEnvironment, ostrelService, cancellationToken);

        var endpoints = new ZorvEndpoints(options.ServiceEnvironment);
        var provider = new ZorvAssetProvider(options.ConfigLoadMethod, options.ModelLoadMethod, options.ResourcesLoadMethod,
            options.WebEnvironment, new BundleManifest(), endpoints, options.UseBrickRevisioning, ostrelService, options.SaveToDisk)
        {
            LoadEnrichmentFromResources = options.LoadEnrichmentFromResources,
        };
        var document = provider.ConfigurationAsset(options.Locale, "", CONFIG_PATH,
            options.ConfigsFromResources ? LoadMethod.RESOURCES : LoadMethod.NONE);
        await Downloads.Load(document, cancellationToken);

        return Apply((document as JsonAsset)?.JsonText ?? "", endpoints, provider);
    }

    /// <exception cref="JsonException">The document is incomplete. Without addresses nothing else could be loaded.</exception>
    internal static ConfigurationAccessor Apply(string document, ZorvEndpoints endpoints, ZorvAssetProvider provider)
    {
        var configuration = JsonConvert.DeserializeObject<ConfigurationContainer>(document)?.configuration;
        if (configuration is not { zorvservices: { } services, assets: { } assets, customvalues: { } values })
            throw new JsonSerializationException("There is no complete configuration in the document.");
        foreach (var service in services)
            if (Enum.TryParse<ServiceBackend>(service.environment, ignoreCase: true, out var backend))
                endpoints.AddService(backend, service.url);
        foreach (var asset in assets) endpoints.AddEndpoint(asset.name, asset.url);
        provider.NpsUrl = configuration.npsUrl;
        return new(provider, new(FranchiseData.Default()), values.enablenps, values.npscompletioncondition,
            new([.. (configuration.abTests ?? []).Select(static _ => new AbTestConfig())]));
    }

    /// <summary>
    /// Logs in to get the access keys. If that fails, the loading goes on, and protected content fails later with its own
    /// reason.
    /// </summary>
    private static async Task EnsureOstrelKeys(ServiceBackend backend, IZorvOstrelService ostrelService,
        CancellationToken cancellationToken)
    {
        ZEKOLogger.LogInfo(ZORVPlatformLogCategories.OSTREL, $"Loading ostrel tokens for {backend}");
        await ostrelService.SetTimeout(LogInTimeOut).RetrieveValidKeychain(backend, cancellationToken);
        // Only the type is logged, never the tokens.
        if (ostrelService.GetLoadedKeychainForEnvironment(backend) is { } keychain)
            ZEKOLogger.LogInfo(ZORVPlatformLogCategories.OSTREL, $"Loaded OSTREL keychain :{keychain.GetType()}");
        else ZEKOLogger.LogError(ZORVPlatformLogCategories.OSTREL, $"failed to load ostrel tokens for {backend}");
    }
}
