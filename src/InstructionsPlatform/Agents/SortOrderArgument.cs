namespace InstructionsPlatform.Agents;

/// <summary>The position of a new presentation among the others. A request without one places it in front of all.</summary>
public sealed class SortOrderArgument
{
    public enum InsertType
    {
        /// <summary>Directly behind <see cref="SortOrderArgument.Target"/>.</summary>
        Bellow,

        /// <summary>Directly in front of <see cref="SortOrderArgument.Target"/>.</summary>
        Above,

        /// <summary>At the position <see cref="SortOrderArgument.Index"/>, counted from the back.</summary>
        At,
        Bottom,
        Top,

        /// <summary>Drawn in the order of the hierarchy.</summary>
        NoOverride,

        /// <summary>Not part of the list, with <see cref="SortOrderArgument.Index"/> as its permanent sort order.</summary>
        Force,
    }

    public IUIPresentationSortOrder? Target { get; init; }
    public InsertType Insert { get; init; } = InsertType.NoOverride;
    public int Index { get; init; }
}

/// <summary>An element with a canvas of its own that takes part in the sort order.</summary>
public interface IUIPresentationSortOrder
{
    void SetSortOrder(int sortOrder);
    int GetSortOrder();
    UISortingManager? GetSortingManager();
}
