using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Notifications;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace App.Play.Centre;

[Template("Screens/PlayCenter", Label = NavigationView.ScreenTemplateLabel)]
internal static class PlayCenterTemplate
{
    public const string MoreToCome = "PlayCenter/MoreToCome";

    private const string
        People = "M11 16 a7 7 0 1 0 14 0 a7 7 0 1 0 -14 0 M6 39 C6 31 10 28 18 28 C26 28 30 31 30 39 M31 9.5 A7 7 0 0 1 31 22.5 "
            + "M36 28.5 C40 30 42 33 42 39",
        Gift = "M8 21 V37 A4 4 0 0 0 12 41 H36 A4 4 0 0 0 40 37 V21 M6 21 H42 M24 21 V41 "
            + "M24 20 C16 20 12 16 13 12 C14 7 22 8 24 20 C26 8 34 7 35 12 C36 16 32 20 24 20 Z",
        StopWatch = "M9 27 a15 15 0 1 0 30 0 a15 15 0 1 0 -30 0 M24 18 V27 L30 31 M20 6 H28 M37 12 L40 15";

    private static readonly ButtonLook learn = new(ColorLibrary.White, ColorLibrary.WhiteLip, ColorLibrary.AlmostBlack);

    private static float RowHeight => Device.IsTablet ? 56 : 40;

    internal static NavigationScreenPlayCenter Make()
    {
        var root = ScreenBuilding.New("PlayCenter", "hills");
        var page = new SceneObject("Page", root);
        page.Rect.Fill();
        var edge = ScreenBuilding.Edge;

        var coins = PutCoins(page);
        var lessons = new SceneObject("Lessons", page);
        lessons.Rect.Pin(new(0, 1), new(edge, -edge), new(0, RowHeight));
        lessons.Add<Row>(row => (row.Spacing, row.SizesHeight) = (Device.IsTablet ? 16 : 8, false));
        lessons.Add<FitContent>(fit => fit.Width = Fit.Preferred);
        lessons.Add<PageTitle>();
        var multiplayer = PutLesson(lessons, "Learn Multiplayer", People);
        var gifting = PutLesson(lessons, "Learn Gifting", Gift);
        var racing = PutLesson(lessons, "Learn Racing", StopWatch);

        var modes = new SceneObject("GameModes", page);
        modes.Rect.Fill(edge, ScreenBuilding.AboveBars + Button.Lip, edge, edge + RowHeight + (Device.IsTablet ? 48 : 16));
        modes.Add<Row>(row => (row.Spacing, row.StretchesWidth, row.StretchesHeight) = (Device.IsTablet ? 16 : 12, true, true));
        return root.Add<NavigationScreenPlayCenter>(screen =>
        {
            screen.ScreenType = UiScreenType.PlayCenter;
            screen.NavigationAnalyticsEvent = "play_center";
            screen.CoinScore = coins;
            screen.GameModeContainer = modes;
            (screen.MultiplayerButton, screen.GiftingButton, screen.RacingButton) = (multiplayer, gifting, racing);
            screen.NavigationBarType = [UiNavigationBarType.MainNavigationBar, UiNavigationBarType.TovanBar,
                UiNavigationBarType.InvisiblePlayPortal];
            screen.DefaultTransitionInType = TransitionConfigType.PlayCenterSceneFadeIn;
        });
    }

    private static Button PutLesson(SceneObject row, string name, string icon)
    {
        var button = row.PutButton(name.Replace(" ", "", StringComparison.Ordinal), name, learn, icon);
        var label = button.Content!.AllBelow<Label>(Inactive.Include).First();
        label.Object.Add<Localize>(text => text.Term = "MOSK_PLAY/" + name);
        if (!Device.IsTablet)
        {
            (label.Size, label.SmallestSize, button.Face!.Corners) = (15, 12, 14);
            (button.Content.Get<Row>()!.Padding, button.Content.AllBelow<LineIcon>().First().Size) = (Padding.Sides(12), 22);
        }
        button.Rect.SetHeight(RowHeight);
        button.WidenTouch(new(RowHeight));
        button.Object.Add<FitContent>(fit => fit.Width = Fit.Preferred); // fits the text in every language
        button.Object.Add<ButtonAudio>();
        return button;
    }

    private static Label PutCoins(SceneObject root)
    {
        var counter = root.Put<Shape>("Coins", shape => (shape.Corners, shape.Shadow) = (Corners.Pill, 4)).Object;
        counter.Rect.Pin(new(1, 1), new(-ScreenBuilding.Edge, -ScreenBuilding.Edge), new(100, RowHeight));
        counter.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (new(10, 0, 20, 0), 10, Align.Middle));
        counter.Add<FitContent>(fit => fit.Width = Fit.Preferred);
        var side = Device.IsTablet ? 40 : 28;
        var coin = counter.Put<Picture>("Coin", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("pictures/coin");
            picture.KeepsAspect = true;
        });
        coin.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (side, side));
        var label = counter.PutLabel("Count", "0", Device.IsTablet ? 24 : 18, 700);
        (label.Wraps, label.Stand) = (false, TextStand.Capitals);
        return label;
    }

    /// <summary>The last card in the row of game modes, which announces more.</summary>
    [Template(MoreToCome)]
    internal static class MoreToComeTemplate
    {
        internal static SceneObject Make()
        {
            var root = SceneObject.NewUi("MoreToCome");
            root.Add<SizeHints>(hints => hints.Width = 0); // as wide as the other cards
            var card = root.PutPictureCard("Card", "more-soon", 272 / 422f, AspectKind.ByWidth, "MOSK_PLAY/More Soon");
            card.Rect.Fill();
            var ground = card.Get<Shape>()!;
            (ground.Tint, ground.Shadow) = (ColorLibrary.White.WithOpacity(0.55f), 0);
            card.Child("Frame")!.Add<UiGroup>(group => group.Opacity = 0.7f);
            card.Child("Name")!.Get<Label>()!.Tint = ColorLibrary.DarkBlue;
            return root;
        }
    }
}
