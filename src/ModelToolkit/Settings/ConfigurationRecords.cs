using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace ModelToolkit.Settings;

/// <summary>
/// The platform's configuration document; its members are named as in the document. Objects and lists that it lacks are null.
/// </summary>
public sealed class ConfigurationContainer
{
    public Configuration? configuration { get; set; }

    public override string ToString() => JsonConvert.SerializeObject(this);
}

public sealed class Configuration
{
    public string contentlanguage { get; set; } = "";
    public string experience { get; set; } = "";
    public string killswitch { get; set; } = "";
    public string zekotracking { get; set; } = "";
    public string litetracking { get; set; } = "";
    public string minimumversion { get; set; } = "";
    public string name { get; set; } = "";
    public string notracking { get; set; } = "";
    public string platform { get; set; } = "";
    public string tracking { get; set; } = "";
    public string trackingsampling { get; set; } = "";
    public string version { get; set; } = "";
    public string npsUrl { get; set; } = "";
    public List<ConfigAsset>? assets { get; set; }
    public List<ServiceForEnvironment>? zorvservices { get; set; }
    public CustomValues? customvalues { get; set; }

    /// <summary>Kept unparsed for the code that sets up the A/B tests.</summary>
    public JArray? abTests { get; set; }
}

/// <summary>One named endpoint.</summary>
public sealed class ConfigAsset
{
    public string name { get; set; } = "";
    public string url { get; set; } = "";
}

/// <summary>The content service's address in one environment.</summary>
public sealed class ServiceForEnvironment
{
    public string environment { get; set; } = "";
    public string url { get; set; } = "";
}

public sealed class CustomValues
{
    public string appversion { get; set; } = "";
    public string enablenps { get; set; } = "";
    public string npscompletioncondition { get; set; } = "";
}
