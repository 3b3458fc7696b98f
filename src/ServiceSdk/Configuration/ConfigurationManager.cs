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

    private readonly ConfigurationFile<ApplicationConfiguration> applicationFile = new("ApplicationConfiguration", ApplicationConfiguration.Parse);
    private readonly ConfigurationFile<ApplicationConfiguration> defaultFile = new("ApplicationConfigurationDefault", ApplicationConfiguration.Parse);
    private readonly ConfigurationFile<OpenIDConfiguration> openIDFile = new("OpenIDConfiguration", Parse<OpenIDConfiguration>);
    private readonly ConfigurationFile<JWKSConfiguration> keysFile = new("JWKSConfiguration", Parse<JWKSConfiguration>);
    private readonly ConfigurationFile<URLConfiguration> addressesFile = new("URLConfiguration", Parse<URLConfiguration>);
    private readonly IHttpService http;
    private readonly SetupData setup;
    private readonly Func<Locale> locale;
    private bool isBuiltIn;

    internal ConfigurationManager(IHttpService http, SetupData setup, Func<Locale> locale) => (this.http, this.setup, this.locale) = (http, setup, locale);

    /// <summary>There once the account service has started; none only if even the built-in one cannot be read.</summary>
    public ApplicationConfiguration? ApplicationConfiguration { get; internal set; }

    internal OpenIDConfiguration? OpenIDConfiguration { get; private set; }
    internal JWKSConfiguration? JWKSConfiguration { get; private set; }
    internal URLConfiguration? URLConfiguration { get; private set; }

    /// <summary>By which the identity provider knows this app.</summary>
    internal string ClientId => CustomValue("zekoidclientid");

    internal static string CacheFolder => Path.Combine(Folders.Data, "Configs");

    /// <summary>A service's address from the application's configuration. Empty if that names none: what is asked for there fails like any request.</summary>
    internal string Endpoint(string name) => $"{ApplicationConfiguration?.Endpoints.GetValueOrDefault(name)}";

    /// <summary>Fetches what is new. Whatever fails, the configurations that can be had are there afterwards.</summary>
    internal async Task Update()
    {
        log.Info("checking for appconfig updates");
        try
        {
            await ServiceHosts.Ready;
            if (await UpdateApplication() && setup.UseZekoID) await UpdateIdentity();
        }
        catch (Exception error) { EngineLog.Error(error, this); }
        Load();
    }

    /// <summary>Whether there is an identity provider to speak to. One that was out of reach at the start is looked for again.</summary>
    internal async Task<bool> FindIdentity()
    {
        if (OpenIDConfiguration is null || JWKSConfiguration is null) await Update();
        return OpenIDConfiguration is not null && JWKSConfiguration is not null && ClientId.Length > 0;
    }

    /// <summary>For who started without a network, once there is one: the built-in configuration names no services.</summary>
    internal Task ReplaceBuiltIn() => isBuiltIn ? Update() : Task.CompletedTask;

    /// <summary>Looks for the services until they have been found once.</summary>
    internal async Task WaitForServices()
    {
        while (isBuiltIn && setup.GOAddress is not "")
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
        if (!setup.UseZekoID) return;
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
        if (setup.GOAddress is "") return false;
        var answer = await Ask();
        if (answer.StatusCode == 0 && Device.HasNetwork)
        {
            // One connection that breaks is not yet a missing network: a server that has just died takes others with it.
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
            ApplicationAddress(), new() { ["format"] = "json" }, new() { ["Accept-Language"] = locale().ContentLocale }, timeoutInSeconds: TimeOut);
    }

    private async Task UpdateIdentity()
    {
        if (Endpoint("openidconfiguration") is not { Length: > 0 } discovery) return;
        var query = $"?Culture={locale().ContentLocale}&ClientId={Uri.EscapeDataString(ClientId)}";
        await Task.WhenAll(UpdateProvider(), Fetch(Endpoint("urlconfiguration"), addressesFile));

        async Task UpdateProvider()
        {
            var provider = await Fetch(discovery + query, openIDFile);
            await Fetch(provider?.KeysAddress, keysFile);
        }
    }

    private async Task<T?> Fetch<T>(string? address, ConfigurationFile<T> file) where T : class
    {
        if (address is null or "") return null;
        var answer = await http.Get(address, timeoutInSeconds: TimeOut);
        return answer is { StatusCode: >= 200 and < 300, Data: { Length: > 0 } text } ? file.Store(text) : null;
    }

    private string ApplicationAddress()
    {
        var address = setup.GOAddress;
        if (setup.IsChinaBuild && setup.ChinaAppConfigs is { Count: > 0 } china)
        {
            var index = Array.IndexOf(chinaLocales, locale().FullLocale);
            address = china[index >= 0 && index < china.Count ? index : 0];
        }
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme != Uri.UriSchemeHttps && !uri.IsLoopback)
            throw new InvalidOperationException("The configuration URL can only be used with the HTTPS protocol.");
        var path = uri.AbsolutePath.Replace("/go/", "/go/android/", StringComparison.Ordinal);
        if (setup.UseLocaleForAppConfigUrl && !setup.IsChinaBuild) path = $"/{locale().ContentLocale}{path}";
        return uri.GetLeftPart(UriPartial.Authority) + path + uri.Query;
    }

    private string CustomValue(string name) => ApplicationConfiguration?.CustomValues.GetValueOrDefault(name)?.ToString() ?? "";

    private static T Parse<T>(string json) => JsonConvert.DeserializeObject<T>(json, PrivateSettersContractResolver.Settings) ?? throw new JsonException("It is empty.");
}
