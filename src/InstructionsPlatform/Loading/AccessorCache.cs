using Foundation.Logging;

namespace InstructionsPlatform.Loading;

/// <summary>
/// Caches the last loaded result as long as the same is requested. While another load runs, or if it fails, the old result stays
/// available for requests that it fits.
/// </summary>
internal sealed class AccessorCache<T>(string what)
{
    private (object Wanted, T Accessor)? cached;

    /// <param name="wanted">The key of the request. The cached result is used if its key is equal.</param>
    public async Task<T> Get(object wanted, Func<Task<T>> load)
    {
        if (cached is { } known)
        {
            if (known.Wanted.Equals(wanted)) return known.Accessor;
            ZEKOLogger.LogInfo(ZORVPlatformLogCategories.Loaders, $"Invalid cached {what}. Reloading {what}");
        }
        var accessor = await load();
        cached = (wanted, accessor);
        return accessor;
    }

    public void Forget() => cached = null;
}
