using Foundation.Logging;
using ModelToolkit.Model;

namespace ModelToolkit.Storage;

/// <summary>While a model's bricks are gathered, equal ones share a draft.</summary>
public static class BrickStore
{
    private static readonly Dictionary<string, BrickDraft> drafts = [];

    /// <summary>The first draft of a key stays.</summary>
    public static void AddBrickDraft(string nos, BrickDraft draft)
    {
        if (!drafts.TryAdd(nos, draft)) ZEKOLogger.LogWarning("ModelSDK.Storage", "Attempting to add an already existing nos to the brickstore");
    }

    public static bool GetBrickDraft(string nos, out BrickDraft? draft) => drafts.TryGetValue(nos, out draft);

    public static void ClearStore() => drafts.Clear();
}
