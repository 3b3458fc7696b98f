using App.UI.Buttons;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.Navigation.Screens.Community;

[Template("Screens/Community", Label = NavigationView.ScreenTemplateLabel)]
internal static class CommunityTemplate
{
    internal static NavigationScreenCommunity Make()
    {
        var root = ScreenBuilding.New("Community", "");
        var edge = ScreenBuilding.Edge;
        var page = new SceneObject("Page", root);
        page.Rect.Fill(edge, ScreenBuilding.AboveBars, edge, edge);
        page.Add<Row>(row => (row.Spacing, row.StretchesHeight) = (Device.IsTablet ? 16 : 12, true));

        var first = Put(page, "Ideas", 352);
        first.Add<Column>(column => (column.Spacing, column.StretchesWidth) = (Device.IsTablet ? 16 : 12, true));
        first.PutPictureCard("WeeklyChallenge", "bridge", 352 / 272f, AspectKind.Around, "MOSK_UI/Weekly Challenge").Add<SizeHints>(hints => hints.FlexibleHeight = 356);
        var video = PutVideo(first);

        var own = Put(page, "OwnCreations", 328).PutPictureCard("Card", "own-creations", 288 / 364f, AspectKind.Inside, "MOSK_UI/My Creations");
        own.Rect.Fill();
        var photo = own.Child("Frame")!.Put<Picture>("Photo", picture => picture.CatchesTouches = false);
        photo.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 16 / 9f));
        photo.Object.Active = false;

        var newest = Put(page, "Posts", 520);
        newest.Add<Shape>(shape => (shape.Corners, shape.Shadow) = (Device.IsTablet ? 24 : 16, 4));
        var (inset, heading) = Device.IsTablet ? (20, 92) : (8, 40);
        newest.PutHeading("Heading", "MOSK_UI/New Posts").Rect.Pin(new(0, 1), new(inset + 4, 0), new(300, heading));
        var grid = new SceneObject("Grid", newest);
        grid.Rect.Fill(inset, inset, inset, heading);
        grid.Add<Column>(column => (column.Spacing, column.StretchesWidth, column.StretchesHeight) = (inset - 2, true, true));
        var posts = new List<RemoteUserCreationButton>();
        for (var line = 0; line < (Device.IsTablet ? 3 : 2); line++)
        {
            var row = new SceneObject("Row", grid);
            row.Add<Row>(one => (one.Spacing, one.StretchesWidth, one.StretchesHeight) = (inset - 4, true, true));
            for (var place = 0; place < 2; place++) posts.Add(RemoteUserCreationButton.Put(row, $"Post {posts.Count + 1}"));
        }

        return root.Add<NavigationScreenCommunity>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.Community, "community");
            screen.NavigationBarType = [UiNavigationBarType.MainNavigationBar, UiNavigationBarType.TovanBar, UiNavigationBarType.InvisiblePlayPortal];
            screen.DefaultTransitionInType = TransitionConfigType.SceneFadeIn;
            (screen.Posts, screen.IntroVideoButton, screen.NewestCreation) = (posts, video, photo);
        });
    }

    private static Button PutVideo(SceneObject column)
    {
        var frame = column.PutFrame("Friends", "friends", 352 / 232f, AspectKind.Around, Device.IsTablet ? 24 : 16);
        frame.Add<SizeHints>(hints => hints.FlexibleHeight = 232);
        var side = Device.IsTablet ? 56 : 36;
        var mark = frame.Put<Shape>("Play", shape => (shape.Corners, shape.CatchesTouches) = (Corners.Pill, false));
        mark.Rect.Pin(default, new(side * 0.35f), new(side));
        var icon = mark.Object.Put<LineIcon>("Icon", line => (line.Path, line.CatchesTouches, line.Tint) = (LineIcon.Play, false, Utility.ColorLibrary.Blue));
        icon.Rect.Fill(side / 4f, side / 4f, side / 4f, side / 4f);
        frame.Add<ButtonAudio>();
        return frame.Add<Button>();
    }

    /// <summary>A column of the page; it gets its part of the width.</summary>
    private static SceneObject Put(SceneObject page, string name, float part)
    {
        var column = new SceneObject(name, page);
        column.Add<SizeHints>(hints => (hints.Width, hints.FlexibleWidth) = (0, part));
        return column;
    }
}
