namespace InstructionsPlatform.PartsPanel;

/// <summary>The pictures of the parts, as those see it who put icons on them.</summary>
public interface IBricksWidgetPresentation
{
    /// <summary>Lays the items out anew.</summary>
    /// <param name="forceRefresh">Also where none has changed its size.</param>
    void RefreshElements(bool forceRefresh);

    /// <summary>The card of an entry, with its picture.</summary>
    EopElement? GetItem(ElementOverviewGroupEntry entry);
}
