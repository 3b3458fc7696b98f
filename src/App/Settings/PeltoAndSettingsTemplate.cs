using System.Numerics;
using App.Settings.Account;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.UI.Tweeners;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace App.Settings;

[Template("Screens/PeltoAndSettings", Label = NavigationView.ScreenTemplateLabel)]
internal static class PeltoAndSettingsTemplate
{
    private const int Seats = 2;

    private const string Globe = "M42 24 A18 18 0 1 1 41.9 23 M24 6 C13 16 13 32 24 42 C35 32 35 16 24 6 Z M6 24 H42",
        QuestionMark = "M15 17 A9 9 0 1 1 27.5 25.3 C25 26.4 24 28 24 31 M24 40 V40.1",
        Family = "M24 13 A7 7 0 1 1 23.9 12 M6 41 V35 C6 29 10 26 17 26 C21 26 24 27 26 29 M40 27 A5 5 0 1 1 39.9 26 "
            + "M27 41 V39 C27 36 30 35 35 35 C40 35 42 36 42 39 V41",
        Cloud = "M14 39 A9 9 0 0 1 13 21 A12 12 0 0 1 36 19 A10 10 0 0 1 34 39 Z", Again = "M11 9 V19 H21 M11.5 18.5 A16 16 0 1 1 8.5 28";

    // From left to right: the back button, the figures' panels, and the settings.
    private static readonly Layout tablet = new(Left: 104, Seat: 392, Gap: 16, Account: 236, Corner: 24, Inset: 20, Circle: 64,
        Heading: 22, Small: 18),
        phone = new(Left: 72, Seat: 236, Gap: 12, Account: 124, Corner: 16, Inset: 12, Circle: 40, Heading: 16, Small: 13);

    private static float AgainButton => Device.IsTablet ? 44 : 32;
    private static Layout At => Device.IsTablet ? tablet : phone;

    private readonly record struct Layout(float Left, float Seat, float Gap, float Account, float Corner, float Inset, float Circle,
        float Heading, float Small);

