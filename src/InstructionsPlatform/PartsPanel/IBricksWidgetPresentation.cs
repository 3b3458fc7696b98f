using InstructionsPlatform.Snapshots;

namespace InstructionsPlatform.PartsPanel;

/// <summary>The part pictures as seen by subscribers that add icons to them.</summary>
public interface IBricksWidgetPresentation
{
    /// <summary>Updates the layout of the items.</summary>
    /// <param name="forceRefresh">Whether the layout is updated even if no size has changed.</param>
    void RefreshElements(bool forceRefresh);

    /// <summary>Returns the card of an entry.</summary>
    EopElement? GetItem(ElementOverviewGroupEntry entry);

    /// <summary>Turns all parts back to rest, and then calls back.</summary>
    void TurnBack(Action onEnd);
}
