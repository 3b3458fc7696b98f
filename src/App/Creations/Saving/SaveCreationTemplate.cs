using System.Numerics;
using App.Creations.Own;
using App.Creations.ScoreBar;
using App.Creations.Sharing;
using App.UI.Buttons;
using App.UI.Decorations;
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

namespace App.Creations.Saving;

[Template("Screens/SaveCreation", Label = NavigationView.ScreenTemplateLabel)]
internal static class SaveCreationTemplate
{
    private static bool IsTablet => Device.IsTablet;

    private static float HeaderHeight => IsTablet ? 72 : 56;
    private static float CardHeight => 2 * Inset + HeaderHeight + PhotoHeight + ScorebarHeight + 2 * Space;

    internal static NavigationScreenSaveCreation Make()
    {
        var root = ScreenBuilding.New("SaveCreation", "");
        var race = root.Put<Picture>("RaceBackground", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("level-checkers");
            picture.Style = PictureStyle.Tiled;
            picture.Tint = ColorLibrary.Night.WithOpacity(0.06f);
            picture.CatchesTouches = false;
        });
        race.Rect.Fill();
        race.PixelsPerUnitFactor = IsTablet ? 4 : 8;
        var close = root.PutBackButton(LineIcon.Cross);
        close.Object.Name = "Close";

        var card = root.PutCreationCard(CardHeight);
        var header = PutHeader(card);
        var (frame, photo, placeholder) = PutPhoto(card);
        var bar = card.PutScorebar("ScoreBar", ScorebarHeight);
        bar.Object.Add<SizeHints>(hints => hints.Height = ScorebarHeight);

        // The controls are placed over the card, not in it, so that they do not appear in the shared picture.
        var pencil = root.Put<Shape>("EditTitle", shape => shape.Tint = ColorLibrary.Transparent).Object;
        pencil.Rect.Pin(Vector2.UnitY, new(Left + CardWidth - Inset - HeaderHeight, -ScreenBuilding.Edge - Inset), new(HeaderHeight));
        var icon = pencil.Put<LineIcon>("Icon", line => (line.Path, line.CatchesTouches) = (CreationIcons.Pencil, false));
        icon.Rect.Pin(new(0.5f), default, new(32));
        (header.CreationTitleButton, header.CreationTitleIcon) = (pencil.Add<Button>(), icon);
        pencil.Add<PressShrink>();
        pencil.Add<ButtonAudio>().Type = ButtonAudio.AudioType.InputFieldPressed;
        var top = ScreenBuilding.Edge + Inset + HeaderHeight + Space;
        var bottom = ScreenBuilding.Edge + Inset + HeaderHeight + PhotoHeight - Button.Height - Button.Lip;
        var enlarge = PutOnPhoto(root, "Enlarge", CreationIcons.Enlarge, 0, top + Space);
        var camera = IsTablet
            ? PutOnPhoto(root, "Camera", CreationIcons.Camera, 0, bottom)
            : PutOnPhoto(root, "Camera", CreationIcons.Camera, Button.Height + Space, top + Space);

