using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json.Linq;
using ServiceSdk.Configuration;

namespace App.AccountService;

/// <summary>Provides values of the services' configuration. Methods return false for missing values.</summary>
public interface IConfigurationManagerFacade
{
    bool GetCustomApplicationValue(string urlIdentifier, [NotNullWhen(true)] out JToken? url);
    bool GetApplicationEndpoint(string urlIdentifier, [NotNullWhen(true)] out JToken? url);
}

public sealed class ConfigurationManagerFacade(ConfigurationManager configurationManager) : IConfigurationManagerFacade
{
    public bool GetCustomApplicationValue(string urlIdentifier, [NotNullWhen(true)] out JToken? url) =>
        Find(configurationManager.ApplicationConfiguration?.CustomValues, urlIdentifier, out url);

    public bool GetApplicationEndpoint(string urlIdentifier, [NotNullWhen(true)] out JToken? url) =>
        Find(configurationManager.ApplicationConfiguration?.Endpoints, urlIdentifier, out url);

    private static bool Find(IReadOnlyDictionary<string, JToken>? values, string key, [NotNullWhen(true)] out JToken? value)
    {
        value = null;
        return values?.TryGetValue(key, out value) == true;
    }
}
