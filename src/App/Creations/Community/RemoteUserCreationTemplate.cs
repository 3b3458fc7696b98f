using System.Numerics;
using App.Creations.Tiles;
using App.UI.Buttons;
using App.UI.Decorations;
using App.UI.EllipsisMenu;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace App.Creations.Community;

[Template("Screens/RemoteUserCreationContent", Label = NavigationView.ScreenTemplateLabel)]
internal static class RemoteUserCreationTemplate
{
    private const float PhotoRatio = 4 / 3f;

    internal static NavigationScreenRemoteUserCreation Make()
    {
        var root = ScreenBuilding.New("RemoteUserCreationContent", "");
        var (inset, footer, face, above) = Device.IsTablet ? (16, 126, 64, 24) : (8, 68, 44, 16);
        var size = ScreenBuilding.CornerButton;
        var card = root.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (Device.IsTablet ? 24 : 16, 4)).Object;
        // Just wide enough for the whole photo, but never too narrow for the texts.
        var width = Math.Max((Device.Points.Y - 2 * above - footer - inset) * PhotoRatio + 2 * inset, 460);
        var side = (Device.Points.X - width) / 2;
        card.Rect.Fill(side, above, side, above);
        var frame = card.Put<Shape>("Frame", shape =>
        {
            shape.Corners = Device.IsTablet ? 16 : 12;
            shape.Tint = ColorLibrary.PaleBlue;
        }).Object;
        frame.Rect.Fill(inset, footer, inset, inset);
        frame.Add<Mask>();
        var image = frame.Put<Picture>("Image", picture => picture.CatchesTouches = false);
        image.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, PhotoRatio));
        var bookmark = frame.Put<Picture>("Bookmark", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("pictures/bookmark");
            picture.CatchesTouches = false;
        });
        bookmark.Rect.Pin(new(1, 1), new(-inset - 8, 0), new Vector2(0.75f, 0.96f) * face);
        var loader = frame.PutWaitingRing("Loading", 72, ColorLibrary.DarkBlue);

        var avatar = RemoteUserCreationButton.PutAvatar(card, face);
        avatar.Ring.Rect.Pin(default, new(inset + 8, (footer - face) / 2f), new(face));
        // Texts written by other users are never parsed as markup.
        var title = PutLine(card, "Title", Device.IsTablet ? 28 : 18, 700, footer / 2f - 4);
        var name = PutLine(card, "Name", Device.IsTablet ? 20 : 14, 500, footer / 2f - (Device.IsTablet ? 36 : 22));

        var keep = PutRound(card, "Keep", -inset - 8, size, out var heart);
        var like = PutRound(card, "Like", -inset - size - 24, size * 2.3f, out var thumb);
        var count = like.Content!.PutLabel("Count", "0", Device.IsTablet ? 22 : 16, 700);
        (count.Tint, count.Wraps, count.Stand) = (ColorLibrary.White, false, TextStand.Capitals);

        var close = root.PutBackButton(LineIcon.Cross);
        var menu = Templates.Copy<Menu>(root); // darkens all that it covers
        frame.Add<PressShrink>();
        return root.Add<NavigationScreenRemoteUserCreation>(screen =>
        {
            screen.ScreenType = UiScreenType.RemoteUserCreationContent;
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 3);
            screen.NavigationBarType = [UiNavigationBarType.InternetConnection];
            screen.DefaultTransitionInType = TransitionConfigType.SlideInFromBottom;
            screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToBottom;
            screen.ContentImage = image;
            screen.PhotoButton = frame.Add<Button>();
            screen.Loader = loader;
            screen.AvatarImage = avatar.Picture;
            screen.TitleLabel = title;
            screen.UsernameLabel = name;
            screen.CloseButton = close;
            screen.LikeButton = like;
            screen.LikeIcon = thumb;
            screen.LikeCounter = count;
            screen.FavoriteButton = keep;
            screen.FavoriteIcon = heart;
            screen.FavoriteBookmark = bookmark.Object;
            screen.EllipsisMenu = menu;
        });

        Label PutLine(SceneObject parent, string part, float letters, int weight, float low)
        {
            var label = parent.PutLabel(part, "", letters, weight);
            label.Wraps = false;
            label.EndsInDots = true;
            label.Stand = TextStand.Capitals;
            label.SmallestSize = letters * 0.6f;
            (label.Rect.AnchorLow, label.Rect.AnchorHigh, label.Rect.Pivot) = (Vector2.Zero, Vector2.UnitX, Vector2.Zero);
            (label.Rect.OffsetLow, label.Rect.OffsetHigh) = (new(inset + face + 28, low), new(-size * 3.3f - 56, low + letters * 1.3f));
            return label;
        }

        Button PutRound(SceneObject parent, string part, float right, float width, out Picture icon)
        {
            var button = parent.PutRoundButton(part, "", ButtonLook.Second);
            button.Rect.Pin(new(1, 0), new(right, (footer - size) / 2f), new(width, size));
            foreach (var line in button.Content!.Children.ToArray()) line.Destroy();
            (button.Content.Get<Row>()!.Padding, button.Content.Get<Row>()!.Spacing) = (Padding.Sides(8), 10);
            icon = button.Content.Put<Picture>("Icon", picture => picture.KeepsAspect = true);
            icon.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (size / 2f + 4, size / 2f + 4));
            button.Object.Add<ButtonAudio>();
            return button;
        }
    }
}
