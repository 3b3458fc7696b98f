using Engine;
using Engine.Devices;
using Engine.Storage;
using Engine.Time;
using Foundation.Logging;
using Newtonsoft.Json;
using ServiceSdk.Http;
using ServiceSdk.Localization;

namespace ServiceSdk.Configuration;

/// <summary>
/// The configurations that the services hand out. Without a network the last good copies hold, then those that come with
/// the program.
/// </summary>
public sealed class ConfigurationManager
{
    private const float TimeOut = 15, SecondsBetweenTries = 10;
    private static readonly string[] chinaLocales = ["zh_TW", "zh_HK", "zh_CN"];
    private static readonly ILog log = LogManager.GetLogger<ConfigurationManager>();

    private readonly ConfigurationFile<ApplicationConfiguration> applicationFile = new("ApplicationConfiguration",
        ApplicationConfiguration.Parse);
    private readonly ConfigurationFile<ApplicationConfiguration> defaultFile = new("ApplicationConfigurationDefault",
        ApplicationConfiguration.Parse);
    private readonly ConfigurationFile<OpenIDConfiguration> openIDFile = new("OpenIDConfiguration", Parse<OpenIDConfiguration>);
    private readonly ConfigurationFile<JWKSConfiguration> keysFile = new("JWKSConfiguration", Parse<JWKSConfiguration>);
    private readonly ConfigurationFile<URLConfiguration> addressesFile = new("URLConfiguration", Parse<URLConfiguration>);
    private readonly IHttpService http;
    private readonly Func<Locale> locale;
    private bool isBuiltIn, isComplete;

    internal ConfigurationManager(IHttpService http, SetupData setup, Func<Locale> locale)
    {
        this.http = http;
        Setup = setup;
        this.locale = locale;
    }

    /// <summary>Set once the account service has started; null only if even the built-in configuration cannot be read.</summary>
    public ApplicationConfiguration? ApplicationConfiguration { get; internal set; }

    /// <summary>What this build of the program does with accounts.</summary>
    internal SetupData Setup { get; }

    internal OpenIDConfiguration? OpenIDConfiguration { get; private set; }
    internal JWKSConfiguration? JWKSConfiguration { get; private set; }
    internal URLConfiguration? URLConfiguration { get; private set; }

    /// <summary>The id by which the identity provider knows this app.</summary>
    internal string ClientId => CustomValue("zekoidclientid");

    private bool HasIdentity => OpenIDConfiguration is not null && JWKSConfiguration is not null;

    internal static string CacheFolder => Path.Combine(Folders.Data, "Configs");

    /// <summary>
    /// A service's address from the application's configuration. Empty if it names none: requests to that service then fail.
    /// </summary>
    internal string Endpoint(string name) => $"{ApplicationConfiguration?.Endpoints.GetValueOrDefault(name)}";

    /// <summary>Downloads new configurations. Whatever fails, all that are available are loaded afterwards.</summary>
    internal async Task Update()
    {
        log.Info("checking for appconfig updates");
        isComplete = false;
        try
        {
            await ServiceHosts.Ready;
            isComplete = await UpdateApplication() && (!Setup.UseZekoID || await UpdateIdentity());
        }
        catch (Exception error) { EngineLog.Error(error, this); }
        Load();
    }

    /// <summary>Whether an identity provider is available. One that could not be reached at the start is tried again.</summary>
    internal async Task<bool> FindIdentity()
    {
        if (!HasIdentity) await Update();
        return HasIdentity && ClientId.Length > 0;
    }

    /// <summary>
    /// As <see cref="FindIdentity"/>, for pages of the provider: what the last update did not get may have changed since it was
    /// kept.
    /// </summary>
    internal async Task<bool> RenewIdentity()
    {
        if (!isComplete) await Update();
        return HasIdentity && ClientId.Length > 0;
    }

    /// <summary>For a token that is signed with a key that nobody knows yet: the provider may have a new one.</summary>
    internal async Task RenewKeys() => JWKSConfiguration = await Fetch(OpenIDConfiguration?.KeysAddress, keysFile) ?? JWKSConfiguration;

    /// <summary>
    /// Replaces the built-in configuration, which names no services, when a program that started without a network has one.
    /// </summary>
    internal Task ReplaceBuiltIn() => isBuiltIn ? Update() : Task.CompletedTask;

    /// <summary>Tries again until the services have been found once.</summary>
    internal async Task WaitForServices()
    {
        while (isBuiltIn && Setup.GOAddress is not "")
        {
            await Frames.RealDelay(SecondsBetweenTries);
            await ReplaceBuiltIn();
        }
    }

