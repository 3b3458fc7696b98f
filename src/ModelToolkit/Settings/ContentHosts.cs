using Engine;

namespace ModelToolkit.Settings;

/// <summary>Where the content services answer, without a slash at the end. The program sets them when it starts.</summary>
public static class ContentHosts
{
    /// <summary>The web hosts that know the configuration's address.</summary>
    public static string Live { get; set; } = "";
    public static string WebQa { get; set; } = "";
    public static string Development { get; set; } = "";

    /// <summary>The content service of each environment that asks for an access key.</summary>
    public static string Protected { get; set; } = "";
    public static string Qa { get; set; } = "";
    public static string Production { get; set; } = "";

    static ContentHosts() => StaticState.Cleared += static () => Live = WebQa = Development = Protected = Qa = Production = "";
}
