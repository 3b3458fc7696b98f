using App.Data.UserCreations;
using App.Sets;

namespace App.Data;

public static class DataUtility
{
    /// <summary>Returns a number that is higher than all existing ones.</summary>
    public static int GetUniqueID(IEnumerable<IContentData> contents) => contents.Max(content => content.GetUID()) + 1;

    /// <summary>Returns the lowest free number.</summary>
    public static int GetUniqueID(IReadOnlyDictionary<int, UserCreation> creations)
    {
        var uid = 0;
        while (creations.ContainsKey(uid)) uid++;
        return uid;
    }

    public static bool CheckIDUniqueness(IContentData content, IEnumerable<IContentData> contents) =>
        !contents.Any(other => !ReferenceEquals(other, content) && other.GetUID() == content.GetUID());

    public static double ConvertBytesToMegaBytes(float bytes) => Math.Round(bytes * 0.000001, 2);
}
