/*
 * Gives the panel's pages their shared building blocks: cards in a scrolling column, text labels,
 * and tables of names and values. The objects are put in place first and Refresh then only needs
 * to rewrite their texts, so updates don't rebuild the page. FactList follows the same idea for
 * its rows: it adds rows when more facts arrive than before and hides the ones left over.
 */
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace InstructionsPlatform.DeveloperTools.DebugPanel;

/// <summary>One page of the panel: a column of cards.</summary>
internal abstract class DebugPage : Component
{
    /// <summary>
    /// Panel, Data and Scroll must be set before a page builds its cards, since PutCard reads
    /// Scroll.
    /// </summary>
    public DebugPanelPresentation Panel { get; set; } = null!;
    public DebugPanelAbstraction Data { get; set; } = null!;
    public ScrollView Scroll { get; set; } = null!;

    /// <summary>Updates the page; called while it is visible.</summary>
    public abstract void Refresh();

    protected SceneObject PutCard(string title)
    {
        var card = Scroll.Content!.Put<Shape>(title, static shape => shape.Corners = 16).Object;
        card.Add<Column>(static column => (column.Padding, column.Spacing, column.StretchesWidth) = (12, 6, true));
        card.PutLabel("Title", title, 16, 700);
        return card;
    }

    protected static Label PutText(SceneObject card, string name) => card.PutLabel(name, "", SmallBuilding.TextSize);
}

/// <summary>Rows of names and values, which are created as needed.</summary>
internal sealed class FactList(SceneObject card)
{
    private const float NameWidth = 130;

    private readonly List<(Label Name, Label Value)> rows = [];

    public void Show(params IEnumerable<(string Name, string Value)> facts)
    {
        var count = 0;
        foreach (var (name, value) in facts)
        {
            if (count == rows.Count) rows.Add(Put());
            (rows[count].Name.Text, rows[count].Value.Text) = (name, value);
            rows[count++].Name.Object.Parent!.Active = true;
        }
        // After five facts, a call with three leaves the rows at 3 and 4 inactive. They stay in
        // the list and are shown again when a later call needs them.
        for (; count < rows.Count; count++) rows[count].Name.Object.Parent!.Active = false;
    }

    private (Label, Label) Put()
    {
        var row = card.Put<Row>("Fact", static row => row.Spacing = 8).Object;
        var (name, value) = (row.PutLabel("Name", "", SmallBuilding.TextSize), row.PutLabel("Value", "", SmallBuilding.TextSize, 700));
        name.Tint = Look.Now.Faint;
        name.Object.Add<SizeHints>(static hints => (hints.MinWidth, hints.Width) = (NameWidth, NameWidth));
        // With no width of its own and a flexible share, the value takes what the fixed name
        // column leaves over.
        value.Object.Add<SizeHints>(static hints => (hints.MinWidth, hints.Width, hints.FlexibleWidth) = (0, 0, 1));
        return (name, value);
    }
}
