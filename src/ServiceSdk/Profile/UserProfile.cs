using Engine.Pictures;
using Newtonsoft.Json;
using ServiceSdk.Http;

namespace ServiceSdk.Profile;

internal sealed class UserProfile : IUserProfile
{
    [JsonProperty("sub", Required = Required.Always)] public string UserID { get; private set; } = "";
    [JsonProperty("nickname")] public string DisplayName { get; private set; } = "";
    [JsonProperty("preferred_username")] public string Username { get; private set; } = "";
    [JsonProperty("name")] public string Name { get; private set; } = "";
    [JsonProperty("country")] public string Country { get; private set; } = "";
    [JsonProperty("isadult")] public bool IsAdult { get; private set; }
    [JsonProperty("email_verified")] private bool IsEmailVerified { get; set; }
    [JsonProperty("consents")] private List<string> ConsentList { get; set; } = [];

    [JsonIgnore] public AccountLevel AccountLevel => IsEmailVerified ? AccountLevel.EmailVerified : AccountLevel.PlayAccount;
    [JsonIgnore] public IReadOnlyList<string> Consents => ConsentList;
    [JsonIgnore] public Texture? Avatar { get; internal set; }

    /// <summary>Null if the document does not name a user.</summary>
    public static UserProfile? Read(string? json)
    {
        try { return JsonConvert.DeserializeObject<UserProfile>(json ?? "", settings); }
        catch (JsonException) { return null; }
    }

    private static readonly JsonSerializerSettings settings =
        new(PrivateSettersContractResolver.Settings) { NullValueHandling = NullValueHandling.Ignore };
}
