using Newtonsoft.Json;
using ServiceSdk.Http;

namespace ServiceSdk.Sessions;

/// <summary>The tokens of a session, as the service sends them. They never show in a log.</summary>
public sealed class AuthenticationModel
{
    [JsonProperty("id_token")] public string? IDToken { get; private set; }
    [JsonProperty("access_token")] public string? AccessToken { get; private set; }
    [JsonProperty("refresh_token")] public string? RefreshToken { get; private set; }

    /// <summary>In seconds.</summary>
    [JsonProperty("expires_in")] public int ExpiresIn { get; private set; }
    [JsonProperty("token_type")] public string? TokenType { get; private set; }

    /// <summary>Null for an answer without tokens.</summary>
    internal static AuthenticationModel? Read(string? answer)
    {
        try
        {
            var model = JsonConvert.DeserializeObject<AuthenticationModel>(answer ?? "", PrivateSettersContractResolver.Settings);
            return model?.AccessToken is { Length: > 0 } ? model : null;
        }
        catch (JsonException) { return null; }
    }

    /// <summary>Fills in what a renewal has left out because it has not changed.</summary>
    internal AuthenticationModel KeepingFrom(AuthenticationModel before)
    {
        IDToken ??= before.IDToken;
        RefreshToken ??= before.RefreshToken;
        return this;
    }
}
