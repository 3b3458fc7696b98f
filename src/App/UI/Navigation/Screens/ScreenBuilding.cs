using System.Numerics;
using App.Atlases;
using App.UI.Buttons;
using App.UI.Navigation.Transitions;
using App.UI.Notifications;
using App.UI.Texts;
using App.UI.Tweeners;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace App.UI.Navigation.Screens;

/// <summary>Building blocks shared by the templates of the screens.</summary>
public static class ScreenBuilding
{
    /// <summary>The margin around a screen's content, and the space between cards.</summary>
    public static float Edge => Device.IsTablet ? 24 : 16;

    /// <summary>Size of the round buttons in the upper corners.</summary>
    public static float CornerButton => Device.IsTablet ? 56 : 44;

    /// <summary>
    /// Height above the lower edge where content ends on the main screens. It leaves room for the bars and for the figures and bubbles
    /// above them.
    /// </summary>
    public static float AboveBars => Device.IsTablet ? 160 : 120;

    /// <summary>Height above the lower edge where the bars end.</summary>
    public static float BarsEnd => Device.IsTablet ? 104 : 80;

    /// <summary>
    /// The root of a screen's template. It fills its layer and blocks touches. What lies beyond its edges is not drawn over other screens
    /// while it moves.
    /// </summary>
    public static SceneObject New(string name, string backdrop)
    {
        var root = SceneObject.NewUi(name);
        root.Rect.Fill();
        TimelineTransitionHelper.AddTo(root);
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        root.Add<Mask>();
        if (backdrop is "") return root;
        var picture = root.PutPicture("Backdrop", backdrop);
        picture.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 1.6f));
        return root;
    }

    /// <summary>A picture of the atlas that lets touches through.</summary>
    public static Picture PutPicture(this SceneObject parent, string name, string sprite)
    {
        var picture = parent.Put<Picture>(name, shown => shown.CatchesTouches = false);
        picture.Object.Add<AtlasPicture>(atlas => atlas.SpriteName = sprite);
        return picture;
    }

    /// <summary>
    /// A picture with round corners. Depending on <paramref name="kind"/> it covers its frame, fits into it on pale blue, or has the
    /// frame's width and shows its lower part.
    /// </summary>
    public static SceneObject PutFrame(this SceneObject parent, string name, string sprite, float ratio, AspectKind kind, Corners corners)
    {
        var frame = parent.Put<Shape>(name, shape => (shape.Corners, shape.Tint) = (corners, Color.Hex("E3F2FB"))).Object;
        frame.Add<Mask>(mask => mask.ShowsPicture = kind == AspectKind.Inside);
        var shown = frame.PutPicture("Picture", sprite);
        if (kind == AspectKind.ByWidth)
        {
            // The picture's subject is a little above its lower edge.
            shown.Rect.AnchorLow = Vector2.Zero;
            shown.Rect.AnchorHigh = Vector2.UnitX;
            shown.Rect.Pivot = new(0.5f, Device.IsTablet ? 0 : 0.18f);
            shown.Rect.ExtraSize = Vector2.Zero;
        }
        shown.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (kind, ratio));
        return frame;
    }

    /// <summary>A white card with a picture and its name below.</summary>
    public static SceneObject PutPictureCard(this SceneObject parent, string name, string sprite, float ratio, AspectKind kind, string term)
    {
        var (inset, below) = Device.IsTablet ? (12, 72) : (8, 36); // as on the cards of game modes
        var card = parent.Put<Shape>(name, shape => (shape.Corners, shape.Shadow) = (Device.IsTablet ? 24 : 16, 4)).Object;
        card.PutFrame("Frame", sprite, ratio, kind, Device.IsTablet ? 16 : 12).Rect.Fill(inset, below, inset, inset);
        var label = card.PutHeading("Name", term);
        (label.Align, label.SmallestSize) = (TextAlign.Centre, 14);
        label.Rect.Fill(inset, 0, inset);
        (label.Rect.AnchorHigh, label.Rect.ExtraSize) = (Vector2.UnitX, new(-2 * inset, below));
        label.Rect.Position2 = new(0, below / 2f);
        return card;
    }

    /// <summary>The screen's one large yellow button, at the lower right.</summary>
    public static Button PutMainRoundButton(this SceneObject screen, string name, string icon)
    {
        var button = screen.PutRoundButton(name, icon, ButtonLook.Main);
        var size = Device.IsTablet ? 80 : 64;
        button.Rect.Pin(new(1, 0), new(-Edge, Edge + Button.Lip), new(size));
        button.Content!.Get<Row>()!.Padding = size / 4;
        button.Object.Add<ButtonAudio>();
        return button;
    }

    /// <summary>The back button, at the upper left. The screen sets its action.</summary>
    public static Button PutBackButton(this SceneObject screen, string icon = LineIcon.Back)
    {
        var button = screen.PutRoundButton("Back", icon);
        button.Rect.Pin(new(0, 1), new(Edge, -Edge), new(CornerButton));
        if (!Device.IsTablet) button.Content!.Get<Row>()!.Padding = 10;
        button.Object.Add<ButtonAudio>();
        button.WidenTouch(new(CornerButton));
        return button;
    }

    /// <summary>Lets a button in an upper corner slide in from the nearest side edge, and out again.</summary>
    internal static LocalPositionTweener SlideFromSide(this Button button) => button.Object.Add<LocalPositionTweener>(tweener =>
    {
        var place = button.Rect.Position2;
        var way = (CornerButton + Edge) * (button.Rect.Pivot.X > 0.5f ? 1 : -1);
        (tweener.UseAnchoredPosition, tweener.InPosition, tweener.OutPosition) = (true, place, place with { X = place.X + way });
        (tweener.InDuration, tweener.OutDuration) = (MotionStyle.Slide, MotionStyle.PopOut);
        tweener.TurnsOnItsWay = true;
    });

    /// <summary>One line in the size of a heading.</summary>
    public static Label PutHeading(this SceneObject parent, string name, string term)
    {
        var label = parent.PutText(name, term, Device.IsTablet ? 28 : 18, 700);
        (label.Wraps, label.Stand) = (false, TextStand.Capitals);
        return label;
    }

    /// <summary>The screen's name, centred at the top.</summary>
    public static Label PutTitle(this SceneObject screen, string term)
    {
        var title = screen.PutText("Title", term, Device.IsTablet ? 40 : 28, 700);
        title.Tint = ColorLibrary.DarkBlue;
        title.Align = TextAlign.Centre;
        title.Wraps = false;
        title.Stand = TextStand.Capitals;
        title.Rect.Pin(new(0.5f, 1), new(0, -Edge), new(640, Device.IsTablet ? 56 : 40));
        title.Object.Add<PageTitle>();
        return title;
    }
}
