using Engine.Pictures;
using Foundation.Logging;
using ServiceSdk.Configuration;
using ServiceSdk.Http;

namespace ServiceSdk.Profile;

internal sealed class AvatarService(IHttpService http, ConfigurationManager configuration) : IAvatarService
{
    private static readonly ILog log = LogManager.GetLogger<AvatarService>();

    public async Task<Texture?> FetchAvatar(string userGuid, AvatarImageType avatarType)
    {
        var picture = await http.GetTexture(
            $"{configuration.Endpoint("avatarservice")}api/avatar/{Uri.EscapeDataString(userGuid)}/{avatarType}");
        if (picture is null) log.Info("Failed to download avatar.");
        return picture;
    }
}
