using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace UiTools.Layout;

/// <summary>Copies the height of an object's contents into its layout hints, for groups that look only at hints.</summary>
public sealed class PropagateLayoutElement : Component
{
    public enum Element { ScrollRect = 0, Text = 1, VerticalLayoutGroup = 2, HorizontalLayoutGroup = 3, ChildLayoutElement = 4 }

    /// <summary>Whether the height is set as the smallest instead of the preferred one.</summary>
    [field: Designed] public bool PropagateToMin { get; set; }
    [field: Designed] public Element ElementToPropagateFrom { get; set; }

    protected override void EachFrame()
    {
        if (Get<SizeHints>() is not { } hints) return;
        if (PropagateToMin) hints.MinHeight = Height();
        else hints.Height = Height();
    }

    private float Height()
    {
        switch (ElementToPropagateFrom)
        {
            case Element.ScrollRect: return Get<ScrollView>()?.Content?.Rect.Height ?? 0;
            case Element.Text: return Get<Label>()?.WishFor(Axis.Vertical).Preferred ?? 0;
            case Element.ChildLayoutElement: return Children().Sum;
            case Element.VerticalLayoutGroup when Get<Column>() is { } column:
                var all = Children();
                return all.Sum + column.Spacing * Math.Max(0, all.Count - 1) + column.Padding.Along;
            case Element.HorizontalLayoutGroup when Get<Row>() is { } row: return Children().Highest + row.Padding.Along;
            default: return 0;
        }
    }

    private (float Sum, float Highest, int Count) Children()
    {
        var (sum, highest, count) = (0f, 0f, 0);
        foreach (var child in Object.Children)
        {
            if (child.Get<SizeHints>() is not { } hints) continue;
            var height = Math.Max(0, hints.Height);
            (sum, highest, count) = (sum + height, Math.Max(highest, height), count + 1);
        }
        return (sum, highest, count);
    }
}
