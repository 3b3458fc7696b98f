using App.AccountService;
using Engine.Pictures;
using Foundation.Logging;

namespace App.Creations.SocialContent;

/// <summary>
/// Caches the most recently loaded pictures until their creation is deleted or gets a new photo. Pictures from the community
/// are also kept for the next start.
/// </summary>
public sealed class CachingImageService : IImageService, IDisposable
{
    private readonly IMoskLogger logger = new MoskLogger<CachingImageService>();
    private readonly IImageService inner;
    private readonly PictureCache cache = new();
    private readonly IDisposable[] subscriptions;

    public CachingImageService(IImageService inner)
    {
        this.inner = inner;
        subscriptions =
        [
            NavigationEventBus.OnResetProgress.Subscribe(Clear), NavigationEventBus.OnCreationDeleted.Subscribe(ForgetPhoto),
            NavigationEventBus.OnCreationCreated.Subscribe(ForgetPhoto),
        ];
    }

    public Sprite? FetchCreationSprite(string creationId, bool thumbnail)
    {
        var key = thumbnail ? creationId + "_thumb" : creationId;
        if (cache.Find(key) is not { } known) return cache.Keep(key, inner.FetchCreationSprite(creationId, thumbnail));
        logger.Verbose($"Fetching image: Key: {key}.");
        return known;
    }

    public Task<Sprite?> FetchAvatar(string avatarId) => Fetch(avatarId, () => inner.FetchAvatar(avatarId), isLasting: false);
    public void ForgetAvatar(string avatarId) => cache.Remove(avatarId);
    public Task<Sprite?> FetchImage(string url, bool useAuthorization) =>
        Fetch(url, () => inner.FetchImage(url, useAuthorization), isLasting: true);
    public Task<Sprite?> FetchAddressableSprite(string address) => inner.FetchAddressableSprite(address);

    public void Dispose()
    {
        foreach (var subscription in subscriptions) subscription.Dispose();
    }

    private void Clear()
    {
        logger.Debug("Clearing cache.");
        cache.Clear();
    }

    /// <summary>Also called whenever a creation is saved, because its photo may have been replaced.</summary>
    private void ForgetPhoto(string creationId)
    {
        logger.Debug($"Removing cached element: Key: {creationId}.");
        cache.Remove(creationId);
        cache.Remove(creationId + "_thumb");
    }

    /// <param name="isLasting">Whether the picture at this address never changes.</param>
    private async Task<Sprite?> Fetch(string key, Func<Task<Sprite?>> fetch, bool isLasting)
    {
        if (cache.Find(key) is { } known)
        {
            logger.Verbose($"Fetching image: Key: {key}.");
            return known;
        }
        if (isLasting && await SeenContent.RecallPicture(key) is { } seen) return cache.Keep(key, seen);
        if (await fetch() is not { } fetched) return isLasting ? null : cache.Keep(key, await SeenContent.RecallPicture(key));
        if (fetched.Texture is Texture picture) SeenContent.Keep(key, picture);
        return cache.Keep(key, fetched);
    }
}
