/*
 * Puts the same numbered boxes into rows, a grid and a pill, to show how each layout reacts when
 * boxes come and go. Build makes a card for each container and hands the container to Fill, which
 * notes it in groups and adds five boxes. The states then add a box to each noted group or destroy
 * its last one.
 */
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace Gallery.Engine;

public sealed class LayoutPage : GalleryPage
{
    private static readonly Color[] colors = [ColorLibrary.Blue, ColorLibrary.DarkGreen, ColorLibrary.DarkOrange, ColorLibrary.Purple,
        ColorLibrary.DarkRed, ColorLibrary.DarkBlue];
    /// <summary>
    /// Holds the containers and not their cards, because a card's heading would count as a child
    /// and shift the box numbers.
    /// </summary>
    private readonly List<SceneObject> groups = [];

    public override string Title => "Boxes that grow and shrink";

    /// <summary>
    /// A new box takes the child count as its number: after boxes 0 to 4 comes 5, which is labelled
    /// 6. The last box of a group is not removed.
    /// </summary>
    public override IEnumerable<PageState> States =>
    [
        new("One more", () => groups.ForEach(group => Box(group, group.ChildCount))),
        new("One less", () => groups.ForEach(group => { if (group.ChildCount > 1) group.Children[group.ChildCount - 1].Destroy(); })),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var scroll = root.PutScrollView("Page");
        scroll.Rect.Fill();
        var page = scroll.Content!.Get<Column>()!;
        (page.Padding, page.Spacing) = (24, 16);

        Fill(Card(scroll.Content!, "A row").Put<Row>("Row", row => row.Spacing = 8).Object);
        Fill(Card(scroll.Content!, "A row that shares its room").Put<Row>("Shares", row =>
        {
            row.Spacing = 8;
            row.StretchesWidth = true;
        }).Object);
        Fill(Card(scroll.Content!, "A row from the right, in the middle").Put<Row>("Right", row =>
        {
            row.Spacing = 8;
            row.IsReversed = true;
            row.Align = Align.Middle;
        }).Object);
        Fill(Card(scroll.Content!, "A grid").Put<Grid>("Grid", grid =>
        {
            grid.Cell = new(96, 40);
            grid.Spacing = new(8);
            grid.Columns = 4;
        }).Object);

        var fitted = Card(scroll.Content!, "A pill as wide as its contents");
        // The card's column stretches its children to its own width, so this row stands between
        // them and lets the pill keep the width of its contents.
        var line = fitted.Put<Row>("Line").Object;
        var pill = line.Put<Shape>("Pill", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Silver)).Object;
        // The row sits on the pill itself, so that the boxes and the padding make up the pill's
        // size.
        pill.Add<Row>(row => (row.Padding, row.Spacing) = (12, 8));
        Fill(pill);
    }

    private void Fill(SceneObject group)
    {
        groups.Add(group);
        for (var i = 0; i < 5; i++) Box(group, i);
    }

    private static void Box(SceneObject group, int number)
    {
        // Colours repeat after six boxes, so number 6 is blue again.
        var box = group.Put<Shape>("Box", shape => (shape.Corners, shape.Tint) = (12, colors[number % colors.Length])).Object;
        // Widths go round through 56, 80 and 104, so that the layouts get uneven boxes: number 4
        // gives 56 + 1 * 24 = 80.
        box.Add<SizeHints>(hints => (hints.Width, hints.Height) = (56 + number % 3 * 24, 40));
        var label = box.PutLabel("Number", $"{number + 1}", 18, 700);
        (label.Tint, label.Align, label.Stand) = (ColorLibrary.White, TextAlign.Centre, TextStand.Capitals);
        label.Rect.Fill();
    }

    private static SceneObject Card(SceneObject page, string heading)
    {
        var card = page.Put<Shape>(heading, shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        card.Add<Column>(column => (column.Padding, column.Spacing, column.StretchesWidth) = (20, 12, true));
        card.PutLabel("Heading", heading, 18, 700);
        return card;
    }
}
