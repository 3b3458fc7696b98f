using App.AccountService;
using App.Data.UserCreations;
using Engine.Content;
using Engine.Pictures;
using Foundation.Logging;
using ServiceSdk.Profile;

namespace App.Creations.SocialContent;

public sealed class ImageService(IAvatarServiceFacade avatarService, IHttpServiceFacade httpService, CreationRoom creations,
    IConfigurationManagerFacade? configuration = null) : IImageService
{
    private readonly IMoskLogger logger = new MoskLogger<ImageService>();

    public Sprite? FetchCreationSprite(string creationId, bool thumbnail)
    {
        logger.Verbose($"Fetching creation image. Uid: {creationId}.");
        var photo = thumbnail ? creations.FindThumbnail(creationId) : creations.FindPhoto(creationId);
        // Pictures of these widths stand in for photos that could not be read.
        if (photo is null || Texture.FromFile(photo.Bytes) is not { Width: not (4 or 16) } texture) return null;
        logger.Verbose($"Fetched creation image. Uid: {creationId}.");
        return Show(texture);
    }

    public async Task<Sprite?> FetchAvatar(string avatarId)
    {
        if (await avatarService.FetchAvatar(avatarId, AvatarImageType.Head) is not { } texture)
        {
            logger.Verbose("Avatar id null. Returning null.");
            return null;
        }
        logger.Verbose($"Fetched avatar. Avatar Id: {avatarId}. Size: {MegabytesOf(texture)} MB.");
        return Show(texture);
    }

    public async Task<Sprite?> FetchImage(string url, bool useAuthorization)
    {
        logger.Verbose($"Fetching image. URL:{url}.");
        if (await httpService.GetTexture(url, useAuthorization && IsOwn(url)) is not { } texture)
        {
            logger.Verbose("Image is null. Returning null.");
            return null;
        }
        logger.Verbose($"Fetched image. URL:{url}. Size: {MegabytesOf(texture)} MB.");
        return Show(texture);
    }

    public Task<Sprite?> FetchAddressableSprite(string address)
    {
        logger.Verbose($"Fetching addressable sprite. Address: {address}.");
        var sprite = Packaged.Load<Sprite>(address);
        if (sprite is null) logger.Error($"Fetching addressable sprite failed. Address: {address}.");
        else logger.Verbose($"Fetched addressable sprite. Address: {address}.");
        return Task.FromResult(sprite);
    }

    /// <summary>
    /// Checks whether an address belongs to the community's own server. Posts contain arbitrary picture addresses, and the
    /// user's token must not be sent to other servers.
    /// </summary>
    private bool IsOwn(string url) =>
        configuration?.GetApplicationEndpoint(SocialContentService.MoskServiceEndPointKey, out var service) == true
            && Uri.TryCreate(url, UriKind.Absolute, out var address) && Uri.TryCreate($"{service}", UriKind.Absolute, out var own)
            && address.GetLeftPart(UriPartial.Authority) == own.GetLeftPart(UriPartial.Authority);

    private static double MegabytesOf(Texture texture) => Math.Round(texture.Width * texture.Height * 4 / 1e6, 2);

    private static Sprite Show(Texture texture)
    {
        texture.WrapX = texture.WrapY = Wrap.Clamp;
        return new(texture);
    }
}
