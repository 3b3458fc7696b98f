using App.UI.Buttons;
using App.Utility;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using static App.UI.Buttons.ButtonIcon;
using static App.UI.Buttons.ButtonStyle;

namespace Gallery.App;

public sealed class ButtonsPage : LocalizedPage
{
    private readonly List<Button> held = [];

    public override string Title => "Labelled buttons in every style and state";

    protected override IEnumerable<PageState> OwnStates => [new("Hold", Hold), new("Let go", LetGo)];

    protected override void BuildContent(SceneObject root)
    {
        held.Clear();
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var scroll = root.PutScrollView("Page");
        scroll.Rect.Fill();
        var page = scroll.Content!.Get<Column>()!;
        (page.Padding, page.Spacing) = (24, 16);
        foreach (var style in Enum.GetValues<ButtonStyleType>())
        {
            var card = page.Object.Put<Shape>($"{style}", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
            card.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (new(20, 20, 20, 26), 16, Align.Left));
            card.PutLabel("Style", $"{style}", 18).Object.Add<SizeHints>().Width = 100;
            card.PutExpandableButton(new() { StyleType = style, TextTerm = "MOSK_UI/Cancel" });
            card.PutExpandableButton(new() { StyleType = style, TextTerm = "MOSK_UI/Ok", IconLeft = ButtonIconType.Checkmark });
            held.Add(card.PutExpandableButton(new() { StyleType = style, TextTerm = "MOSK_UI/Done" }).Button);
            card.PutExpandableButton(new()
            {
                StyleType = style,
                TextTerm = "MOSK_UI/Done",
                IconRight = ButtonIconType.Link,
            }).Button.Usable = false;
        }
    }

    private void Hold()
    {
        for (var finger = 0; finger < held.Count; finger++) Hand.Press(Hand.Middle(held[finger].Rect), finger);
    }

    private void LetGo()
    {
        for (var finger = 0; finger < held.Count; finger++) Hand.Release(Hand.Middle(held[finger].Rect), finger);
    }
}
