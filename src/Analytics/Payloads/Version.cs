namespace Analytics.Payloads;

public static class Version
{
    /// <summary>The tracker version sent with every event.</summary>
    public const string VERSION = "0.8.0";
    public const string ZEKO_VERSION = "0.1.0";
}
