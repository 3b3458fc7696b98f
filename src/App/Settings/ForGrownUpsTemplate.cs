using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;

namespace App.Settings;

/// <summary>Two columns of cards, and an overlay for reading texts.</summary>
[Template("Screens/SettingsForGrownUps", Label = NavigationView.ScreenTemplateLabel)]
internal static class ForGrownUpsTemplate
{
    private const string Person = "M24 8 A8 8 0 1 1 23.9 8 Z M9 41 V38 A11 11 0 0 1 20 27 H28 A11 11 0 0 1 39 38 V41",
        Nobody = "M24 7 A17 17 0 1 1 23.9 7 Z M12 12 L36 36", Question = "M16 17 A8 8 0 1 1 27 24.5 C25 25.8 24 27 24 30 M24 39 H24.1",
        Sheet = "M12 6 H28 L37 15 V39 A3 3 0 0 1 34 42 H14 A3 3 0 0 1 11 39 V9 A3 3 0 0 1 14 6 M19 22 H29 M19 31 H29",
        Cookie = "M24 6 A18 18 0 1 0 42 24 A8 8 0 0 1 33 16 A8 8 0 0 1 24 6 Z M17 20 H17.1 M19 32 H19.1 M30 29 H30.1",
        Shield = "M24 6 L39 11 V23 C39 32 33 38 24 42 C15 38 9 32 9 23 V11 Z M17 24 L22 29 L31 19",
        Share = "M24 30 V7 M15 15 L24 6 L33 15 "
            + "M14 22 H11 A3 3 0 0 0 8 25 V39 A3 3 0 0 0 11 42 H37 A3 3 0 0 0 40 39 V25 A3 3 0 0 0 37 22 H34",
        Picture = "M12 9 H36 A3 3 0 0 1 39 12 V36 A3 3 0 0 1 36 39 H12 A3 3 0 0 1 9 36 V12 A3 3 0 0 1 12 9 Z "
            + "M10 34 L19 24 L27 32 L32 27 L38 33 M29 17 H29.1",
        Numbers = "M9 41 V28 M19 41 V18 M29 41 V24 M39 41 V8", Information = "M24 22 V36 M24 12 H24.1";

