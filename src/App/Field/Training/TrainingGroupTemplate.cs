using System.Numerics;
using App.Field.Catalogue;
using App.Field.Home;
using App.Field.Training.Footer;
using App.Field.Training.Lessons;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.ScrollViews;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Training;

/// <summary>The set's page: the set at the left, and its scrolling lessons at the right.</summary>
[Template("Screens/TrainingGroup", Label = NavigationView.ScreenTemplateLabel)]
internal static class TrainingGroupTemplate
{
    private static float SideWidth => Device.Points.X - LessonTemplate.Width - ScreenBuilding.Edge;

    internal static NavigationScreenTrainingGroup Make()
    {
        var root = ScreenBuilding.New("TrainingGroup", "");
        var tiles = root.Put<Picture>("Tiles", picture => (picture.Style, picture.CatchesTouches) = (PictureStyle.Tiled, false));
        tiles.Rect.Fill();
        var tutorial = root.Put<Picture>("TutorialBackground", picture => picture.CatchesTouches = false);
        tutorial.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 1.6f));

        var view = root.PutScrollView("Lessons");
        view.Rect.Fill(SideWidth - ScreenBuilding.Edge);
        view.Content!.Get<Column>()!.Padding = new((int)ScreenBuilding.Edge, (int)ScreenBuilding.Edge, (int)ScreenBuilding.Edge,
            Device.IsTablet ? 76 : 40);
        view.Content.Get<Column>()!.Spacing = Device.IsTablet ? 16 : 12;
        var footer = Templates.Copy<TrainingFooterView>(view.Content);
        var hand = Templates.Copy<SkuHighlighterHandController>(view.Content);
        var scroller = root.Add<AutoScroller>(scroller => (scroller.ScrollRect, scroller.ScrollTime) = (view, 0.5f));

        var side = new SceneObject("Side", root);
        (side.Rect.AnchorHigh, side.Rect.Pivot) = (Vector2.UnitY, new(0, 0.5f));
        side.Rect.AnchorLow = Vector2.Zero;
        side.Rect.ExtraSize = new(SideWidth, 0);
        side.Rect.Position2 = Vector2.Zero;
        var header = PutHeader(side, tiles, tutorial);
        var progress = PutProgressButton(side);
        var more = side.PutButton("MoreRacing", "", icon: LineIcon.Play);
        more.Content!.Get<Row>()!.Padding = Padding.Sides(Device.IsTablet ? 20 : 12);
        var moreText = more.Content!.PutText("Text", "MOSK_RACING/More Racing", Device.IsTablet ? 20 : 14, 700);
        (moreText.Wraps, moreText.SmallestSize) = (false, 10);
        more.Rect.Pin(new(0.5f, 0), new(0, Device.IsTablet ? 40 : 16), new(Device.IsTablet ? 240 : 170, Device.IsTablet ? 56 : 40));
        more.WidenTouch(more.Rect.ExtraSize);
        more.Object.Add<ButtonAudio>();

        var back = root.PutBackButton();
        var manage = root.PutManageButton();
        manage.Rect.Pin(Vector2.UnitY,
            new(SideWidth - ScreenBuilding.Edge - manage.Rect.Width - (Device.IsTablet ? 16 : 0), -ScreenBuilding.Edge),
            manage.Rect.ExtraSize);
        var manageTweener = manage.SlideFromSide();
        // slides out upwards, as the back button is beside it
        manageTweener.OutPosition = manageTweener.InPosition with { Y = manage.Rect.Height };
        var manager = Templates.Copy<ContentManager>(root);
        manager.Managed = footer.Object;
        return root.Add<NavigationScreenTrainingGroup>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.TrainingGroup, "training_group");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 2);
            screen.NavigationBarType = [UiNavigationBarType.InvisiblePlayPortal];
            screen.DefaultTransitionInType = TransitionConfigType.TrainingGroupIn;
            screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToBottom;
            screen.Header = header;
            screen.LessonRoot = view.Content;
            screen.AutoScroller = scroller;
            screen.FooterView = footer;
            screen.Hand = hand;
            screen.ProgressButton = progress;
            screen.ContentManagerButton = manage;
            screen.ContentManager = manager;
            screen.GetMoreRacingButton = more;
            screen.ButtonTweeners = [back.SlideFromSide(), progress.LocalPositionTweener, manageTweener];
            back.TemplateClick = screen.Return;
        });
    }

    private static TrainingHeader PutHeader(SceneObject side, Picture tiles, Picture tutorial)
    {
        var (top, height) = Device.IsTablet ? (112, 230) : (62, 92);
        var image = side.Put<Picture>("SetImage", picture => (picture.KeepsAspect, picture.CatchesTouches) = (true, false));
        image.Rect.Pin(new(0.5f, 1), new(0, -top), new(SideWidth - 3 * ScreenBuilding.Edge, height));
        var texts = side.Put<Column>("Texts", column => (column.Align, column.Spacing) = (Align.Top, Device.IsTablet ? 2 : 0)).Object;
        texts.Rect.Pin(new(0.5f, 1), new(0, -top - height - (Device.IsTablet ? 18 : 4)),
            new(SideWidth - ScreenBuilding.Edge, Device.IsTablet ? 92 : 46));
        var number = PutLine(texts.PutLabel("Number", "", Device.IsTablet ? 18 : 12, 700));
        var name = PutLine(texts.PutText("Name", "", Device.IsTablet ? 28 : 18, 700));
        var retired = PutLine(texts.PutText("Retired", "MOSK_TRAINING/Retired", Device.IsTablet ? 16 : 11, 700));
        retired.Tint = ColorLibrary.Grey;
        var stats = PutRacingStats(side, top, height);
        return side.Add<TrainingHeader>(header =>
        {
            header.SetImage = image;
            header.SetHeadline = number;
            header.SetDescription = name.Get<Localize>()!;
            header.RetiredLabel = retired.Object;
            (header.TiledBackground, header.TutorialBackground, header.RacingStats) = (tiles, tutorial, stats);
            (header.Texts, header.TextsWithoutPicture) = (texts.Rect, -top);
        });
    }

    private static Label PutLine(Label label)
    {
        label.Tint = ColorLibrary.DarkBlue;
        label.Align = TextAlign.Centre;
        label.Wraps = false;
        label.SmallestSize = 10;
        return label;
    }

    /// <summary>The coins of the last and of the best race, below the tutorial's name.</summary>
    private static RacingStatsView PutRacingStats(SceneObject side, float top, float height)
    {
        var card = side.Put<Shape>("RacingStats", shape => (shape.Corners, shape.Shadow) = (Device.IsTablet ? 24 : 16, 4)).Object;
        card.Rect.Pin(new(0.5f, 1), new(0, -top - (Device.IsTablet ? 52 : 30)), new(SideWidth - 3 * ScreenBuilding.Edge, height));
        card.Add<Column>(column =>
        {
            column.Padding = Padding.Sides(Device.IsTablet ? 24 : 14, 10);
            column.StretchesWidth = true;
            column.StretchesHeight = true;
        });
        var (last, best) = (PutScore("Last Race"), PutScore("Best Race"));
        return card.Add<RacingStatsView>(stats => (stats.LastRaceScoreText, stats.BestRaceScoreText) = (last, best));

        Label PutScore(string term)
        {
            var row = card.Put<Row>(term, row => (row.Spacing, row.Align) = (8, Align.Left)).Object;
            var words = row.PutText("Term", "MOSK_RACING/" + term, Device.IsTablet ? 20 : 13, 700);
            (words.Wraps, words.SmallestSize) = (false, 10);
            words.Object.Add<SizeHints>(hints => hints.FlexibleWidth = 1);
            var size = Device.IsTablet ? 32 : 20;
            row.Put<Picture>("Coin", picture =>
            {
                picture.Sprite = Packaged.Load<Sprite>("pictures/coin");
                picture.KeepsAspect = true;
            }).Object
                .Add<SizeHints>(hints => (hints.MinWidth, hints.Width, hints.Height) = (size, size, size));
            return row.PutLabel("Score", "0", Device.IsTablet ? 24 : 16, 700);
        }
    }

    private static TrainingProgressButtonController PutProgressButton(SceneObject side)
    {
        var button = Templates.Copy<TrainingProgressButtonController>(side);
        button.Object.Name = "Progress";
        var scale = Device.IsTablet ? 1 : 0.6f;
        var place = new Vector2(0, Device.IsTablet ? 160 : 64);
        button.Rect.Pin(new(0.5f, 0), place, button.Rect.ExtraSize);
        button.Place.LocalScale = new(scale, scale, 1);
        button.LocalPositionTweener.UseAnchoredPosition = true;
        button.LocalPositionTweener.InPosition = place;
        button.LocalPositionTweener.OutPosition = new(0, -2 * button.Rect.Height);
        button.LocalPositionTweener.InDuration = 0.4f;
        button.LocalPositionTweener.TurnsOnItsWay = true;
        return button;
    }
}
