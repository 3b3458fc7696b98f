using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace Gallery.Engine;

public sealed class TextsPage : GalleryPage
{
    private const string Long = "A figure that calls is found within a second, wherever it stands in the room.";

    private Label? shrinking;

    public override string Title => "Texts in all languages, sizes and places";

    public override IEnumerable<PageState> States =>
    [
        new("Longer", () => shrinking!.Text += " and more"), new("Short", () => shrinking!.Text = "Fits"),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var scroll = root.PutScrollView("Page");
        scroll.Rect.Fill();
        var page = scroll.Content!.Get<Column>()!;
        (page.Padding, page.Spacing) = (24, 16);

        var languages = Card(scroll.Content!, "Languages");
        foreach (var text in (string[])["Build, play and collect coins!", "Größer bauen, weiter spielen – süß!",
            "Élan, garçon, œuvre : à toi de jouer !", "¿Jugamos mañana, pingüino?",
            "つみきで あそぼう! 新しい仲間を見つけて、コインを集めよう。", "블록으로 놀아요! 새로운 친구를 찾아 동전을 모으세요.", "一起搭建，一起玩耍！寻找新朋友，收集金币。"])
            languages.PutLabel("Text", text);

        var sizes = Card(scroll.Content!, "Sizes and weights").Put<Row>("Sizes", row => (row.Spacing, row.Align) = (24, Align.Left)).Object;
        foreach (var (size, weight) in ((float, int)[])[(40, 700), (28, 700), (22, 700), (20, 500), (18, 500), (16, 700)])
            sizes.PutLabel("Size", $"{size} / {weight}", size, weight).Wraps = false;

        var places = Card(scroll.Content!, "Lines").Put<Row>("Lines", row => (row.Spacing, row.SizesWidth) = (24, true)).Object;
        foreach (var align in (TextAlign[])[TextAlign.Left, TextAlign.Centre, TextAlign.Right])
        {
            var label = places.PutLabel("Lines", Long, 18);
            label.Align = align;
            label.Object.Add<SizeHints>(hints => (hints.Width, hints.FlexibleWidth) = (160, 1));
        }

        var marked = Card(scroll.Content!, "Marked up").PutLabel("Markup", "");
        marked.Markup =
            "A <b>bold</b> word, a <color=#EA3021>red</color> one, and a <link=more><color=#0070B4>link</color></link>.<br>A second line.";

        var narrow = Card(scroll.Content!, "Shrinks until it fits");
        shrinking = narrow.PutLabel("Fitted", Long, 28, 700);
        (shrinking.SmallestSize, shrinking.Wraps) = (12, false);
        shrinking.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (400, 40));
    }

    private static SceneObject Card(SceneObject page, string heading)
    {
        var card = page.Put<Shape>(heading, shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        card.Add<Column>(column => (column.Padding, column.Spacing, column.StretchesWidth) = (20, 8, true));
        card.PutLabel("Heading", heading, 18, 700).Tint = ColorLibrary.Grey;
        return card;
    }
}
