namespace ServiceSdk.Sessions;

internal static class ZekoIdSettings
{
    /// <summary>What the app asks the identity provider for.</summary>
    public const string Scope = "openid profile email consents appstate offline_access";

    /// <summary>Where the browser comes back to, behind this machine's own address.</summary>
    public const string ReturnPath = "/authresponse";

    /// <summary>The session's place among the settings and among the secrets.</summary>
    public const string SessionKey = "ZEKOIDSession";

    public const string LevelKey = "ZEKOIDAuthorizationLevel";
}
