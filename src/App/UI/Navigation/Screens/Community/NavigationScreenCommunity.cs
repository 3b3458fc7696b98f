using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.Navigation.Screens.Community;

/// <summary>What others have built, and what the child has.</summary>
public sealed class NavigationScreenCommunity : NavigationScreenBase;

[Template("Screens/Community", Label = NavigationView.ScreenTemplateLabel)]
internal static class CommunityTemplate
{
    private static readonly string[] posts = ["boat", "flowers", "maze", "igloo", "tree-house", "pyramid"];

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
        first.PutFrame("Friends", "friends", 352 / 232f, AspectKind.Around, Device.IsTablet ? 24 : 16).Add<SizeHints>(hints => hints.FlexibleHeight = 232);

        Put(page, "OwnCreations", 328).PutPictureCard("Card", "own-creations", 288 / 364f, AspectKind.Inside, "MOSK_UI/My Creations").Rect.Fill();

        var newest = Put(page, "Posts", 520);
        newest.Add<Shape>(shape => (shape.Corners, shape.Shadow) = (Device.IsTablet ? 24 : 16, 4));
        var (inset, heading) = Device.IsTablet ? (20, 92) : (8, 40);
        var title = newest.PutHeading("Heading", "MOSK_UI/New Posts");
        title.Rect.Pin(new(0, 1), new(inset + 4, 0), new(300, heading));
        var grid = new SceneObject("Grid", newest);
        grid.Rect.Fill(inset, inset, inset, heading);
        grid.Add<Column>(column => (column.Spacing, column.StretchesWidth, column.StretchesHeight) = (inset - 2, true, true));
        foreach (var pair in posts.Take(Device.IsTablet ? 6 : 4).Chunk(2))
        {
            var row = new SceneObject("Row", grid);
            row.Add<Row>(line => (line.Spacing, line.StretchesWidth, line.StretchesHeight) = (inset - 4, true, true));
            foreach (var post in pair) row.PutFrame(post, post, 232 / 154f, AspectKind.Around, Device.IsTablet ? 16 : 8);
        }

        return root.Add<NavigationScreenCommunity>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.Community, "community");
            screen.NavigationBarType = [UiNavigationBarType.MainNavigationBar, UiNavigationBarType.TovanBar, UiNavigationBarType.InvisiblePlayPortal];
            screen.DefaultTransitionInType = TransitionConfigType.SceneFadeIn;
        });
    }

    /// <summary>A column of the page; it gets its part of the width.</summary>
    private static SceneObject Put(SceneObject page, string name, float part)
    {
        var column = new SceneObject(name, page);
        column.Add<SizeHints>(hints => (hints.Width, hints.FlexibleWidth) = (0, part));
        return column;
    }
}