    internal void ClearCache()
    {
        applicationFile.Forget();
        openIDFile.Forget();
        keysFile.Forget();
        addressesFile.Forget();
    }

    private void Load()
    {
        ApplicationConfiguration = Read(applicationFile.Load);
        isBuiltIn = ApplicationConfiguration is null;
        ApplicationConfiguration ??= Read(defaultFile.Load);
        if (!Setup.UseZekoID) return;
        OpenIDConfiguration = Read(openIDFile.Load);
        JWKSConfiguration = Read(keysFile.Load);
        URLConfiguration = Read(addressesFile.Load);

        T? Read<T>(Func<T?> load) where T : class
        {
            try { return load(); }
            catch (JsonException error)
            {
                EngineLog.Error(error, this);
                return null;
            }
        }
    }

    /// <summary>False without a proper answer: then the other services will hardly give one either.</summary>
    private async Task<bool> UpdateApplication()
    {
        if (Setup.GOAddress is "") return false;
        var answer = await Ask();
        if (answer.StatusCode == 0 && Device.HasNetwork)
        {
            // One broken connection does not mean that there is no network: a server that has just stopped breaks others, too.
            await Frames.RealDelay(0.5);
            answer = await Ask();
        }
        if (answer.StatusCode is 0 or >= 300)
        {
            log.Error($"Appconfig status code : {answer.StatusCode}");
            return false;
        }
        try
        {
            if (answer.Data is { Length: > 0 } text) ApplicationConfiguration = applicationFile.Store(text);
            else log.Info("No new configuration was found on the remote. Using the existing configuration.");
        }
        catch (JsonException error) { EngineLog.Error(error, this); }
        ApplicationConfiguration ??= applicationFile.Load();
        return true;

        Task<HttpResponse> Ask() => http.Get(
            ApplicationAddress(), new() { ["format"] = "json" }, new() { ["Accept-Language"] = locale().ContentLocale },
            timeoutInSeconds: TimeOut);
    }

    /// <summary>False if one of the documents did not come.</summary>
    private async Task<bool> UpdateIdentity()
    {
        if (Endpoint("openidconfiguration") is not { Length: > 0 } discovery) return true;
        var query = $"?Culture={locale().ContentLocale}&ClientId={Uri.EscapeDataString(ClientId)}";
        var (keys, addresses) = (UpdateProvider(), Fetch(Endpoint("urlconfiguration"), addressesFile));
        return await keys is not null & await addresses is not null;

        async Task<JWKSConfiguration?> UpdateProvider()
        {
            var provider = await Fetch(discovery + query, openIDFile);
            return await Fetch(provider?.KeysAddress, keysFile);
        }
    }

    private async Task<T?> Fetch<T>(string? address, ConfigurationFile<T> file) where T : class
    {
        if (address is null or "") return null;
        var answer = await http.Get(address, timeoutInSeconds: TimeOut);
        if (answer is not { StatusCode: >= 200 and < 300, Data: { Length: > 0 } text }) return null;
        try { return file.Store(text); }
        catch (JsonException error)
        {
            // The other documents do not depend on this one.
            EngineLog.Error(error, this);
            return null;
        }
    }

    private string ApplicationAddress()
    {
        var address = Setup.GOAddress;
        if (Setup.IsChinaBuild && Setup.ChinaAppConfigs is { Count: > 0 } china)
        {
            var index = Array.IndexOf(chinaLocales, locale().FullLocale);
            address = china[index >= 0 && index < china.Count ? index : 0];
        }
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme != Uri.UriSchemeHttps && !uri.IsLoopback)
            throw new InvalidOperationException("The configuration URL can only be used with the HTTPS protocol.");
        var path = uri.AbsolutePath.Replace("/go/", "/go/android/", StringComparison.Ordinal);
        if (Setup.UseLocaleForAppConfigUrl && !Setup.IsChinaBuild) path = $"/{locale().ContentLocale}{path}";
        return uri.GetLeftPart(UriPartial.Authority) + path + uri.Query;
    }

    private string CustomValue(string name) => ApplicationConfiguration?.CustomValues.GetValueOrDefault(name)?.ToString() ?? "";

    private static T Parse<T>(string json) =>
        JsonConvert.DeserializeObject<T>(json, PrivateSettersContractResolver.Settings) ?? throw new JsonException("It is empty.");
}
