/*
 * Builds and fills one row of the training footer. FooterItemTemplate lays out the picture, the
 * texts and the action button in sizes for tablet or phone and wires them into a FooterItemView.
 * The row starts with empty texts and no action, so its user calls SetTexts and SetAction and sets
 * Image before it is of use.
 */
using System.Numerics;
using App.UI.Buttons;
using App.UI.Texts;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Training.Footer;

/// <summary>A row with a picture, one or two lines of text and a button at its end.</summary>
public sealed class FooterItemView : Component
{
    [field: Designed] public Picture Image { get; set; } = null!;
    [field: Designed] public Label HeaderText { get; set; } = null!;
    [field: Designed] public Label BodyText { get; set; } = null!;
    [field: Designed] public Button ActionButton { get; set; } = null!;
    [field: Designed] public Picture ActionIcon { get; set; } = null!;
    [field: Designed] public Localize ActionText { get; set; } = null!;
    [field: Designed] public ColorBlender ActionColor { get; set; } = null!;

    /// <summary>Empty lines are hidden.</summary>
    public void SetTexts(string header, string body)
    {
        (HeaderText.Text, BodyText.Text) = (header, body);
        // Only the body is switched off; an empty header stays active. The body must not be null,
        // as its length is read.
        BodyText.Object.Active = body.Length > 0;
    }

    public void SetAction(string icon, string term, Color color, Action action)
    {
        // Takes the bare name: "play" loads "icons/play".
        ActionIcon.Sprite = Packaged.Load<Sprite>("icons/" + icon);
        ActionText.SetTerm(term);
        // The blender holds both the icon and the word, so one call colours the two alike.
        ActionColor.SetColor(color);
        ActionButton.SetClick(action);
    }
}

[Template]
internal static class FooterItemTemplate
{
    public static int Height => Device.IsTablet ? 72 : 56;

    internal static FooterItemView Make()
    {
        var root = SceneObject.NewUi("FooterItem");
        root.Add<SizeHints>(hints => (hints.MinHeight, hints.Height) = (Height, Height));
        var tile = root.Put<Shape>("Tile", shape => (shape.Corners, shape.Tint) = (Device.IsTablet ? 16 : 12, Color.Hex("E3F2FB"))).Object;
        // 60 on a tablet and 44 on a phone; pinned to the middle of the left side, the tile keeps
        // 6 free above and below.
        var side = Height - 12;
        tile.Rect.Pin(new(0, 0.5f), Vector2.Zero, new(side));
        var image = tile.Put<Picture>("Picture", picture => picture.KeepsAspect = true);
        image.Rect.Fill(8, 8, 8, 8);

        var texts = root.Put<Column>("Texts", column => column.Align = Align.Left).Object;
        var actionWidth = Device.IsTablet ? 220 : 150;
        // Keeps the texts between tile and button: 76 from the left and 228 from the right on a
        // tablet, 60 and 158 on a phone.
        texts.Rect.Fill(side + 16, 0, actionWidth + 8);
        var header = texts.PutLabel("Header", "", Device.IsTablet ? 20 : 15, 700);
        var body = texts.PutLabel("Body", "", Device.IsTablet ? 18 : 13);
        // Both texts stay on one line, with 11 as the smallest size they may take.
        header.Wraps = false;
        body.Wraps = false;
        header.SmallestSize = 11;
        body.SmallestSize = 11;

        // The shape is clear, so just icon and word are seen, while the button on the same object
        // spans 220 by 64 on a tablet and 150 by 48 on a phone.
        var action = root.Put<Shape>("Action", shape => shape.Tint = Color.Clear).Object;
        action.Rect.Pin(new(1, 0.5f), Vector2.Zero, new(actionWidth, Height - 8));
        action.Add<Row>(row => (row.Spacing, row.Align) = (10, Align.Right));
        var size = Device.IsTablet ? 30 : 22;
        var icon = action.Put<Picture>("Icon");
        // MinWidth equals Width, so a long word cannot squeeze the icon.
        icon.Object.Add<SizeHints>(hints => (hints.MinWidth, hints.Width, hints.Height) = (size, size, size));
        var word = action.PutText("Text", "", Device.IsTablet ? 20 : 15, 700);
        (word.Wraps, word.Stand, word.SmallestSize) = (false, TextStand.Capitals, 11);
        var button = action.Add<Button>();
        action.Add<ButtonAudio>();
        var color = action.Add<ColorBlender>(blender => (blender.Icon, blender.Word) = (icon, word));
        return root.Add<FooterItemView>(item =>
        {
            (item.Image, item.HeaderText, item.BodyText) = (image, header, body);
            item.ActionButton = button;
            item.ActionIcon = icon;
            // SetAction passes a term and not a finished text, so the word needs a Localize; the !
            // relies on PutText having added one.
            item.ActionText = word.Get<Localize>()!;
            item.ActionColor = color;
        });
    }
}
