/*
 * Shows buttons, toggles, sliders, text inputs and drop-downs on one scrolling page, with a row
 * for each state, so that their looks can be compared. Build makes three cards with Card and fills
 * them with rows from Line, then sets the state of the controls by code. One text input is
 * selected and one drop-down is kept in a field, because the states act on them after the page is
 * built.
 */
using App.Utility;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace Gallery.Engine;

public sealed class ControlsPage : GalleryPage
{
    private DropDown choice = null!;

    public override string Title => "Every control in every state";

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var scroll = root.PutScrollView("Page");
        scroll.Rect.Fill();
        // The content of a scroll view comes with a Column, which is fetched here and not added a
        // second time.
        var column = scroll.Content!.Get<Column>()!;
        (column.Padding, column.Spacing) = (24, 16);

        var buttons = Card(scroll.Content, "Buttons");
        buttons.Get<Shape>()!.Tint = Color.Hex("DCF0FB"); // makes the white buttons visible
        foreach (var state in new[] { "Usable", "Pressed", "Not usable" })
        {
            var row = Line(buttons, state);
            Button[] all =
            [
                row.PutButton("Main", "Play", ButtonLook.Main, LineIcon.Play), row.PutButton("Second", "Invite"),
                row.PutButton("Danger", "Remove", ButtonLook.Danger, LineIcon.Cross), row.PutRoundButton("Back", LineIcon.Back),
                row.PutRoundButton("Add", LineIcon.Plus, ButtonLook.Second),
            ];
            foreach (var button in all)
            {
                // The second row is pressed and still gets Usable = true; only the third row
                // compares equal and gets false.
                if (state == "Pressed") button.Press();
                button.Usable = state != "Not usable";
            }
        }

        var values = Card(scroll.Content, "Toggles and sliders");
        foreach (var usable in new[] { true, false })
        {
            var row = Line(values, usable ? "Usable" : "Not usable");
            Control[] all = [row.PutToggle("On", true), row.PutToggle("Off"), row.PutSlider("Slider", 0, 10, 6)];
            foreach (var control in all) control.Usable = usable;
        }

        var fields = Card(scroll.Content, "Texts and choices");
        var first = Line(fields, "Usable");
        first.PutTextInput("Empty", "Your name");
        var typed = first.PutTextInput("Typed", text: "Mika 美香");
        // Shows the input in its selected look at once; the state "Let go" ends this by clearing
        // Pointers.Selected.
        typed.Select();
        choice = first.PutDropDown("Choice",
            ["Everyday", "Pirate", "Wizard", "Knight", "Astronaut", "Diver", "Chef", "Cowboy", "Pilot"], 5);
        var second = Line(fields, "Not usable");
        second.PutTextInput("Off", text: "Mika").Usable = false;
        second.PutDropDown("Off", ["Everyday"]).Usable = false;
    }

    public override IEnumerable<PageState> States =>
        [new("Let go", () => Pointers.Selected = null), new("Open the list", () => choice.Open())];

    private static SceneObject Card(SceneObject parent, string heading)
    {
        var card = parent.Put<Shape>(heading, shape => (shape.Corners, shape.Shadow) = (24, 4));
        card.Object.Add<Column>(column => (column.Padding, column.Spacing) = (20, 16));
        card.Object.PutLabel("Heading", heading, 28, 700);
        return card.Object;
    }

    /// <summary>
    /// Starts the row with its state's name in a label of fixed width, so that the controls of the
    /// rows in a card begin at the same place, however long the name is.
    /// </summary>
    private static SceneObject Line(SceneObject card, string state)
    {
        var row = card.Put<Row>(state, row => (row.Spacing, row.Align) = (16, Align.Left)).Object;
        row.PutLabel("State", state, 18).Object.Add<SizeHints>().Width = 110;
        return row;
    }
}
