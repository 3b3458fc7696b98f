using Foundation.Logging;

namespace InstructionsPlatform.Loading;

/// <summary>
/// Keeps what was loaded last, as long as the same is asked for. A loading that fails or still runs leaves the old one in
/// place, for those who want just that.
/// </summary>
internal sealed class AccessorCache<T>(string what)
{
    private (object Wanted, T Accessor)? cached;

    /// <param name="wanted">Says by its equality whether the cached one will do.</param>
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