    internal static NavigationScreenForGrownUps Make()
    {
        var root = ScreenBuilding.New("ForGrownUps", "");
        var top = Device.IsTablet ? 104 : 76; // below the back button
        var gap = Device.IsTablet ? 16 : 10;
        var width = Device.IsTablet ? 528 : 388;
        var view = root.PutScrollView("List");
        view.Rect.Fill(0, 0, 0, top - gap);
        var side = (int)(Device.Points.X - 2 * width - gap) / 2;
        view.Content!.Get<Column>()!.Padding = new(side, gap, side, 32);
        var columns = view.Content.Put<Row>("Columns", row =>
        {
            row.Spacing = gap;
            row.Align = Align.TopLeft;
            row.StretchesWidth = true;
        }).Object;
        var (left, right) = (PutColumn("Left"), PutColumn("Right"));

        var account = left.PutListCard("AccountCard");
        var profile = account.PutRow("Account", Person, "MOSK_SETTINGS/ZEKO ID", "MOSK_SETTINGS/Vessaro app not shared", ListRows.Outside);
        var blocked = account.PutRow("BlockedAccounts", Nobody, "MOSK_UI/Blocked accounts", end: ListRows.Inside);
        var photos = account.PutRow("SharedPhotos", Picture, "MOSK_SETTINGS/Shared photos", end: ListRows.Outside);
        var help = account.PutRow("Help", Question, "MOSK_SETTINGS/Help", end: ListRows.Outside);
        var icp = account.PutRow("Icp", Sheet, "MOSK_SETTINGS/ICP licence", end: ListRows.Outside);
        var revoke = account.PutRow("RevokeConsent", Shield, "MOSK_SETTINGS/Revoke consent", end: ListRows.Inside);

        var policies = left.PutListCard("Policies");
        string[] icons = [Sheet, Cookie, Shield, Share];
        var policyButtons = NavigationScreenForGrownUps.Policies.Select((policy, i) =>
            policies.PutRow($"Policy{i}", icons[i], policy.TitleKey, end: ListRows.Inside).Button).ToList();

        var experience = left.PutListCard("ExperienceCard").PutRow("Experience", Numbers, "MOSK_SETTINGS/Experience data",
            "MOSK_SETTINGS/Experience data text").LeaveRoom(Device.IsTablet ? 124 : 96);
        var toggle = experience.Line.PutToggle("ExperienceToggle");
        toggle.Rect.Pin(new(1, 0.5f), new(Device.IsTablet ? -20 : -12, 0), new(84, 48));
        toggle.OnColor = ColorLibrary.Green;
        if (!Device.IsTablet) toggle.Place.LocalScale = new(0.75f);

        var app = right.PutListCard("AppCard");
        var videos = app.PutRow("Videos", LineIcon.Play, "MOSK_SETTINGS/Training videos", "").LeaveRoom(ListRows.WordButton);
        var removeVideos = videos.Line.PutWordButton("Delete", ListRows.Bin, "MOSK_SETTINGS/Delete", ColorLibrary.DarkRed);
        var version = app.PutRow("Version", Information, "MOSK_SETTINGS/App version", "");
        var progress = app.PutRow("Progress", ListRows.Again, "MOSK_SETTINGS/All progress", "MOSK_SETTINGS/All progress text")
            .LeaveRoom(ListRows.WordButton);
        var reset = progress.Line.PutWordButton("Reset", ListRows.Bin, "MOSK_SETTINGS/Reset", ColorLibrary.DarkRed);

        root.PutTitle("MOSK_SETTINGS/For grown-ups");
        var (detail, detailTitle, page) = PutDetail(root, top);
        var back = root.PutBackButton();
        return root.Add<NavigationScreenForGrownUps>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.SettingsForGrownUps, "settings_grown_ups");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 3);
            screen.DefaultTransitionInType = TransitionConfigType.SlideInFromBottom;
            screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToBottom;
            (screen.BackButton, screen.ContentListRectTransform, screen.ExperienceDataToggle) = (back, right, toggle);
            (screen.OpenAccountButton, screen.BlockedAccountsButton, screen.HelpButton) = (profile.Button, blocked.Button, help.Button);
            screen.SharedPhotosButton = photos.Button;
            (screen.IcpButton, screen.RevokeConsentButton) = (icp.Button, revoke.Button);
            screen.RemoveVideosButton = removeVideos;
            screen.VideosInformationText = videos.Subtitle!;
            screen.AppVersionLabel = version.Subtitle!;
            screen.ResetProgressButton = reset;
            screen.PolicyButtons = policyButtons;
            screen.DetailView = detail.Add<UiGroup>();
            screen.DetailTitle = detailTitle;
            screen.ScrollRect = page;
            screen.PolicyDetailElement = page.Get<PolicyDetailElement>()!;
        });

        SceneObject PutColumn(string name) => columns.Put<Column>(name, column =>
        {
            column.Spacing = gap;
            column.StretchesWidth = true;
        }).Object;
    }

    private static (SceneObject View, Localize Title, ScrollView Page) PutDetail(SceneObject root, float top)
    {
        var detail = root.Put<Shape>("Detail", shape => shape.Tint = ColorLibrary.PaleBlue).Object;
        detail.Rect.Fill();
        var title = detail.PutTitle("MOSK_SETTINGS/Terms of use");
        var card = detail.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (Device.IsTablet ? 24 : 16, 4));
        var (side, inset) = Device.IsTablet ? (104, 32) : (76, 16);
        card.Rect.Fill(side, ScreenBuilding.Edge, side, top);
        var page = card.Object.PutScrollView("Text");
        page.Rect.Fill(inset, 8, inset, 8);
        page.Content!.Get<Column>()!.Padding = Padding.Sides(0, inset - 8);
        PolicyDetailElement.Put(page, Device.IsTablet ? 20 : 15, ColorLibrary.White);
        detail.Active = false;
        return (detail, title.Get<Localize>()!, page);
    }
}
