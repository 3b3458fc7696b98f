using Engine.Content;
using Newtonsoft.Json;
using ServiceSdk.Http;

namespace ServiceSdk.Configuration;

/// <summary>How this build of the program uses the account service.</summary>
public sealed class SetupData
{
    private const string ResourceName = "SetupData";

    /// <summary>Address of the application's configuration. A path alone belongs to <see cref="ServiceHosts.Configuration"/>.</summary>
    public string GOUrl { get; private set; } = "/go/249/1/";
    public bool UseLocaleForAppConfigUrl { get; private set; }
    public bool AllowGuestAccount { get; private set; }

    /// <summary>In the order in which they are offered.</summary>
    public List<string> SupportedLocales { get; private set; } = ["en_US"];
    public string FallbackLocale { get; private set; } = "";

    /// <summary>The language that is used whatever the user chooses; empty for none.</summary>
    public string OverrideLocale { get; private set; } = "";
    public bool AskPermissionsAtStartup { get; private set; }

    /// <summary>Whether the program has accounts.</summary>
    public bool UseZekoID { get; private set; }
    public bool IsChinaBuild { get; private set; }
    public List<string> ChinaAppConfigs { get; private set; } = [];

    /// <summary>The full address of the configuration, which also serves to check the network; empty when no service is known.</summary>
    internal string GOAddress => !GOUrl.StartsWith('/') ? GOUrl
        : ServiceHosts.Configuration is "" ? ""
        : ServiceHosts.Configuration + GOUrl;

    /// <summary>Null if the resource is missing or damaged.</summary>
    public static SetupData? Load() => Packaged.Read(ResourceName, Parse);

    /// <summary>Ends the program if the resource is missing or damaged.</summary>
    public static SetupData Need() => Packaged.Need(ResourceName, Parse);

    private static SetupData? Parse(string text) =>
        JsonConvert.DeserializeObject<SetupData>(text, PrivateSettersContractResolver.Settings);
}
