using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Chrome.TopPanel;

/// <summary>Keeps the buttons above in reach while something covers the step.</summary>
internal static class TopPanelOrder
{
    public static void ShowAbove(this ITopPanelControl? top, IControl cover)
    {
        if (top is not null) top.GetSortingManager()?.MoveAbove(top.GetUIPresentationSortOrder(), cover.GetUIPresentationSortOrder());
    }

    /// <summary>Back behind the parts panel.</summary>
    public static void ReturnToItsPlace(this ITopPanelControl? top)
    {
        if (top?.GetSortingManager() is { } order && order.GetFirstPresentationSortOrderByTypeName("ElementOverviewPresentation") is { } parts)
            order.MoveBellow(top.GetUIPresentationSortOrder(), parts);
    }
}
