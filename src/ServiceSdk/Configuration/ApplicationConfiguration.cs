using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace ServiceSdk.Configuration;

/// <summary>The app's configuration from the service: where the other services are, and whether this version may still run.</summary>
public sealed class ApplicationConfiguration
{
    private readonly JObject document;

    private ApplicationConfiguration(JObject document, JObject configuration)
    {
        this.document = document;
        Name = Needed("@name");
        Version = Needed("@version");
        ContentLanguage = Needed("@contentlanguage");
        Experience = Needed("experience");
        MinimumVersion = Needed("minimumversion");
        KillSwitch = bool.TryParse(TextOf(configuration["killswitch"]), out var isKilled) && isKilled;
        CustomValues = Map("customvalues");
        Endpoints = Map("endpoints");
        SoftUpgrade = Map("softupgrade");

        string Needed(string key) => TextOf(configuration[key]) ?? throw new JsonException($"The configuration has no {key}.");
        Dictionary<string, JToken> Map(string key) =>
            (configuration[key] as JObject)?.Properties().ToDictionary(property => property.Name, property => property.Value) ?? [];
    }

    public string Name { get; }
    public string Version { get; }
    public string ContentLanguage { get; }

    /// <summary>The name under which the app's states are kept.</summary>
    public string Experience { get; }

    /// <summary>The oldest version that may run; empty for none.</summary>
    public string MinimumVersion { get; }
    public bool KillSwitch { get; }
    public IReadOnlyDictionary<string, JToken> CustomValues { get; }
    public IReadOnlyDictionary<string, JToken> Endpoints { get; }

    /// <summary>The newer version that people are asked to take, and how; empty for none.</summary>
    public IReadOnlyDictionary<string, JToken> SoftUpgrade { get; }

    /// <summary>A text anywhere in the document, by its path from the top: "configuration.experience".</summary>
    public string? Text(string path) => TextOf(document.SelectToken(path));

    /// <summary>Fails for a text that is no configuration.</summary>
    internal static ApplicationConfiguration Parse(string json)
    {
        using var reader = new JsonTextReader(new StringReader(json)) { DateParseHandling = DateParseHandling.None, MaxDepth = 64 };
        var document = JObject.Load(reader);
        return new(document, document["configuration"] as JObject ?? throw new JsonException("There is no configuration in it."));
    }

    private static string? TextOf(JToken? token) =>
        token is JValue { Value: not null } value ? value.ToString(System.Globalization.CultureInfo.InvariantCulture) : null;
}
