namespace InstructionsPlatform.Agents;

/// <summary>Where a new presentation goes among the others. Without any, a request puts it in front of all.</summary>
public sealed class SortOrderArgument
{
    public enum InsertType
    {
        /// <summary>Directly behind <see cref="SortOrderArgument.Target"/>.</summary>
        Bellow,

        /// <summary>Directly in front of it.</summary>
        Above,

        /// <summary>At the place <see cref="SortOrderArgument.Index"/>, counted from the back.</summary>
        At,
        Bottom,
        Top,

        /// <summary>Drawn where it lies below its parent.</summary>
        NoOverride,

        /// <summary>Not in the list, with <see cref="SortOrderArgument.Index"/> as its order for good.</summary>
        Force,
    }

    public IUIPresentationSortOrder? Target { get; init; }
    public InsertType Insert { get; init; } = InsertType.NoOverride;
    public int Index { get; init; }
}

/// <summary>Something with a canvas of its own that can be placed in front of others.</summary>
public interface IUIPresentationSortOrder
{
    void SetSortOrder(int sortOrder);
    int GetSortOrder();
    UISortingManager? GetSortingManager();
}
