using Newtonsoft.Json;

namespace ServiceSdk.Configuration;

/// <summary>Where the identity provider's services are, as it says itself.</summary>
internal sealed class OpenIDConfiguration
{
    [JsonProperty("issuer", Required = Required.Always)] public string Issuer { get; private set; } = "";
    [JsonProperty("authorization_endpoint", Required = Required.Always)] public string AuthorizationEndpoint { get; private set; } = "";
    [JsonProperty("token_endpoint", Required = Required.Always)] public string TokenEndpoint { get; private set; } = "";
    [JsonProperty("userinfo_endpoint", Required = Required.Always)] public string UserInfoEndpoint { get; private set; } = "";
    [JsonProperty("end_session_endpoint")] public string? EndSessionEndpoint { get; private set; }
    [JsonProperty("jwks_uri", Required = Required.Always)] public string KeysAddress { get; private set; } = "";
    [JsonProperty("code_challenge_methods_supported")] public List<string>? CodeChallengeMethods { get; private set; }
}

/// <summary>The keys with which the identity provider signs.</summary>
internal sealed class JWKSConfiguration
{
    [JsonProperty("keys", Required = Required.Always)] public List<JsonWebKey> Keys { get; private set; } = [];
}

internal sealed class JsonWebKey
{
    [JsonProperty("kid")] public string Id { get; private set; } = "";
    [JsonProperty("kty")] public string Type { get; private set; } = "";
    [JsonProperty("n")] public string Modulus { get; private set; } = "";
    [JsonProperty("e")] public string Exponent { get; private set; } = "";
}

/// <summary>The pages on which people look after their accounts.</summary>
internal sealed class URLConfiguration
{
    [JsonProperty(Required = Required.Always)] public string EditAccountPage { get; private set; } = "";
    [JsonProperty(Required = Required.Always)] public string DeleteAccountPage { get; private set; } = "";
    [JsonProperty] public string? SecurityPage { get; private set; }
}
