using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Chrome.TopPanel;

/// <summary>Keeps the top row in front of panels that cover the step.</summary>
internal static class TopPanelOrder
{
    public static void ShowAbove(this ITopPanelControl? top, IControl cover)
    {
        if (top is not null) top.GetSortingManager()?.MoveAbove(top.GetUIPresentationSortOrder(), cover.GetUIPresentationSortOrder());
    }

    /// <summary>Moves the top row back behind the parts panel.</summary>
    public static void ReturnToItsPlace(this ITopPanelControl? top)
    {
        if (top?.GetSortingManager() is { } order
            && order.GetFirstPresentationSortOrderByTypeName("ElementOverviewPresentation") is { } parts)
            order.MoveBellow(top.GetUIPresentationSortOrder(), parts);
    }
}
