using App.ZEKORootFacades;
using Engine.Injection;
using Engine.Pictures;
using Foundation.Logging;
using ServiceSdk.Profile;

namespace App.UI.Community;

/// <summary>Pictures of people and their creations, ready to show.</summary>
public interface IImageService
{
    /// <summary>None when the user has no picture.</summary>
    Task<Sprite?> FetchAvatar(string avatarId);
}

public sealed class ImageService(IAvatarServiceFacade avatarService) : IImageService
{
    private const float Megabyte = 1e-6f;

    private readonly IMoskLogger logger = new MoskLogger<ImageService>();

    public async Task<Sprite?> FetchAvatar(string avatarId)
    {
        if (await avatarService.FetchAvatar(avatarId, AvatarImageType.Head) is not { } texture)
        {
            logger.Verbose("Avatar id null. Returning null.");
            return null;
        }
        logger.Verbose($"Fetched avatar. Avatar Id: {avatarId}. Size: {MathF.Round(texture.Width * texture.Height * 4 * Megabyte, 2)} MB.");
        return new(texture);
    }
}

internal sealed class ImageServiceInstaller : Installer
{
    public override void InstallBindings() => Bind<ImageService>().ToInterfaces();
}
