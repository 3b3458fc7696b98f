using System.Numerics;
using App.Creations.Overviews;
using App.Creations.Saving;
using App.Creations.ScoreBar;
using App.Creations.Scrolling;
using App.Creations.Tiles;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Notifications;
using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace App.Creations.Community;

[Template("Screens/Community", Label = NavigationView.ScreenTemplateLabel)]
internal static class CommunityTemplate
{
    private static int Inset => Device.IsTablet ? 20 : 8;
    private static int Heading => Device.IsTablet ? 92 : 52;
    private static float Round => Device.IsTablet ? 56 : 40;
    private static int Corner => Device.IsTablet ? 24 : 16;

    internal static NavigationScreenCommunity Make()
    {
        var root = ScreenBuilding.New("Community", "");
        var edge = ScreenBuilding.Edge;
        var page = new SceneObject("Page", root);
        page.Rect.Fill(edge, ScreenBuilding.AboveBars, edge, edge);
        page.Add<Row>(row => (row.Spacing, row.StretchesHeight) = (Device.IsTablet ? 16 : 12, true));
        var strip = new SceneObject("BannerStrip", root);
        var between = ScreenBuilding.AboveBars - ScreenBuilding.BarsEnd;
        strip.Rect.Pin(new(0.5f, 0), new(0, ScreenBuilding.BarsEnd), new(Device.Points.X, between));
        strip.Add<BannerStrip>();
        PutIdeas(Put(page, "Ideas", 352));
        var (own, ownButton) = PutOwnCreations(Put(page, "OwnCreations", 328));

        var newest = Put(page, "Posts", 520);
        newest.Add<Shape>(shape => (shape.Corners, shape.Shadow) = (Corner, 4));
        PutHeading(newest, "MOSK_UI/New Posts", buttons: 2);
        var more = PutRound(newest, "More", WeeklyChallengeTemplate.Next, 0);
        var favorites = PutRound(newest, "Favorites",
            "M24 41 C10 31 5 24 5 16 A9.5 9.5 0 0 1 24 13 A9.5 9.5 0 0 1 43 16 C43 24 38 31 24 41 Z", 1);
        var view = newest.PutScrollView("List");
        // These rows are fully visible; on a phone, the next one begins below the list's edge.
        var (rows, gap, below) = Device.IsTablet ? (3, Inset - 4, 0) : (2, Inset + 2, Inset - 2);
        view.Rect.Fill(Inset - 2, below, Inset - 2, Heading);
        var across = (Device.Points.X - 2 * edge - 2 * (Device.IsTablet ? 16 : 12)) * 520 / 1200 - 2 * Inset;
        var (column, width) = (view.Content!.Get<Column>()!, MathF.Floor((across - gap) / 2));
        (column.Padding, column.StretchesWidth) = (new(2, 0, 2, Inset), false);
        var height = (Device.Points.Y - edge - ScreenBuilding.AboveBars - Heading - below - (rows - 1) * gap - Inset) / rows;
        var grid = view.Content!.Put<Grid>("Grid", grid =>
        {
            grid.Cell = new(width, MathF.Floor(height));
            grid.Spacing = new(gap);
            grid.Columns = 2;
        }).Object;

        return root.Add<NavigationScreenCommunity>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.Community, "community");
            screen.NavigationBarType = [UiNavigationBarType.MainNavigationBar, UiNavigationBarType.TovanBar,
                UiNavigationBarType.InvisiblePlayPortal];
            screen.DefaultTransitionInType = TransitionConfigType.SceneFadeIn;
            screen.ContentScroll = OverviewBuilding.Fill<ContentScroll>(view, grid);
            screen.RemoteUserCreationButton = Templates.Find(nameof(SmallPostTemplate))!;
            screen.ShowMoreButton = more;
            screen.ShowFavorites = favorites;
            screen.ShowLocalUserContent = ownButton;
            screen.LocalCreationsView = own;
        });
    }

    private static void PutIdeas(SceneObject column)
    {
        column.Add<Column>(one => (one.Spacing, one.StretchesWidth) = (Device.IsTablet ? 22 : 14, true));
        var challenge = PutChallenge(column);
        var video = PutVideo(column);
        column.Add<ZekoCuratedContentController>(ideas => (ideas.WeeklyChallengeButton, ideas.IntroVideoButton) = (challenge, video));
    }

    /// <summary>The challenge's picture, and below it its name on the screen's only yellow button.</summary>
    private static CommunityWeeklyChallengeButton PutChallenge(SceneObject column)
    {
        var (strip, inset) = Device.IsTablet ? (84, 24) : (40, 12);
        var face = column.Put<Shape>("WeeklyChallenge", shape =>
        {
            shape.Corners = Corner;
            shape.Tint = ColorLibrary.Yellow;
            shape.Lip = Button.Lip;
            shape.LipColor = ColorLibrary.YellowLip;
        });
        face.Object.Add<SizeHints>(hints => hints.FlexibleHeight = Device.IsTablet ? 300 : 180);
        var content = new SceneObject("Content", face.Object);
        content.Rect.Fill();
        var frame = content.Put<Shape>("Frame", shape =>
        {
            shape.Corners = new(Corner, Corner, 0, 0);
            shape.Tint = Color.Hex("8FCBEF");
        }).Object;
        frame.Rect.Fill(0, strip, 0, 0);
        frame.Add<Mask>();
        var image = frame.Put<Picture>("Picture");
        image.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 16 / 9f));
        var title = content.PutText("Title", "MOSK_UI/Weekly Challenge", Device.IsTablet ? 28 : 16, 700);
        title.Tint = ColorLibrary.AlmostBlack;
        title.Wraps = false;
        title.Stand = TextStand.Capitals;
        title.SmallestSize = 10;
        var arrow = content.Put<LineIcon>("Arrow", icon => icon.Path = WeeklyChallengeTemplate.Next);
        arrow.Rect.Pin(new(1, 0), new(-inset, (strip - inset * 1.4f) / 2), new(inset * 1.4f));
        title.Rect.Fill(inset, 0, inset * 3);
        title.Rect.AnchorHigh = Vector2.UnitX;
        title.Rect.ExtraSize = new(-inset * 4, strip);
        title.Rect.Position2 = new(-inset, strip / 2f);
        var mark = content.Put<Shape>("New", shape => shape.Corners = Corners.Pill);
        mark.Rect.Pin(new(0, 1), new(Device.IsTablet ? 16 : 8, Device.IsTablet ? -16 : -8), Device.IsTablet ? new(68, 36) : new(44, 22));
        mark.Object.Add<Row>(row => (row.Padding, row.Align) = (Padding.Sides(Device.IsTablet ? 16 : 10), Align.Middle));
        mark.Object.Add<FitContent>(fit => fit.Width = Fit.Preferred);
        var text = mark.Object.PutText("Text", "MOSK_UI/New", Device.IsTablet ? 18 : 12, 700);
        text.Tint = ColorLibrary.DarkBlue;
        text.Align = TextAlign.Centre;
        text.Wraps = false;
        text.Stand = TextStand.Capitals;
        foreach (var element in content.AllBelow<Element>(Inactive.Include)) element.CatchesTouches = false;
        var button = face.Object.Add<Button>(one => (one.Face, one.Content) = (face, content));
        face.Object.Add<ButtonAudio>().Type = ButtonAudio.AudioType.VessaroButton;
        return face.Object.Add<CommunityWeeklyChallengeButton>(challenge =>
        {
            challenge.Button = button;
            challenge.TitleText = title;
            challenge.NewContentIndicator = mark.Object;
            challenge.ContentImage = image;
        });
    }

    private static Button PutVideo(SceneObject column)
    {
        var frame = column.PutFrame("Friends", "friends", 352 / 232f, AspectKind.Around, Corner);
        frame.Add<SizeHints>(hints => hints.FlexibleHeight = 238);
        frame.Child("Picture")!.Get<Picture>()!.CatchesTouches = true; // the frame only clips its picture, and takes no touches itself
        var side = Device.IsTablet ? 56 : 36;
        var mark = frame.Put<Shape>("Play", shape => (shape.Corners, shape.CatchesTouches) = (Corners.Pill, false));
        mark.Rect.Pin(default, new(side * 0.35f), new(side));
        var icon = mark.Object.Put<LineIcon>("Icon", line =>
        {
            line.Path = LineIcon.Play;
            line.CatchesTouches = false;
            line.Tint = ColorLibrary.Blue;
        });
        icon.Rect.Fill(side / 4f, side / 4f, side / 4f, side / 4f);
        frame.Add<ButtonAudio>();
        frame.Add<PressShrink>();
        return frame.Add<Button>();
    }

    private static (LocalUserCreationsButtonView View, Button Button) PutOwnCreations(SceneObject card)
    {
        card.Add<Shape>(shape => (shape.Corners, shape.Shadow) = (Corner, 4));
        PutHeading(card, "MOSK_UI/My Creations", buttons: 1);
        var open = PutRound(card, "ShowMyCreations", WeeklyChallengeTemplate.Next, 0);
        var (bar, line) = Device.IsTablet ? (56, 84) : (30, 28);
        var box = card.Put<Shape>("Stack", shape => (shape.Corners, shape.Tint) = (Device.IsTablet ? 20 : 12, Color.Hex("E3F2FB")));
        box.Rect.Fill(Inset, Inset + bar + line, Inset, Heading);
        box.Object.Add<Button>(button => (button.Face, button.TemplateClick) = (box, open.Click));
        box.Object.Add<PressShrink>();
        // The two photos at the back are added first, so that they are drawn behind the front one.
        var photos = new[] { PutPhoto(box.Object, new(0.04f, 0.5f), new(0.5f, 0.92f), 5),
            PutPhoto(box.Object, new(0.48f, 0.5f), new(0.96f, 0.93f), -5), PutPhoto(box.Object, new(0.06f, 0.05f), new(0.94f, 0.69f), 1) };
        var title = card.PutLabel("Title", "", Device.IsTablet ? 28 : 15, 700);
        title.Align = TextAlign.Centre;
        title.Wraps = false;
        title.EndsInDots = true;
        title.Stand = TextStand.Capitals;
        title.SmallestSize = 12;
        title.Tint = ColorLibrary.AlmostBlack;
        title.Rect.Fill(Inset, 0, Inset);
        title.Rect.AnchorHigh = Vector2.UnitX;
        title.Rect.ExtraSize = new(-2 * Inset, line);
        title.Rect.Position2 = new(0, Inset + bar + line / 2f);
        var score = card.PutScorebar("ScoreBar", bar);
        score.Rect.Fill(Inset, 0, Inset);
        score.Rect.AnchorHigh = Vector2.UnitX;
        score.Rect.ExtraSize = new(-2 * Inset, bar);
        score.Rect.Position2 = new(0, Inset + bar / 2f);
        return (card.Add<LocalUserCreationsButtonView>(view =>
        {
            view.Title = title;
            view.CreationsImageList = [photos[2], photos[0], photos[1]];
            view.CreationScorebar = score;
        }), open);
    }

    private static Picture PutPhoto(SceneObject box, Vector2 low, Vector2 high, float tilt)
    {
        var frame = box.Put<Shape>("Photo", shape =>
        {
            shape.Corners = Device.IsTablet ? 14 : 8;
            shape.Shadow = 4;
            shape.CatchesTouches = false;
        });
        (frame.Rect.AnchorLow, frame.Rect.AnchorHigh, frame.Rect.ExtraSize) = (low, high, default);
        frame.Rect.LocalRotation = Turn.About(Vector3.UnitZ, tilt);
        var inset = Device.IsTablet ? 8 : 4;
        var place = frame.Object.Put<Shape>("Place", shape =>
        {
            shape.Corners = Device.IsTablet ? 10 : 6;
            shape.Tint = Color.Hex("DCEEF9");
            shape.CatchesTouches = false;
        }).Object;
        place.Rect.Fill(inset, inset, inset, inset);
        place.Add<Mask>();
        var camera = place.Put<LineIcon>("Camera", icon =>
        {
            icon.Path = CreationIcons.Camera;
            icon.Tint = ColorLibrary.PaleBlue;
            icon.CatchesTouches = false;
        }); // shown only without a photo, which covers it
        camera.Rect.Pin(new(0.5f), default, new(Device.IsTablet ? 72 : 36));
        var picture = place.Put<Picture>("Picture", one => one.CatchesTouches = false);
        picture.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 16 / 9f));
        picture.Object.Active = false;
        return picture;
    }

    /// <summary>A heading that leaves room for round buttons beside it.</summary>
    private static void PutHeading(SceneObject card, string term, int buttons)
    {
        var label = card.PutHeading("Heading", term);
        label.SmallestSize = 11;
        label.Rect.Fill(Inset + 4, 0, Inset + buttons * (Round + 12) + 4);
        (label.Rect.AnchorLow, label.Rect.Pivot) = (Vector2.UnitY, new(0.5f, 1));
        label.Rect.OffsetLow = new(Inset + 4, -Heading);
        label.Rect.OffsetHigh = new(-(Inset + buttons * (Round + 12) + 4), 0);
    }

    private static Button PutRound(SceneObject card, string name, string icon, int place)
    {
        var button = card.PutRoundButton(name, icon, ButtonLook.Second);
        button.Rect.Pin(Vector2.One, new(-Inset - place * (Round + (Device.IsTablet ? 16 : 8)), -(Heading - Round) / 2 + 2), new(Round));
        button.Content!.FindBelow<LineIcon>()!.Size = Round * 0.57f;
        button.WidenTouch(new(Round));
        button.Object.Add<ButtonAudio>();
        return button;
    }

    /// <summary>A column that takes the given part of the page's width.</summary>
    private static SceneObject Put(SceneObject page, string name, float part)
    {
        var column = new SceneObject(name, page);
        column.Add<SizeHints>(hints => (hints.Width, hints.FlexibleWidth) = (0, part));
        return column;
    }
}