        var sharing = PutSharing(root);
        var save = root.PutTextButton("Save", "MOSK_CREATIONS/Save", ButtonLook.Main, LineIcon.Check);
        save.Label().Size = IsTablet ? 28 : 22;
        var height = IsTablet ? 80 : 56;
        save.Rect.Pin(Vector2.One, new(-ScreenBuilding.Edge, -ScreenBuilding.Edge - CardHeight + height + Button.Lip),
            new(SideWidth, height));
        return root.Add<NavigationScreenSaveCreation>(screen =>
        {
            screen.ScreenType = UiScreenType.SaveCreation;
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 4);
            screen.DefaultTransitionInType = TransitionConfigType.MyCreationsDetailsIn;
            screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToBottom;
            screen.RaceBackground = race.Object;
            screen.ContentObject = card;
            screen.Header = header;
            screen.ScoreBar = bar;
            screen.Photo = photo;
            screen.Placeholder = placeholder;
            screen.SharingView = sharing;
            screen.ButtonSave = save;
            (screen.ButtonCamera, screen.ButtonFullscreen) = (camera, enlarge);
            (close.TemplateClick, frame.TemplateClick) = (screen.Return, screen.Enlarge);
        });
    }

    /// <summary>Puts a button at the photo's right edge.</summary>
    private static Button PutOnPhoto(SceneObject root, string name, string icon, float fromRight, float fromTop)
    {
        var button = root.PutRoundButton(name, icon);
        button.Rect.Pin(Vector2.UnitY, new(Left + CardWidth - Inset - Space - Button.Height - fromRight, -fromTop), new(Button.Height));
        button.Object.Add<ButtonAudio>();
        return button;
    }

    private static SaveCreationHeaderView PutHeader(SceneObject card)
    {
        var ground = card.Put<Shape>("Header", shape => (shape.Corners, shape.Tint) = (16, ColorLibrary.AlmostWhite));
        ground.Object.Add<SizeHints>(hints => hints.Height = HeaderHeight);
        ground.Object.Add<Mask>();
        var swirl = ground.Object.PutSwirl(new(0.5f), CardWidth);
        var title = ground.Object.PutTextInput("Title");
        title.Rect.Fill(4, 0, HeaderHeight - 8);
        (title.Face!.Tint, title.Face.RingColor, title.Face) = (ColorLibrary.Transparent, ColorLibrary.Transparent, null);
        foreach (var label in (Label[])[title.Label!, title.Hint!.Get<Label>()!]) (label.Size, label.Weight) = (IsTablet ? 28 : 20, 700);
        title.Label!.SmallestSize = IsTablet ? 14 : 9; // the shared picture shows the whole title
        title.Hint!.Add<Localize>().Term = "MOSK_CREATIONS/Default Creation Title";
        return ground.Object.Add<SaveCreationHeaderView>(view =>
        {
            view.CreationTitleInput = title;
            view.Background = ground;
            view.SwirlImage = swirl;
        });
    }

    private static (Button Frame, TexturePicture Photo, SceneObject Placeholder) PutPhoto(SceneObject card)
    {
        var frame = card.Put<Shape>("Photo", shape => (shape.Corners, shape.Tint) = (16, Engine.Maths.Color.Hex("DDF3FC"))).Object;
        frame.Add<SizeHints>(hints => hints.Height = PhotoHeight);
        frame.Add<Mask>();
        var placeholder = new SceneObject("Placeholder", frame);
        placeholder.Rect.Fill();
        placeholder.Add<Column>(column => (column.Spacing, column.Align) = (Space, Align.Middle));
        var size = IsTablet ? 144 : 72;
        placeholder.Put<LineIcon>("Camera", icon =>
        {
            icon.Path = CreationIcons.Camera;
            icon.Tint = ColorLibrary.Blue;
            icon.Size = size;
            icon.Width = 3;
            icon.CatchesTouches = false;
        });
        var text = placeholder.PutText("Text", "MOSK_CREATIONS/Take Photo", IsTablet ? 28 : 18, 700);
        (text.Tint, text.Wraps, text.CatchesTouches) = (ColorLibrary.Blue, false, false);
        var photo = frame.Put<TexturePicture>("Picture", picture => picture.CatchesTouches = false);
        photo.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 16f / 9));
        var button = frame.Add<Button>();
        frame.Add<PressShrink>();
        frame.Add<ButtonAudio>();
        return (button, photo, placeholder);
    }

    private static SaveCreationSharingView PutSharing(SceneObject root)
    {
        var inset = IsTablet ? 20 : 16;
        var card = root.Put<Shape>("Sharing", shape => (shape.Corners, shape.Shadow) = (IsTablet ? 24 : 16, 4)).Object;
        card.Rect.Pin(Vector2.One, new(-ScreenBuilding.Edge), new(SideWidth, 200));
        card.Add<Column>(column => (column.Padding, column.Spacing, column.StretchesWidth) = (inset, IsTablet ? 20 : 12, true));
        card.Add<FitContent>(fit => (fit.Width, fit.Height) = (Fit.Free, Fit.Preferred));
        var user = PutRow(card, "User");
        var avatar = user.PutAvatar("Avatar", IsTablet ? 64 : 56);
        var name = user.PutLabel("Username", "", IsTablet ? 22 : 20, 700);
        (name.Wraps, name.EndsInDots, name.SmallestSize) = (false, true, 12);
        name.Object.Add<SizeHints>().FlexibleWidth = 1;
        var line = card.Put<Shape>("Line", shape => shape.Tint = ColorLibrary.Silver).Object;
        line.Add<SizeHints>(hints => hints.Height = 2);
        var share = PutRow(card, "Share");
        var description = share.PutText("Description", "", IsTablet ? 20 : 17, 700);
        description.Object.Add<SizeHints>(hints => (hints.Width, hints.FlexibleWidth) = (120, 1));
        var toggle = share.PutToggle("ShareToggle");
        toggle.OnColor = ColorLibrary.Green;
        var check = toggle.Knob!.Put<LineIcon>("Check", icon =>
        {
            icon.Path = LineIcon.Check;
            icon.Tint = ColorLibrary.Green;
            icon.Width = 5;
            icon.CatchesTouches = false;
        });
        check.Rect.Fill(8, 8, 8, 8);
        toggle.Mark = check.Object;
        toggle.Object.Add<ButtonAudio>().Type = ButtonAudio.AudioType.TogglePressed;
        var prerequisite = card.PutTextButton("PrepareSharing", "MOSK_UI/Login");
        prerequisite.Object.Add<SizeHints>(hints => hints.Height = Button.Height);
        return card.Add<SaveCreationSharingView>(view =>
        {
            view.Avatar = avatar;
            view.Username = name;
            view.ShareToggle = toggle;
            view.PrerequisiteToShareButton = prerequisite;
            view.User = user;
            view.Line = line;
            view.Share = share;
            view.SharingDescription = description.Get<Localize>()!;
        });
    }

    private static SceneObject PutRow(SceneObject card, string name)
    {
        var row = new SceneObject(name, card);
        row.Add<Row>(made => (made.Spacing, made.Align) = (16, Align.Left));
        return row;
    }
}
