using Engine;
using Foundation.Logging;

namespace ModelToolkit.Assets;

/// <summary>How many renderers use each shared material, by its name.</summary>
public static class MaterialReferenceCounter
{
    private const string LogName = "ModelSDK.MaterialReferenceCounter";
    private static readonly Dictionary<string, int> _referenceDict = [];

    static MaterialReferenceCounter() => StaticState.Cleared += _referenceDict.Clear;

    public static int Increment(string assetKey) => _referenceDict[assetKey] = _referenceDict.GetValueOrDefault(assetKey) + 1;

    /// <summary>False for a material that is not counted, or is no longer used.</summary>
    public static bool Decrement(string assetKey)
    {
        if (!_referenceDict.TryGetValue(assetKey, out var count)) return false;
        if (count >= 1)
        {
            _referenceDict[assetKey] = count - 1;
            return true;
        }
        ZEKOLogger.LogWarning(LogName, $"Material '{assetKey}' reference counter should not go below 0");
        return false;
    }

    /// <summary>−1 for a material that is not counted.</summary>
    public static int GetRefCount(string id) => _referenceDict.GetValueOrDefault(id, -1);
    public static bool ContainsKey(string key) => _referenceDict.ContainsKey(key);
    public static int GetUniqueMaterialCount() => _referenceDict.Count;

    public static void Print()
    {
        ZEKOLogger.LogDebug(LogName, ">> START Printing Material Reference counter");
        foreach (var (key, count) in _referenceDict) ZEKOLogger.LogDebug(LogName, $"Material Entry. NAME -> {key}   VALUE -> {count}");
        ZEKOLogger.LogDebug(LogName, "<< END Printing Material Reference counter");
    }
}
