using Engine;
using Foundation.Logging;
using InstructionsLibrary.Bricks;
using ModelToolkit.Queries;

namespace ModelToolkit.Drafts;

/// <summary>While a model's bricks are gathered, equal ones share a draft.</summary>
public static class BrickStore
{
    private static readonly Dictionary<string, BrickDraft> drafts = [];

    static BrickStore() => StaticState.Cleared += drafts.Clear;

    /// <summary>The first draft of a key stays.</summary>
    public static void AddBrickDraft(string nos, BrickDraft draft)
    {
        if (!drafts.TryAdd(nos, draft))
            ZEKOLogger.LogWarning("ModelSDK.Storage", "Attempting to add an already existing nos to the brickstore");
    }

    public static bool GetBrickDraft(string nos, out BrickDraft? draft) => drafts.TryGetValue(nos, out draft);

    /// <summary>
    /// The draft that all bricks made like this one share; a new one, if <paramref name="make"/> gives one, for the first of
    /// them. Two kinds can have the same tag, so the later one gets a longer key.
    /// </summary>
    public static BrickDraft? GetOrAdd(Brick brick, Func<BrickDraft?> make)
    {
        var key = brick.ResourceTag();
        while (drafts.TryGetValue(key, out var known))
        {
            if (known.Brick.IsMadeLike(brick)) return known;
            key += "+";
        }
        var made = make();
        if (made is not null) AddBrickDraft(key, made);
        return made;
    }

    public static void ClearStore() => drafts.Clear();
}
