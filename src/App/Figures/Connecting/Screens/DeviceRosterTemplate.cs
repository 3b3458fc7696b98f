using System.Numerics;
using App.Figures.Pictures;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.UI.Tweeners;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace App.Figures.Connecting.Screens;

[Template("Screens/DeviceRoster", Label = NavigationView.ScreenTemplateLabel)]
internal static class DeviceRosterTemplate
{
    private const float FilmRatio = 16f / 9;

    internal static NavigationScreenDeviceRosterView Make()
    {
        var root = ScreenBuilding.New("DeviceRoster", "");
        // The video's first frame, shown until the video runs.
        var still = root.Put<Picture>("Still", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("pictures/connect");
            picture.CatchesTouches = false;
        });
        var film = root.Put<TexturePicture>("Film", picture => picture.CatchesTouches = false);
        foreach (var place in (SceneObject[])[still.Object, film.Object]) place.Add<KeepAspect>(keep =>
        {
            keep.Kind = AspectKind.Around;
            keep.Ratio = FilmRatio;
        });

        // The figure in the video is to the left of all this.
        var (left, top) = Device.IsTablet ? (416, 108) : (292, 60);
        var right = new SceneObject("Right", root);
        right.Rect.Fill(left, 0, 0, top);
        var illustration = PutIllustration(right);
        var access = right.PutTextButton("Access", "MOSK_UI/Bluetooth Functionality Title", ButtonLook.Main, FigureIcons.Connect);
        access.Rect.Pin(new(0.5f, 1), new(0, Device.IsTablet ? -364 : -196), new(Device.IsTablet ? 380 : 290, Button.Height));
        access.WidenTouch(access.Rect.ExtraSize);
        if (!Device.IsTablet) access.Label().Size = 18;
        var cards = right.PutScrollView("Cards", sideways: true);
        cards.Rect.Fill();
        cards.Content!.Get<Row>()!.Spacing = Device.IsTablet ? 16 : 12;
        cards.Content.Get<Row>()!.Padding = new(Device.IsTablet ? 16 : 8, Device.IsTablet ? 24 : 8, (int)ScreenBuilding.Edge, 24);
        cards.Content.Get<Row>()!.Align = Align.Top;
        cards.Content.Get<Row>()!.SizesHeight = false;
        cards.Content.Add<SizeHints>(hints => hints.MinWidth = Device.Points.X - left);

        var close = root.PutBackButton(LineIcon.Cross);
        var title = root.PutTitle("MOSK_UI/Connect Prompt");
        if (!Device.IsTablet) title.Size = 24; // leaves room for the help button beside it
        var help = Templates.Copy<HelpButton>(root);
        help.Rect.Pin(Vector2.One, new(-ScreenBuilding.Edge), close.Rect.ExtraSize);
        var player = root.Add<Engine.Media.VideoPlayer>();
        return root.Add<NavigationScreenDeviceRosterView>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.DeviceRoster, "device_roster");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 2);
            screen.DefaultTransitionInType = TransitionConfigType.SlideInFromBottom;
            screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToBottom;
            (screen.videoAddress, screen.videoPlayer, screen.videoPicture) = ("connect.webm", player, film);
            (screen.deviceSelector, screen.content, screen.bluetoothAdvertising) = (cards.Object, cards.Content!, illustration);
            (screen.accessButton, screen.HelpButton, screen.CloseButton, screen.Title) = (access, help, close, title);
        });
    }

    /// <summary>At the place of the cards: the silhouettes slide out from behind the phone.</summary>
    private static BluetoothAdvertising PutIllustration(SceneObject right)
    {
        var (size, high) = Device.IsTablet ? (new Vector2(150, 250), 240f) : (new(84, 140), 140);
        var holder = new SceneObject("Illustration", right);
        holder.Rect.Pin(new(0.5f, 1), new(0, Device.IsTablet ? -90 : -40), new(3 * high, high));
        var all = new SceneObject("Friends", holder);
        all.Rect.Fill();
        all.Active = false;
        var group = all.Add<UiGroup>(group => group.Opacity = 0);
        var (pelto, lirra) = (PutSilhouette("pelto", 1.25f), PutSilhouette("lirra", -0.25f));
        var phone = all.Put<Shape>("Phone", shape =>
        {
            shape.Corners = size.X / 7;
            shape.Tint = ColorLibrary.Night;
            shape.CatchesTouches = false;
        });
        phone.Rect.Pin(new(0.5f), default, size);
        phone.Rect.LocalScale = Vector3.Zero;
        var glass = phone.Object.Put<Shape>("Glass", shape =>
        {
            shape.Corners = size.X / 12;
            shape.Tint = ColorLibrary.PaleBlue;
            shape.CatchesTouches = false;
        });
        glass.Rect.Fill(size.X / 16, size.X / 16, size.X / 16, size.X / 16);
        glass.Object.Put<LineIcon>("Connect", icon =>
        {
            icon.Path = FigureIcons.Connect;
            icon.Tint = ColorLibrary.Blue;
            icon.CatchesTouches = false;
        }).Rect.Pin(new(0.5f), default, new(size.X / 2));
        return holder.Add<BluetoothAdvertising>(shown =>
        {
            shown.twoFigureConnectIllustration = group;
            shown.phone = phone.Rect;
            shown.leftFigureSilhouette = pelto;
            shown.rightFigureSilhouette = lirra;
        });

        PivotTweener PutSilhouette(string name, float side)
        {
            var figure = all.Put<Picture>(name, picture =>
            {
                picture.Sprite = Packaged.Load<Sprite>("pictures/silhouette-" + name);
                picture.Tint = ColorLibrary.White.WithOpacity(0.75f);
                picture.CatchesTouches = false;
            });
            figure.Rect.Pin(new(0.5f), default, new(high));
            return figure.Object.Add<PivotTweener>(tweener => (tweener.InPivot, tweener.OutPivot) = (new(side, 0.5f), new(0.5f)));
        }
    }
}
