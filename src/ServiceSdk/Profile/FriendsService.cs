using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ServiceSdk.Configuration;
using ServiceSdk.Http;

namespace ServiceSdk.Profile;

/// <summary>The friends of the signed-in user.</summary>
public interface IFriendsService
{
    /// <summary>Empty when nobody is signed in, or without a proper answer.</summary>
    Task<IReadOnlyList<IUserProfile>> Download();
}

internal sealed class FriendsService(IHttpService http, ConfigurationManager configuration) : IFriendsService
{
    private const float TimeOut = 15;

    public async Task<IReadOnlyList<IUserProfile>> Download()
    {
        if (!await configuration.FindIdentity()) return [];
        var answer = await http.Get($"{configuration.OpenIDConfiguration!.Issuer}/api/v1/friends", authenticate: true,
            timeoutInSeconds: TimeOut);
        if (answer is not { StatusCode: 200, Data: { } data }) return [];
        try { return [.. JArray.Parse(data).Select(friend => UserProfile.Read($"{friend}")).OfType<IUserProfile>()]; }
        catch (JsonException) { return []; }
    }
}
