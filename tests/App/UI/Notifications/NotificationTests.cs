using App.Field.Scanning;
using App.Figures.Connecting;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Notifications;
using App.Utility.Texts;
using Engine;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.UI.Notifications;

public sealed class NotificationTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject canvas;

    public NotificationTests()
    {
        LocalizationManagerFacade.Use(new(["en_GB", "de_DE"]));
        Services.Open(new NotificationProviderInstaller());
        canvas = Canvas.New("Canvas").Object;
    }

    public void Dispose() => run.Dispose();

    private static NotificationProvider Provider => Services.Current!.Get<NotificationProvider>();
    private NotificationBehaviour Make(NotificationIdentifier identifier) =>
        Provider.GetNotificationTemplate(identifier).Copy<NotificationBehaviour>(canvas);

    [Fact]
    public void A_banner_leaves_the_title_of_the_page_in_front_free()
    {
        SceneObject back = Page(), front = Page();
        var banner = Make(NotificationIdentifier.FavoriteSaved);
        Assert.Equal(banner.End, Rest());
        var title = back.PutTitle("MOSK_UI/My Creations");
        Assert.Equal(banner.End, Rest()); // the other page covers it
        front.Active = false;
        Assert.Equal(banner.End - title.Rect.Height - 8, Rest());

        SceneObject Page()
        {
            var page = new SceneObject("Page", canvas);
            page.Add<Shape>();
            page.Rect.Fill();
            return page;
        }

        float Rest()
        {
            HandClock.Advance(HandClock.FrameTime);
            banner.Show();
            HandClock.Advance(1);
            var place = banner.Rect.Position2.Y;
            banner.HideInstantly();
            return place;
        }
    }

    [Fact]
    public void A_banner_stands_below_another_that_is_still_there()
    {
        var (search, saved) = (Make(NotificationIdentifier.AutoConnect), Make(NotificationIdentifier.FavoriteSaved));
        saved.Duration = 0;
        search.Show();
        HandClock.Advance(1);
        saved.Show();
        HandClock.Advance(1);
        Assert.Equal((search.End, search.End - search.Rect.Height - 8), (search.Rect.Position2.Y, saved.Rect.Position2.Y));
        search.Show(); // the search goes on
        HandClock.Advance(1);
        Assert.Equal((search.End, search.End - search.Rect.Height - 8), (search.Rect.Position2.Y, saved.Rect.Position2.Y));
        search.Hide();
        search.Show(); // the next search
        HandClock.Advance(1);
        Assert.Equal((search.End, search.End - search.Rect.Height - 8), (search.Rect.Position2.Y, saved.Rect.Position2.Y));
        search.Hide();
        saved.Show();
        HandClock.Advance(1);
        Assert.Equal(saved.End, saved.Rect.Position2.Y);
    }

    /// <summary>The banner about the network lies in front of all pages.</summary>
    [Theory]
    [InlineData(true, 1)]
    [InlineData(false, 1)]
    [InlineData(true, 0.7f)]
    [InlineData(false, 0.7f)]
    public void A_banner_of_a_page_and_the_one_about_the_network_stand_one_below_the_other(bool isPageFirst, float scale)
    {
        var page = new SceneObject("Page", canvas);
        page.Rect.Pivot = new(0.5f, 1);
        page.Rect.Fill();
        page.Rect.LocalScale = new(scale, scale, 1);
        var saved = Provider.GetNotificationTemplate(NotificationIdentifier.FavoriteSaved).Copy<NotificationBehaviour>(page);
        var notices = Canvas.New("Notices", order: 1).Object;
        Templates.Copy<NoInternetConnectionNotification>(notices);
        var lost = notices.AllBelow<NotificationBehaviour>(Inactive.Include).Single();
        saved.Duration = lost.Duration = 0;
        foreach (var isPage in (bool[])[isPageFirst, !isPageFirst])
        {
            if (isPage) saved.Show();
            else NavigationEventBus.OnNoInternetConnectionDetected.Publish();
            HandClock.Advance(1);
        }
        var (upper, lower) = isPageFirst ? (saved, lost) : (lost, saved);
        Assert.InRange(Edge(upper, 0) - Edge(lower, 1), 5, 9);

        // The lower or upper edge on the screen.
        static float Edge(NotificationBehaviour banner, int corner)
        {
            var corners = new System.Numerics.Vector3[4];
            banner.Rect.WorldCorners(corners);
            return corners[corner].Y;
        }
    }

    [Fact]
    public void A_banner_slides_in_and_closes_after_its_duration_or_on_a_tap()
    {
        var banner = Make(NotificationIdentifier.FavoriteSaved);
        Assert.Equal((false, banner.Start), (banner.Object.Active, banner.Rect.Position2.Y));
        banner.HideInstantly(); // no effect, because the banner is hidden already

        banner.Duration = 2;
        banner.Show();
        HandClock.Advance(0.3);
        Assert.Equal((true, banner.End), (banner.Object.Active, banner.Rect.Position2.Y));
        HandClock.Advance(1.9);
        Assert.True(banner.Object.Active);
        HandClock.Advance(0.4);
        Assert.Equal((false, banner.Start), (banner.Object.Active, banner.Rect.Position2.Y));

        banner.Duration = 0;
        banner.Show();
        HandClock.Advance(100);
        Assert.True(banner.Object.Active);
        Hand.Tap(banner.Rect);
        HandClock.Advance(0.1);
        var halfway = banner.Rect.Position2.Y;
        Assert.InRange(halfway, banner.End + 1, banner.Start - 1);
        banner.Show(); // continues from the current position
        Assert.Equal(halfway, banner.Rect.Position2.Y);
        HandClock.Advance(0.3);
        Assert.Equal((true, banner.End), (banner.Object.Active, banner.Rect.Position2.Y));

        banner.HideInstantly();
        Assert.Equal((false, banner.Start), (banner.Object.Active, banner.Rect.Position2.Y));
        banner.ShowInstantly();
        Assert.Equal((true, banner.End), (banner.Object.Active, banner.Rect.Position2.Y));

        var taps = 0;
        banner.SetOnClickBehaviour(() => taps++);
        Hand.Tap(banner.Rect);
        HandClock.Advance(1);
        Assert.Equal((1, true), (taps, banner.Object.Active));

        banner.HideInstantly();
        banner.Show(delay: 1);
        banner.Object.Destroy();
        HandClock.Advance(2); // the delayed call must not reach the destroyed banner
        Assert.False(banner.Exists());
    }

    [Fact]
    public void A_banner_fills_its_texts_with_the_given_terms_and_follows_the_language()
    {
        var banner = Make(NotificationIdentifier.DownloadFailed);
        banner.Show("MOSK_UI/Done", "MOSK_UI/Cancel", "MOSK_UI/Ok");
        string Texts() => string.Join(' ', banner.Object.AllBelow<Engine.Controls.Label>().Select(label => label.Text));
        HandClock.Advance(0.3);
        Assert.Equal("Done Cancel", Texts());
        var width = banner.Rect.Width;

        banner.Show("MOSK_UI/Done");
        LocalizationManagerFacade.ChangeLanguage(new("de", "DE"));
        Assert.Equal("Fertig", Texts());
        HandClock.Advance(0.1);
        Assert.NotEqual(width, banner.Rect.Width);
    }

    [Fact]
    public void A_lost_connection_is_shown_only_while_the_screen_is_active()
    {
        var home = Templates.Copy<NoInternetConnectionNotification>(canvas);
        var banner = home.Object.AllBelow<NotificationBehaviour>(Inactive.Include).Single();
        NavigationEventBus.OnNoInternetConnectionDetected.Publish();
        HandClock.Advance(5);
        Assert.True(banner.Object.Active);
        HandClock.Advance(1);
        Assert.False(banner.Object.Active);

        home.Object.Active = false;
        NavigationEventBus.OnNoInternetConnectionDetected.Publish();
        Assert.False(banner.Object.Active);
        home.Object.Active = true;
        home.Object.DestroyNow();
        NavigationEventBus.OnNoInternetConnectionDetected.Publish();
    }

    /// <summary>The banner about the network belongs to no page, and is still there on the next one.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_banner_that_still_stands_makes_way_for_the_next_page(bool hasStrip)
    {
        var home = Templates.Copy<NoInternetConnectionNotification>(canvas);
        var banner = home.Object.AllBelow<NotificationBehaviour>(Inactive.Include).Single();
        NavigationEventBus.OnNoInternetConnectionDetected.Publish();
        HandClock.Advance(1);
        var before = banner.Rect.Position2.Y;
        NavigationEventBus.OnScreenChanged.Publish(UiScreenType.FieldUi);
        HandClock.Advance(1);
        Assert.Equal(before, banner.Rect.Position2.Y);

        var page = new SceneObject("Page", canvas) { ChildIndex = 0 };
        page.Rect.Fill();
        var free = before;
        if (hasStrip)
        {
            var strip = page.Put<Shape>("Strip");
            strip.Rect.Pin(new(0.5f, 0), default, new(400, 100));
            strip.Object.Add<BannerStrip>();
            free = -canvas.Rect.Height + 100;
        }
        else free -= page.PutTitle("MOSK_UI/My Creations").Rect.Height;
        HandClock.Advance(HandClock.FrameTime);
        NavigationEventBus.OnScreenChanged.Publish(UiScreenType.DeviceRoster);
        HandClock.Advance(1);
        Assert.True(banner.Rect.Position2.Y <= free, $"{banner.Rect.Position2.Y}, not {free} or lower");

        page.Active = false; // its strip would lie over the photos of the next page
        HandClock.Advance(HandClock.FrameTime);
        NavigationEventBus.OnScreenChanged.Publish(UiScreenType.Community);
        HandClock.Advance(1);
        if (hasStrip) Assert.Equal(before, banner.Rect.Position2.Y);
        HandClock.Advance(2);
        Assert.False(banner.Object.Active, "It covers the buttons of a child who goes from page to page.");
    }

    /// <summary>The page itself shows that there is no network; what has become of a child's photo is told only once.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void News_keep_a_strip_that_has_room_for_one_banner(bool areFirst)
    {
        var strip = canvas.Put<Shape>("Strip");
        strip.Rect.Pin(new(0.5f, 0), default, new(400, 100));
        strip.Object.Add<BannerStrip>();
        BannerInFront[] banners = [Templates.Copy<News>(canvas), Templates.Copy<NoInternetConnectionNotification>(canvas)];
        HandClock.Advance(0.1);
        foreach (var isNews in (bool[])[areFirst, !areFirst])
        {
            if (isNews) NavigationEventBus.OnNews.Publish(NotificationIdentifier.ServiceUnavailable, []);
            else NavigationEventBus.OnNoInternetConnectionDetected.Publish();
            HandClock.Advance(0.5);
        }
        Assert.Equal([true, false], banners.Select(static one => one.Object.FindBelow<NotificationBehaviour>() is not null));
    }

    [Fact]
    public void Half_of_the_unfolding_takes_half_the_time()
    {
        var banner = Make(NotificationIdentifier.AutoConnect);
        var resizer = banner.Object.Get<NotificationResizer>()!;
        banner.ShowInstantly();
        resizer.ToggleSize();
        HandClock.Advance(0.4);
        Assert.Equal((1, -resizer.ExpandedHeightDifference),
            (resizer.ExpandedContent.LocalScale.X, resizer.NotificationBackground.OffsetLow.Y));

        resizer.ToggleSize();
        while (resizer.ExpandedContent.LocalScale.X > 0.5f) HandClock.Advance(HandClock.FrameTime);
        resizer.ToggleSize();
        HandClock.Advance(0.13); // the remaining unfolding takes about 0.15 s
        Assert.NotEqual(1, resizer.ExpandedContent.LocalScale.X);
        HandClock.Advance(0.06);
        Assert.Equal(1, resizer.ExpandedContent.LocalScale.X);

        // Unfolding overshoots a little; taps at that moment must not leave a wrong size.
        resizer.ToggleSize();
        HandClock.Advance(0.4);
        resizer.ToggleSize();
        while (resizer.ExpandedContent.LocalScale.X <= 1) HandClock.Advance(HandClock.FrameTime);
        resizer.ToggleSize();
        resizer.ToggleSize();
        HandClock.Advance(0.4);
        Assert.Equal(1, resizer.ExpandedContent.LocalScale.X);
    }

    [Fact]
    public void The_scanners_spinner_turns_until_it_is_stopped()
    {
        var scanner = Templates.Copy<ScanQrCodeNotification>(canvas);
        scanner.ShowScanning();
        scanner.ShowScanning();
        HandClock.Advance(1.3);
        Assert.Equal(1, scanner.Spinner.Filled);
        HandClock.Advance(0.4);
        Assert.Equal(0, scanner.Spinner.Filled); // the spinner begins its next turn
        scanner.ShowDone();
        HandClock.Advance(1.4);
        Assert.Equal((false, true, 1), (scanner.SpinnerHolder.Active, scanner.CheckmarkHolder.Active, scanner.CheckMark.Rect.LocalScale.X));
        scanner.Stop();
        scanner.ShowScanning();
        Assert.Equal((true, 1), (scanner.SpinnerHolder.Active, scanner.SpinnerMask.Rect.LocalScale.X));
    }
}
