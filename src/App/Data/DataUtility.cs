using App.Data.UserCreations;

namespace App.Data;

public static class DataUtility
{
    /// <summary>One that is higher than all there are.</summary>
    public static int GetUniqueID(IEnumerable<IContentData> contents) => contents.Max(content => content.GetUID()) + 1;

    /// <summary>The lowest one that is free.</summary>
    public static int GetUniqueID(IReadOnlyDictionary<int, UserCreation> creations, int first = 0)
    {
        while (creations.ContainsKey(first)) first++;
        return first;
    }

    public static bool CheckIDUniqueness(IContentData content, IEnumerable<IContentData> contents) =>
        !contents.Any(other => !ReferenceEquals(other, content) && other.GetUID() == content.GetUID());

    public static double ConvertBytesToMegaBytes(float bytes) => Math.Round(bytes * 0.000001, 2);
}
