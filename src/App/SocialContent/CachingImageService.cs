using App.UI.Navigation;
using Engine.Pictures;
using Foundation.Caching;

namespace App.SocialContent;

/// <summary>Keeps every picture that it has delivered, until its creation is gone or has another.</summary>
public sealed class CachingImageService : IImageService, IDisposable
{
    private readonly IImageService inner;
    private readonly Cache<Sprite> cache = new();
    private readonly IDisposable[] subscriptions;

    public CachingImageService(IImageService inner)
    {
        this.inner = inner;
        subscriptions =
        [
            NavigationEventBus.OnResetProgress.Subscribe(cache.Clear), NavigationEventBus.OnCreationDeleted.Subscribe(cache.Remove),
            NavigationEventBus.OnCreationCreated.Subscribe(ForgetPhoto),
        ];
    }

    public Sprite? FetchCreationSprite(string creationId, bool thumbnail)
    {
        var key = thumbnail ? creationId + "_thumb" : creationId;
        return cache.IsCached(key) ? cache.Get(key) : cache.Set(key, inner.FetchCreationSprite(creationId, thumbnail));
    }

    public Task<Sprite?> FetchAvatar(string avatarId) => Fetch(avatarId, () => inner.FetchAvatar(avatarId));
    public Task<Sprite?> FetchImage(string url, bool useAuthorization) => Fetch(url, () => inner.FetchImage(url, useAuthorization));
    public Task<Sprite?> FetchAddressableSprite(string address) => Fetch(address, () => inner.FetchAddressableSprite(address));

    public void Dispose()
    {
        foreach (var subscription in subscriptions) subscription.Dispose();
    }

    /// <summary>It is told at each save, and the photo may have been taken anew.</summary>
    private void ForgetPhoto(string creationId)
    {
        cache.Remove(creationId);
        cache.Remove(creationId + "_thumb");
    }

    private async Task<Sprite?> Fetch(string key, Func<Task<Sprite?>> fetch) => cache.IsCached(key) ? cache.Get(key) : cache.Set(key, await fetch());
}
