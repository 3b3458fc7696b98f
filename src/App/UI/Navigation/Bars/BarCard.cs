using App.UI.Buttons;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.Navigation.Bars;

/// <summary>The white cards in the bottom row of the main screens.</summary>
internal static class BarCard
{
    public const float Corner = 24;

    public static float Edge => Device.IsTablet ? 24 : 16;
    public static float Height => Device.IsTablet ? 80 : 64;
    public static float IconSize => Device.IsTablet ? 32 : 24;

    /// <summary>
    /// Creates a bar that fills the screen, so that it can slide, with a card at the bottom. <paramref name="across"/> is the card's place
    /// from 0 (left) to 1 (right).
    /// </summary>
    public static (SceneObject Bar, Shape Card) New(string name, float across, float width)
    {
        var bar = SceneObject.NewUi(name);
        bar.Rect.Fill();
        var card = bar.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (Corner, 4));
        card.Rect.Pin(new(across, 0), new(across == 0 ? Edge : 0, Edge), new(width, Height));
        return (bar, card);
    }

    public static Picture PutIcon(SceneObject parent, string icon)
    {
        var picture = parent.Put<Picture>("Icon", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("icons/" + icon);
            picture.Tint = ColorLibrary.AlmostBlack;
        });
        picture.Rect.ExtraSize = new(IconSize);
        return picture;
    }

    /// <summary>A container for a button's content, which shrinks a little while the button is pressed.</summary>
    public static SceneObject PutContent(SceneObject button, float inset = 0)
    {
        // Shrinks towards its middle, whatever the button's anchors are.
        var middle = new SceneObject("Middle", button);
        middle.Rect.Fill(0, inset, 0, inset);
        var content = new SceneObject("Content", middle);
        content.Rect.Fill();
        button.Add<ButtonAnimation>(animation =>
            animation.AnimationGroups = [new(content, Curve.Line(from: 0, to: 0), Curve.Line(from: 1, to: 0.95f))]);
        return content;
    }
}
