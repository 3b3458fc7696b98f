using System.Numerics;
using App.Creations.Saving;
using App.Creations.ScoreBar;
using App.Creations.Sharing;
using App.UI.Decorations;
using App.UI.EllipsisMenu;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using static App.Creations.Own.CreationCard;

namespace App.Creations.Own;

[Template("Screens/LocalUserCreationContent", Label = NavigationView.ScreenTemplateLabel)]
internal static class LocalUserCreationTemplate
{
    private static bool IsTablet => Device.IsTablet;
    private static float TitleHeight => IsTablet ? 58 : 40;

    internal static NavigationScreenLocalUserCreation Make()
    {
        var root = ScreenBuilding.New("LocalUserCreationContent", "");
        var card = root.PutCreationCard(2 * Inset + PhotoHeight + TitleHeight + ScorebarHeight + 2 * Space);
        var frame = card.Put<Shape>("Photo", shape => (shape.Corners, shape.Tint) = (16, ColorLibrary.PaleBlue)).Object;
        var camera = frame.Put<LineIcon>("NoPhoto", icon =>
        {
            icon.Path = CreationIcons.Camera;
            icon.Tint = ColorLibrary.White;
            icon.CatchesTouches = false;
        });
        camera.Rect.Pin(new(0.5f), default, new(IsTablet ? 120 : 60));
        frame.Add<SizeHints>(hints => hints.Height = PhotoHeight);
        frame.Add<Mask>();
        var image = frame.Put<Picture>("Image", picture => picture.CatchesTouches = false);
        image.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 16 / 9f));
        var loader = frame.PutWaitingRing("Loading", 72, ColorLibrary.DarkBlue);
        var line = card.Put<SizeHints>("Line", hints => hints.Height = TitleHeight).Object;
        var title = line.PutLabel("Title", "", IsTablet ? 32 : 22, 700);
        title.Align = TextAlign.Centre;
        title.Wraps = false;
        title.EndsInDots = true;
        title.SmallestSize = IsTablet ? 14 : 12; // the shared picture shows the whole title
        title.Stand = TextStand.Capitals;
        title.Rect.Fill();
        var bar = card.PutScorebar("ScoreBar", ScorebarHeight);
        bar.Object.Add<SizeHints>(hints => hints.Height = ScorebarHeight);

        // The controls are placed over the card, not in it, so that they do not appear in the shared picture.
        var badge = PutBadge(root);
        var sharing = PutSharing(root);
        var close = root.PutBackButton(LineIcon.Cross);
        var menu = Templates.Copy<Menu>(root);
        menu.Corner.Position2 = new(Left + CardWidth - Inset - Space - Device.Points.X, -ScreenBuilding.Edge - Inset - Space);
        frame.Add<PressShrink>();
        return root.Add<NavigationScreenLocalUserCreation>(screen =>
        {
            screen.ScreenType = UiScreenType.LocalUserCreationContent;
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 3);
            screen.DefaultTransitionInType = TransitionConfigType.SlideInFromBottom;
            screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToBottom;
            screen.ContentObject = card;
            screen.ContentImage = image;
            screen.PhotoButton = frame.Add<Button>();
            screen.Loader = loader;
            screen.TitleLabel = title;
            screen.CloseButton = close;
            screen.ScoreBar = bar;
            screen.SharingView = sharing;
            screen.RejectedNotification = badge;
            screen.EllipsisMenu = menu.Object.Add<NavigationScreenLocalUserCreationEllipsisMenu>(states => states.Menu = menu);
        });
    }

    private static SceneObject PutBadge(SceneObject root)
    {
        var badge = root.Put<Shape>("NotApproved", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Tint = ColorLibrary.DarkRed;
            shape.CatchesTouches = false;
        }).Object;
        badge.Rect.Pin(Vector2.UnitY, new(Left + Inset + Space, -ScreenBuilding.Edge - Inset - Space), new(0, IsTablet ? 40 : 32));
        badge.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (new(12, 0, 20, 0), 4, Align.Left));
        badge.Add<FitContent>(fit => (fit.Width, fit.Height) = (Fit.Preferred, Fit.Free));
        badge.Put<Picture>("Icon", picture => picture.Sprite = Packaged.Load<Sprite>("icons/exclamation")).Object.Add<SizeHints>(hints =>
        {
            hints.Width = 28;
            hints.Height = 28;
        });
        var text = badge.PutText("Text", "MOSK_UI/Not Approved", IsTablet ? 18 : 16, 700);
        (text.Tint, text.Wraps, text.Stand) = (ColorLibrary.White, false, TextStand.Capitals);
        badge.Active = false;
        return badge;
    }

    private static LocalUserCreationSharingView PutSharing(SceneObject root)
    {
        var side = new SceneObject("Sharing", root);
        side.Rect.Pin(Vector2.One, new(-ScreenBuilding.Edge), new(SideWidth, 400));
        side.Add<Column>(column => (column.Spacing, column.StretchesWidth) = (Space, true));
        side.Add<FitContent>(fit => (fit.Width, fit.Height) = (Fit.Free, Fit.Preferred));

        var card = PutCard(side, "Card", IsTablet ? 24 : 16);
        var user = card.Put<Row>("User", row => (row.Spacing, row.Align) = (16, Align.Left)).Object;
        var avatar = user.PutAvatar("Avatar", IsTablet ? 64 : 56);
        var words = user.Put<Column>("Words", column => (column.Spacing, column.StretchesWidth) = (2, true)).Object;
        words.Add<SizeHints>(hints => (hints.Width, hints.FlexibleWidth) = (120, 1));
        var name = words.PutLabel("Username", "", IsTablet ? 22 : 20, 700);
        (name.Wraps, name.EndsInDots, name.SmallestSize) = (false, true, 12);
        var status = words.PutText("Status", "", IsTablet ? 18 : 16);

        var likes = card.Put<Row>("Likes", row => (row.Spacing, row.Align) = (10, Align.Left)).Object;
        var thumb = likes.Put<Picture>("Icon", picture => picture.Tint = ColorLibrary.Blue);
        thumb.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (32, 32));
        var count = likes.PutLabel("Count", "", IsTablet ? 22 : 20, 700);
        (count.Wraps, count.Stand) = (false, TextStand.Capitals);
        likes.Active = false;

        var share = card.PutTextButton("Share", "MOSK_UI/Share", ButtonLook.Main, CreationIcons.Share);
        share.Object.Add<SizeHints>(hints => hints.Height = Button.Height);

        var reasons = PutCard(side, "Reasons", 12);
        reasons.PutText("Heading", "MOSK_UI/Why Not Approved", IsTablet ? 22 : 20, 700);
        var content = reasons.Put<Column>("List", column => (column.Spacing, column.StretchesWidth) = (12, true)).Object;
        reasons.Active = false;
        return side.Add<LocalUserCreationSharingView>(view =>
        {
            view.Avatar = avatar;
            view.Username = name;
            view.StatusDescription = status.Get<Localize>()!;
            view.ShareButton = share;
            view.ShareIcon = share.Content!.FindBelow<LineIcon>(Inactive.Include)!.Object;
            view.LikeCounter = likes;
            view.LikeIcon = thumb;
            view.LikesCount = count;
            view.RejectionReasonRoot = reasons;
            view.RejectionReasonContent = content;
            view.RejectionReason = Templates.Find(typeof(RejectionReasonController))!;
        });
    }

    private static SceneObject PutCard(SceneObject side, string name, float spacing)
    {
        var card = side.Put<Shape>(name, shape => (shape.Corners, shape.Shadow) = (IsTablet ? 24 : 16, 4)).Object;
        var inset = IsTablet ? 20 : 16;
        card.Add<Column>(column =>
        {
            column.Padding = new(inset, inset, inset, inset + (int)Button.Lip);
            column.Spacing = spacing;
            column.StretchesWidth = true;
        });
        return card;
    }
}

[Template]
internal static class RejectionReasonTemplate
{
    private static RejectionReasonController Make()
    {
        var made = SceneObject.NewUi(nameof(RejectionReasonController));
        made.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (new(3, 0, 0, 0), 15, Align.TopLeft));
        var size = Device.IsTablet ? 20 : 17;
        var holder = made.Put<SizeHints>("Dot", hints => (hints.Width, hints.Height) = (10, size * 1.25f)).Object;
        holder.Put<Shape>("Circle", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Tint = ColorLibrary.DarkRed;
        }).Rect.Pin(new(0.5f), default, new(10));
        var text = made.PutLabel("Text", "", size);
        text.Object.Add<SizeHints>(hints => (hints.Width, hints.FlexibleWidth) = (120, 1));
        return made.Add<RejectionReasonController>(reason => reason.Label = text);
    }
}
