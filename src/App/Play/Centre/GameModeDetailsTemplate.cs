using App.Figures.Connecting;
using App.UI.Buttons;
using App.UI.Decorations;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Notifications;
using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;

namespace App.Play.Centre;

[Template("Screens/GameModeDetails", Label = NavigationView.ScreenTemplateLabel)]
internal static class GameModeDetailsTemplate
{
    /// <summary>Width of the panel; the picture fills the rest of the screen.</summary>
    private static float PanelWidth => Device.IsTablet ? 648 : 460;
    private static int Inset => Device.IsTablet ? 32 : 20;
    private static int Corner => Device.IsTablet ? 32 : 24;

    internal static NavigationScreenGameModeDetails Make()
    {
        var root = ScreenBuilding.New("GameModeDetails", "");
        var (edge, picture) = (ScreenBuilding.Edge, Device.Points.X - PanelWidth - ScreenBuilding.Edge);
        var ground = root.Put<Shape>("Background");
        ground.Rect.Fill();
        var swirl = root.PutSwirl(new(picture / 2 / Device.Points.X, 0.5f), Device.Points.X * 1.72f);
        var (top, bottom) = (PutGradient(root, "TopGradient", 0.7f, 1), PutGradient(root, "BottomGradient", 0, 0.4f));
        // The land of the mode's picture goes on behind the panel, around whose lower corners it is seen.
        var land = PutGradient(root, "Land", 0, 0);
        // It overlaps the gradient a little: where they only met, the swirl would shine through between them as a line.
        (land.Rect.OffsetHigh, bottom.Rect.OffsetLow) = (new(0, edge + Corner + 1), new(0, edge + Corner));
        var stage = new SceneObject("Stage", root);
        stage.Rect.Fill(0, 0, PanelWidth + edge);
        var icon = stage.PutModePicture();

        var panel = root.Put<Shape>("Panel", shape =>
        {
            shape.Corners = Corner;
            shape.Shadow = 8;
            shape.ShadowColor = ColorLibrary.Night.WithOpacity(0.3f);
        });
        panel.Rect.Fill(picture, edge, edge, edge);
        var view = panel.Object.PutScrollView("View");
        view.Rect.Fill(Inset, 8, Inset, 8);
        view.Object.Add<GameModeDetailsSize>();
        var page = view.Content!;
        (page.Get<Column>()!.Padding, page.Get<Column>()!.Spacing) = (new(0, Inset - 8, 0, Inset - 8), Device.IsTablet ? 8 : 4);

        var title = PutLines(page, "Title", Device.IsTablet ? 40 : 26, 700);
        var description = PutLines(page, "Description", Device.IsTablet ? 20 : 15, 500);
        var buttons = new SceneObject("Buttons", page);
        buttons.Add<Column>(column =>
        {
            column.Padding = new(0, Device.IsTablet ? 12 : 6, 0, Device.IsTablet ? 30 : 18);
            column.StretchesWidth = true;
        });
        var play = PutButton(buttons, "Play", ButtonLook.Main, LineIcon.Play);
        play.Object.Get<ButtonAudio>()!.Type = ButtonAudio.AudioType.StartGameModeButton;
        var end = PutButton(buttons, "End Game Mode", ButtonLook.Second, LineIcon.Cross);
        page.Put<Shape>("Line", shape => shape.Tint = ColorLibrary.Silver).Object.Add<SizeHints>(hints => hints.Height = 2);
        new SceneObject("Space", page).Add<SizeHints>(hints => hints.Height = Device.IsTablet ? 8 : 2);
        var lowerTitle = PutLines(page, "LowerTitle", Device.IsTablet ? 28 : 20, 700);
        var lowerDescription = PutLines(page, "LowerDescription", Device.IsTablet ? 20 : 15, 500);
        var media = new SceneObject("Media", page);
        media.Add<Row>(row => (row.Padding, row.Spacing) = (new(0, Device.IsTablet ? 16 : 8, 0, 6), Device.IsTablet ? 16 : 10));

        var close = root.PutBackButton();
        close.Content!.AllBelow<LineIcon>(Inactive.Include).First().Path = LineIcon.Cross;
        return root.Add<NavigationScreenGameModeDetails>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.GameModeDetails, "game_mode_details");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 1);
            screen.DefaultTransitionInType = TransitionConfigType.GameModeDetailsIn;
            screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToRight;
            screen.NavigationBarType = [UiNavigationBarType.InvisiblePlayPortal];
            (screen.ActivateAndPlayButton, screen.EndGameModeButton, screen.CloseButton) = (play, end, close);
            screen.Background = ground;
            screen.Swirl = swirl;
            screen.TopGradient = top;
            (screen.BottomGradient, screen.Land) = (bottom, land);
            screen.ActiveModeIcon = icon;
            screen.AutoConnectManager = PutNotice(root, picture);
            screen.NotificationPlace = screen.AutoConnectManager.Object;
            screen.Title = title;
            screen.Description = description;
            screen.LowerTitle = lowerTitle;
            screen.LowerDescription = lowerDescription;
            screen.MediaParent = media;
        });
    }

    /// <summary>Banners appear beside the close button, where they cover no text.</summary>
    private static AutoConnectManager PutNotice(SceneObject root, float picture)
    {
        var (from, scale) = Device.IsTablet ? (88, 1f) : (64, NotificationBanner.SmallestScale);
        var place = new SceneObject("Notice", root);
        place.Rect.Pin(new(0, 1), new(from, 0), new((picture - from) / scale, 160));
        place.Rect.LocalScale = new(scale, scale, 1);
        return place.Add<AutoConnectManager>();
    }

    private static Shape PutGradient(SceneObject root, string name, float from, float to)
    {
        var shape = root.Put<Shape>(name, made => made.CatchesTouches = false);
        shape.Rect.Fill();
        (shape.Rect.AnchorLow, shape.Rect.AnchorHigh) = (new(0, from), new(1, to));
        return shape;
    }

    private static Localize PutLines(SceneObject page, string name, float size, int weight)
    {
        var label = page.PutText(name, "", size, weight);
        label.Tint = ColorLibrary.AlmostBlack;
        return label.Get<Localize>()!;
    }

    private static Button PutButton(SceneObject parent, string name, ButtonLook look, string icon)
    {
        var button = parent.PutButton(name.Replace(" ", "", StringComparison.Ordinal), name, look, icon);
        button.Content!.AllBelow<Label>(Inactive.Include).First().Object.Add<Localize>(text => text.Term = "MOSK_PLAYCHALLENGES/" + name);
        button.Object.Add<ButtonAudio>();
        return button;
    }
}
