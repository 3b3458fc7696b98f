using Engine.Pictures;
using Foundation.Logging;
using ServiceSdk.Profile;

namespace App.AccountService;

/// <summary>Provides the avatars of users by their id.</summary>
public interface IAvatarServiceFacade
{
    Task<Texture?> FetchAvatar(string userGuid, AvatarImageType avatarType);
}

public sealed class AvatarServiceFacade(IAvatarService avatarService) : IAvatarServiceFacade
{
    private readonly IMoskLogger logger = new MoskLogger<AvatarServiceFacade>();

    public Task<Texture?> FetchAvatar(string userGuid, AvatarImageType avatarType)
    {
        logger.Verbose($"Fetching avatar with usedGuid: {userGuid}, avatar image type: {avatarType}.");
        return avatarService.FetchAvatar(userGuid, avatarType);
    }
}
