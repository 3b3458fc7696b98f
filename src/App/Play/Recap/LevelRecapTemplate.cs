using System.Numerics;
using App.Play.Levels;
using App.UI.Buttons;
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

namespace App.Play.Recap;

[Template("Screens/LevelRecap", Label = NavigationView.ScreenTemplateLabel)]
internal static class LevelRecapTemplate
{
    private const string Arrow = "M7 24 H41 M28 11 L41 24 L28 37";

    private static float Scale => Device.IsTablet ? 1 : 0.5f;

    internal static NavigationScreenLevelRecap Make()
    {
        var scale = Scale;
        var root = ScreenBuilding.New("LevelRecap", "");
        var page = root.Put<Picture>("Page", picture => picture.Sprite = Packaged.Load<Sprite>("recap-page"));
        page.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 1.6f));
        var race = LevelPlayBackground.Put(root, "RaceBackground", shape: null);
        var other = LevelPlayBackground.Put(root, "RaceBackgroundMultiplayer", "level-second-half");
        var border = root.Put<Picture>("RaceBorder", picture => picture.Sprite = Packaged.Load<Sprite>("level-border"));
        border.Rect.Fill();

        var portal = PutStage(root, "Portal", 350, 510);
        var back = portal.Put<Picture>("Back");
        back.Rect.Fill();
        var place = new SceneObject("Cards", root);
        place.Rect.Fill(360 * scale);
        var cards = new SceneObject("Row", place); // the part that moves
        cards.Rect.Fill();
        portal.Put<Picture>("Front", picture => picture.Sprite = Packaged.Load<Sprite>("recap-portal-front")).Rect.Fill();
        var lane = new SceneObject("Lane", root);
        lane.Rect.Fill();
        var car = PutStage(lane, "Car", 350, 320);
        car.Put<Picture>("Picture", picture => picture.Sprite = Packaged.Load<Sprite>("recap-car")).Rect.Fill();

        var flag = LevelPlayFlag.Put(root);
        (flag.Rect.AnchorLow, flag.Rect.AnchorHigh, flag.Rect.Position2) = (Vector2.Zero, Vector2.Zero, new(Device.IsTablet ? 164 : 82, 0));
        flag.Swing = LevelPlayFlag.NarrowSwing; // there is little room beside the cards
        var (view, summary) = PutSummary(root);
        var title = new SceneObject("TitleBar", root);
        title.Rect.Pin(new(0.5f, 1), new(0, -ScreenBuilding.Edge), new(400, Device.IsTablet ? 56 : 40));
        title.Add<Row>(row => (row.Spacing, row.Align) = (16 * scale, Align.Middle));
        var next = PutNext(root);
        var titleBar = title.Add<TitleBarRecap>(bar =>
        {
            bar.CoinCounterField = PutCounter(title, "Coins", "pictures/coin");
            bar.TimeElapsedField = PutCounter(title, "Time", "clock");
            bar.TimeBackground = bar.TimeElapsedField.Object.Parent!.Get<Shape>()!;
        });
        var ground = root.Add<BackgroundRecap>(background =>
        {
            background.DefaultBackground = page.Object;
            background.RaceBackground = race;
            background.RaceBackgroundMultiplayer = other;
            background.RaceBorder = border.Object;
        });
        return root.Add<NavigationScreenLevelRecap>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.LevelPlayRecap, "level_recap");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 4);
            (screen.TitleBarRecap, screen.BackgroundRecap, screen.ElementParent) = (titleBar, ground, cards);
            (screen.PortalRecap, screen.WexlinRecap) = (portal.Add<PortalRecap>(element => element.Back = back), car.Add<WexlinRecap>());
            screen.Summary = summary;
            screen.SummaryView = view;
            screen.LevelPlayFlag = flag;
            screen.ElementEndButton = next;
        });
    }

    /// <summary>The area at the left from which the cards appear.</summary>
    private static SceneObject PutStage(SceneObject parent, string name, float width, float height)
    {
        var stage = new SceneObject(name, parent);
        stage.Rect.Pin(new(0, 0.5f), new(20 * Scale, 0), new Vector2(width, height) * Scale);
        return stage;
    }

    /// <summary>One column per figure; it scrolls if it does not fit.</summary>
    private static (ScrollView View, SceneObject Summary) PutSummary(SceneObject root)
    {
        var view = root.PutScrollView("SummaryView");
        view.Rect.Fill();
        view.Object.Add<UiGroup>();
        var summary = new SceneObject("Summary", view.Content);
        summary.Add<Row>(row => row.Spacing = Device.Points.X - 2 * (ScreenBuilding.Edge + RecapSummary.WidthOfTwo * Scale));
        return (view, summary);
    }

    private static Label PutCounter(SceneObject title, string name, string sprite)
    {
        var (height, size) = Device.IsTablet ? (56, 28) : (40, 20);
        var pill = title.Put<Shape>(name, shape => (shape.Corners, shape.Shadow) = (Corners.Pill, 4)).Object;
        pill.Add<SizeHints>(hints => hints.Height = height);
        pill.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (new(height / 5, 0, height / 3, 0), height / 5, Align.Middle));
        pill.Put<Picture>("Icon", picture => (picture.Sprite, picture.KeepsAspect) = (Packaged.Load<Sprite>(sprite), true)).Object
            .Add<SizeHints>(hints => (hints.Width, hints.Height) = (height * 0.7f, height * 0.7f));
        var label = pill.PutLabel("Text", "0", size, 700);
        (label.Tint, label.Wraps, label.Stand) = (ColorLibrary.AlmostBlack, false, TextStand.Capitals);
        return label;
    }

    /// <summary>The button to continue, as large as the cards beside it.</summary>
    private static Button PutNext(SceneObject root)
    {
        var (width, height) = (176 * Scale, 216 * Scale);
        var made = new SceneObject("Next", root) { Active = false };
        made.Rect.ExtraSize = new(width, height);
        made.Add<SizeHints>(hints => (hints.Width, hints.Height) = (width, height));
        var face = made.Add<Shape>(shape => shape.Corners = 24 * Scale);
        var content = new SceneObject("Content", made);
        content.Rect.Fill();
        var arrow = content.Put<LineIcon>("Arrow", icon => (icon.Path, icon.CatchesTouches) = (Arrow, false));
        arrow.Rect.Pin(new(0.5f, 0.6f), default, new(92 * Scale));
        arrow.Rect.Pivot = new(0.5f);
        var text = content.PutText("Text", "MOSK_PLAY/Next", Device.IsTablet ? 28 : 18, 700);
        text.Align = TextAlign.Centre;
        text.Wraps = false;
        text.Stand = TextStand.Capitals;
        text.SmallestSize = 12;
        text.CatchesTouches = false;
        text.Rect.Pin(new(0.5f, 0), new(0, Device.IsTablet ? 30 : 12), new(width - 16 * Scale, Device.IsTablet ? 36 : 24));
        var button = made.Add<Button>(button => (button.Face, button.Content, button.Look) = (face, content, ButtonLook.Main));
        made.Add<ButtonAudio>();
        return button;
    }
}