    internal static NavigationScreenPeltoAndSettings Make()
    {
        var at = At;
        var root = ScreenBuilding.New("PeltoAndSettings", "");
        var back = root.PutBackButton();
        var (edge, high) = (ScreenBuilding.Edge, Device.Points.Y - 2 * ScreenBuilding.Edge);
        var seats = Enumerable.Range(0, Seats).Select(place =>
        {
            var panel = PeltoPanelBuilding.Put(root, "Seat" + (place + 1), new(at.Seat, high), place == 0 ? "pelto" : "varno");
            panel.Rect.Pin(new(0, 1), new(at.Left + place * (at.Seat + at.Gap), -edge), new(at.Seat, high));
            return panel;
        }).ToArray();

        var left = at.Left + Seats * (at.Seat + at.Gap);
        var width = Device.Points.X - edge - left;
        var account = PutAccount(root, new(width, at.Account));
        account.Rect.Pin(new(0, 1), new(left, -edge), new(width, at.Account));
        // Leaves room for the lips of the buttons.
        var each = (high - at.Account - 3 * (at.Gap + Button.Lip)) / 3 + Button.Lip / 3;
        PutSetting("Language", "MOSK_SETTINGS/Language", Globe, 0).Add<LanguagePanel>(panel => panel._languageLabel = PutRegion(panel));
        PutSetting("Help", "MOSK_SETTINGS/Help", QuestionMark, 1).Add<HelpPanel>(panel => panel._helpButton = panel.Get<Button>()!);
        PutSetting("ForGrownUps", "MOSK_SETTINGS/For Grown Ups", Family, 2)
            .Add<ForGrownUpsPanel>(panel => panel.button = panel.Get<Button>()!);

        return root.Add<NavigationScreenPeltoAndSettings>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.PeltoAndSettings, "settings");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 1);
            screen.DefaultTransitionInType = TransitionConfigType.PeltoMenuOverviewIn;
            screen.DefaultTransitionOutType = TransitionConfigType.PeltoMenuOverviewOut;
            screen.NavigationBarType = [UiNavigationBarType.InvisiblePlayPortal];
            (screen.backButton, screen.peltoPanels) = (back, seats);
        });

        SceneObject PutSetting(string name, string term, string icon, int place)
        {
            var card = PutCard(root, name, ColorLibrary.WhiteLip);
            var top = edge + at.Account + at.Gap + place * (each + at.Gap + Button.Lip);
            card.Rect.Pin(new(0, 1), new(left, -top), new(width, each));
            var content = new SceneObject("Content", card.Object);
            content.Rect.Fill();
            var circle = content.Put<Shape>("Circle", shape =>
            {
                shape.Corners = Corners.Pill;
                shape.Tint = ColorLibrary.PaleBlue;
                shape.CatchesTouches = false;
            });
            circle.Rect.Pin(new(0, 0.5f), new(at.Inset, 0), new(at.Circle));
            circle.Object.Put<LineIcon>("Icon", line =>
            {
                line.Path = icon;
                line.Tint = ColorLibrary.DarkBlue;
                line.CatchesTouches = false;
            }).Rect.Pin(new(0.5f), default, new(at.Circle * 0.62f));
            var text = content.PutText("Text", term, at.Heading, 700);
            (text.SmallestSize, text.Stand) = (at.Small, TextStand.Middle);
            text.Rect.Fill(2 * at.Inset + at.Circle - 4, 8, at.Inset, 8);
            card.Object.Add<Button>(button => (button.Face, button.Content) = (card, content));
            card.Object.Add<ButtonAudio>();
            return card.Object;
        }

        Label PutRegion(Component panel)
        {
            var content = panel.Object.Child("Content")!;
            content.Child("Text")!.Rect.OffsetLow += new Vector2(0, at.Small * 1.2f);
            var region = content.PutLabel("Region", "", at.Small);
            region.Rect.Fill(2 * at.Inset + at.Circle - 4, 0, at.Inset, at.Heading * 1.2f);
            return region;
        }
    }

    private static Shape PutCard(SceneObject root, string name, Color? lip = null) => root.Put<Shape>(name, shape =>
    {
        shape.Corners = At.Corner;
        if (lip is { } color) (shape.Lip, shape.LipColor) = (Button.Lip, color);
        else shape.Shadow = 4;
    });

    /// <summary>Signed in: picture, name and result of the last sync. Otherwise: the advantages of an account.</summary>
    private static SceneObject PutAccount(SceneObject root, Vector2 size)
    {
        var at = At;
        var card = PutCard(root, "Account").Object;
        var buttonHeight = Device.IsTablet ? Button.Height : 38;
        var (inView, outView) = (PutView(card, "LoggedIn"), PutView(card, "LoggedOut"));

        var portrait = inView.Put<Shape>("Portrait", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.PaleBlue));
        portrait.Rect.Pin(new(0, 1), new(at.Inset, -at.Inset), new(at.Circle));
        portrait.Object.Add<Mask>();
        var image = portrait.Object.Put<Picture>("Image");
        image.Rect.Fill();
        var name = inView.PutLabel("Name", "", at.Heading, 700);
        (name.Wraps, name.EndsInDots, name.SmallestSize, name.Stand) = (false, true, at.Small * 0.8f, TextStand.Capitals);
        name.Rect.Pin(new(0, 1), new(2 * at.Inset + at.Circle - 4, -at.Inset),
            new(size.X - 3 * at.Inset - at.Circle, Device.IsTablet ? at.Circle : at.Circle / 2));

        var (saved, savedText) = PutSync("SyncSucceeded", "", Cloud + " M18 28 L23 33 L31 24", ColorLibrary.DarkGreen);
        var (failed, _) = PutSync("SyncFailed", "MOSK_SETTINGS/Sync Failed", Cloud + " M20 25 L28 33 M28 25 L20 33", ColorLibrary.DarkRed);
        var (syncing, _) = PutSync("Syncing", "MOSK_SETTINGS/Syncing", Cloud, ColorLibrary.Blue);
        var again = failed.PutRoundButton("TryAgain", Again, ButtonLook.Second); // the card is as white as the usual face
        again.Rect.Pin(new(1, 0.5f), default, new(AgainButton));
        again.Content!.Get<Row>()!.Padding = Device.IsTablet ? 10 : 7;
        again.WidenTouch(again.Rect.ExtraSize);
        again.Object.Add<ButtonAudio>();

        var logout = PutWide(inView, "LogOut", "MOSK_UI/Logout");
        var info = outView.PutText("Info", "MOSK_UI/Login Prompt", at.Heading * 0.9f, 700);
        info.SmallestSize = 11;
        info.Rect.Fill(at.Inset, at.Inset + buttonHeight + 12, at.Inset, at.Inset / 2);
        var login = PutWide(outView, "LogIn", "MOSK_UI/Login");
        card.Add<AccountPanel>(panel =>
        {
            panel.loggedInView = inView;
            panel.loggedOutView = outView;
            panel.accountImage = image;
            panel.accountName = name;
            panel.syncSucceededView = saved;
            panel.syncFailedView = failed;
            panel.syncingView = syncing;
            panel.timestampText = savedText;
            panel.contentChange = card.Add<ContentChange>();
            (panel.loginButton, panel.logoutButton, panel.tryAgainButton) = (login, logout, again);
        });
        return card;

        static SceneObject PutView(SceneObject card, string label)
        {
            var view = new SceneObject(label, card);
            view.Rect.Fill();
            return view;
        }

        (SceneObject, Label) PutSync(string label, string term, string icon, Color color)
        {
            var line = new SceneObject(label, inView) { Active = false };
            // On phones the line is beside the portrait.
            var (from, height) = Device.IsTablet ? (at.Inset, 40) : (2 * at.Inset + at.Circle - 4, at.Circle / 2);
            line.Rect.Pin(new(0, 1), new(from, Device.IsTablet ? -98 : -at.Inset - at.Circle / 2), new(size.X - from - at.Inset, height));
            var sign = line;
            if (!Device.IsTablet)
            {
                // On the portrait's rim, it leaves the width beside it to the text.
                var rim = line.Put<Shape>("Rim", static shape => shape.Corners = Corners.Pill);
                rim.Rect.Pin(new(0, 0.5f), new(-28, 2), new(24));
                sign = rim.Object;
            }
            var drawn = sign.Put<LineIcon>("Icon", drawn =>
            {
                drawn.Path = icon;
                drawn.Tint = color;
            });
            if (Device.IsTablet) drawn.Rect.Pin(new(0, 0.5f), default, new(at.Small * 1.8f));
            else drawn.Rect.Fill(2);
            var text = term is "" ? line.PutLabel("Text", "", at.Small) : line.PutText("Text", term, at.Small);
            (text.Wraps, text.SmallestSize, text.Stand) = (false, 10, TextStand.Capitals);
            text.Rect.Fill(Device.IsTablet ? at.Small * 2.2f : 0, 0, label == "SyncFailed" ? AgainButton + 4 : 0);
            return (line, text);
        }

        Button PutWide(SceneObject view, string label, string term)
        {
            var button = view.PutTextButton(label, term, ButtonLook.Second);
            button.Rect.Pin(new(0.5f, 0), new(0, at.Inset + 2), new(size.X - 2 * at.Inset, buttonHeight));
            button.WidenTouch(button.Rect.ExtraSize);
            if (!Device.IsTablet) button.Label().Size = 18;
            return button;
        }
    }
}
