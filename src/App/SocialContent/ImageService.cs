using App.Data;
using App.ZEKORootFacades;
using Engine.Content;
using Engine.Pictures;
using Foundation.Logging;
using ServiceSdk.Profile;

namespace App.SocialContent;

/// <summary>Pictures of people and their creations, ready to show. What cannot be had is none.</summary>
public interface IImageService
{
    /// <summary>A photo of the user's own.</summary>
    /// <param name="creationId">The creation's number.</param>
    Sprite? FetchCreationSprite(string creationId, bool thumbnail);
    Task<Sprite?> FetchAvatar(string avatarId);
    Task<Sprite?> FetchImage(string url, bool useAuthorization);

    /// <summary>One that comes with the app.</summary>
    Task<Sprite?> FetchAddressableSprite(string address);
}

public sealed class ImageService(IAvatarServiceFacade avatarService, IHttpServiceFacade httpService, Lazy<IDataManager> dataManager, IConfigurationManagerFacade? configuration = null) : IImageService
{
    private readonly IMoskLogger logger = new MoskLogger<ImageService>();

    public Sprite? FetchCreationSprite(string creationId, bool thumbnail)
    {
        logger.Verbose($"Fetching creation image. Uid: {creationId}.");
        var isThere = thumbnail ? dataManager.Value.LoadUserCreationThumbnail(creationId, out var photo) : dataManager.Value.LoadUserCreationPhoto(creationId, out photo);
        return isThere && Texture.FromFile(photo!.Bytes) is { } texture ? Show(texture) : null;
    }

    public async Task<Sprite?> FetchAvatar(string avatarId)
    {
        if (await avatarService.FetchAvatar(avatarId, AvatarImageType.Head) is { } texture) return Show(texture);
        logger.Verbose("Avatar id null. Returning null.");
        return null;
    }

    public async Task<Sprite?> FetchImage(string url, bool useAuthorization)
    {
        if (await httpService.GetTexture(url, useAuthorization && IsOwn(url)) is { } texture) return Show(texture);
        logger.Verbose($"Image is null. URL: {url}.");
        return null;
    }

    public Task<Sprite?> FetchAddressableSprite(string address)
    {
        var sprite = Packaged.Load<Sprite>(address);
        if (sprite is null) logger.Error($"Fetching addressable sprite failed. Address: {address}.");
        return Task.FromResult(sprite);
    }

    /// <summary>Posts name the addresses of their pictures; the user's token is for the community's own server only.</summary>
    private bool IsOwn(string url) => configuration?.GetApplicationEndpoint(SocialContentService.MoskServiceEndPointKey, out var service) == true
        && Uri.TryCreate(url, UriKind.Absolute, out var address) && Uri.TryCreate($"{service}", UriKind.Absolute, out var own)
        && address.GetLeftPart(UriPartial.Authority) == own.GetLeftPart(UriPartial.Authority);

    private static Sprite Show(Texture texture)
    {
        texture.WrapX = texture.WrapY = Wrap.Clamp;
        return new(texture);
    }
}
