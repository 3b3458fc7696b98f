using App.UI.Buttons;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.Popups.Content;

/// <summary>The parts of a row with a check box; the whole row can be pressed.</summary>
internal sealed record PopupCheckBox(SceneObject Row, Button Button, Shape Border, Shape Checkmark)
{
    private const float Size = 32;

    public static PopupCheckBox Put(SceneObject parent, string name, string term)
    {
        var row = parent.Put<Row>(name, row => (row.Spacing, row.Align, row.Padding) = (12, Align.Middle, Padding.Sides(12))).Object;
        row.Add<Shape>(shape => (shape.Corners, shape.Tint) = (16, ColorLibrary.AlmostWhite));
        row.Add<SizeHints>(hints => hints.MinHeight = Button.Height);
        var box = row.Put<SizeHints>("Box", hints =>
        {
            hints.MinWidth = Size;
            hints.MinHeight = Size;
            hints.Width = Size;
            hints.Height = Size;
        }).Object;
        // The ring is drawn inside the border, so that both states have the same size.
        var border = box.Put<Shape>("Border", shape =>
        {
            shape.Corners = 8;
            shape.Ring = 4;
            shape.RingGap = -4;
            shape.RingColor = ColorLibrary.Grey;
        });
        border.Rect.Fill();
        var checkmark = box.Put<Shape>("Checkmark", shape => (shape.Corners, shape.Tint) = (8, ColorLibrary.Green));
        checkmark.Rect.Fill();
        checkmark.Object.Put<Picture>("Check", check => check.Sprite = Packaged.Load<Sprite>("icons/check")).Rect.Fill(4, 4, 4, 4);
        row.PutText("Text", term, 18, 700).Wraps = false;
        var button = row.Add<Button>();
        row.Add<ButtonAudio>().Type = ButtonAudio.AudioType.TogglePressed;
        return new(row, button, border, checkmark);
    }

    public void Show(bool isTicked) => (Border.Object.Active, Checkmark.Object.Active) = (!isTicked, isTicked);
}
