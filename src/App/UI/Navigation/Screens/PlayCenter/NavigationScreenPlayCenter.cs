using System.Globalization;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.Navigation.Screens.PlayCenter;

/// <summary>The games that a figure can play, and the coins that came of it.</summary>
public sealed class NavigationScreenPlayCenter : NavigationScreenBase
{
    [field: Designed] public Label CoinScore { get; set; } = null!;

    public override void OnTransitionInStart()
    {
        ShowCoins();
        DataManager.OnCoinCountChanged += OnCoinCountChanged;
    }

    public override void OnTransitionOutEnd() => DataManager.OnCoinCountChanged -= OnCoinCountChanged;

    private void OnCoinCountChanged(int added) => ShowCoins();
    private void ShowCoins() => CoinScore.Text = DataManager.GetTotalCoinCount().ToString(CultureInfo.InvariantCulture);
}

[Template("Screens/PlayCenter", Label = NavigationView.ScreenTemplateLabel)]
internal static class PlayCenterTemplate
{
    internal static NavigationScreenPlayCenter Make()
    {
        var root = ScreenBuilding.New("PlayCenter", "hills");
        root.PutTitle("MOSK_UI/Tab Play");
        var (edge, top) = (ScreenBuilding.Edge, Device.IsTablet ? 134 : 68);
        var modes = new SceneObject("GameModes", root);
        modes.Rect.Fill(edge, ScreenBuilding.AboveBars, edge, top);
        modes.Add<Row>(row => (row.Spacing, row.StretchesWidth, row.StretchesHeight) = (Device.IsTablet ? 16 : 12, true, true));
        foreach (var (picture, term) in ((string, string)[])[("tiptoe", "Tiptoe"), ("treasure-hunt", "Treasure Hunt"), ("hide-and-seek", "Hide And Seek"), ("more-soon", "More Soon")])
            modes.PutPictureCard(picture, picture, 272 / 422f, AspectKind.ByWidth, "MOSK_PLAY/" + term);
        var coins = PutCoins(root);
        return root.Add<NavigationScreenPlayCenter>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent, screen.CoinScore) = (UiScreenType.PlayCenter, "play_center", coins);
            screen.NavigationBarType = [UiNavigationBarType.MainNavigationBar, UiNavigationBarType.TovanBar, UiNavigationBarType.InvisiblePlayPortal];
            screen.DefaultTransitionInType = TransitionConfigType.PlayCenterSceneFadeIn;
        });
    }

    private static Label PutCoins(SceneObject root)
    {
        var counter = root.Put<Shape>("Coins", shape => (shape.Corners, shape.Shadow) = (Corners.Pill, 4)).Object;
        counter.Rect.Pin(new(1, 1), new(-ScreenBuilding.Edge, -ScreenBuilding.Edge), new(100, Device.IsTablet ? 56 : 40));
        counter.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (new(10, 0, 20, 0), 10, Align.Middle));
        counter.Add<FitContent>(fit => fit.Width = Fit.Preferred);
        var side = Device.IsTablet ? 40 : 28;
        var coin = counter.Put<Picture>("Coin", picture => (picture.Sprite, picture.KeepsAspect) = (Packaged.Load<Sprite>("pictures/coin"), true));
        coin.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (side, side));
        var label = counter.PutLabel("Count", "0", Device.IsTablet ? 24 : 18, 700);
        (label.Wraps, label.Stand) = (false, TextStand.Capitals);
        return label;
    }
}
