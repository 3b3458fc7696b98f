using ModelToolkit.Assets;

namespace ModelToolkit.Storage;

/// <summary>Knows which version of each bundle is the current one.</summary>
public interface ICacheManifest
{
    /// <summary>Adds what one instruction needs.</summary>
    void LoadSessionAdditive(JsonAsset manifest);
    void ClearManifestMap();
}
