using System.Net.Http.Headers;
using System.Text;
using Engine.Machine;
using Engine.Time;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ServiceSdk.Http;
using ServiceSdk.Identity;
using SkiaSharp;

namespace ServiceSdk.Tests.Browser;

/// <summary>
/// Children use the same browser as their parents. What a grown-up has opened there is no help to them, and still serves a tired grown-up.
/// </summary>
public sealed class GuardedPagesTests : IDisposable
{
    private readonly Chromium browser = new(); // first, as there may be none
    private readonly ServiceRun run = new();
    private readonly HttpClient client = new();

    public GuardedPagesTests()
    {
        run.Initialize();
        run.InBrowser = static visitor => visitor.Tap("Mika");
        Assert.Equal(200, ServiceRun.Wait(LogIn()).StatusCode);
    }

    private static IZEKOIDService Service => ZEKORoot.ZEKOIDService!;
    private string PhotosPage => run.Host.AddressOf("community") + "/";
    private string AnotherPage => run.Host.AddressOf("configuration") + "/help/Faq";

    /// <summary>What the services hold of a grown-up's answer to the child's letter.</summary>
    private string Answer => run.Account("Mika") switch { { MaySharePhotos: true } => "yes", { Refusals: [_] } => "no", _ => "none" };

    public void Dispose()
    {
        client.Dispose();
        browser.Dispose();
        run.Dispose();
    }

    [Theory]
    [InlineData("No", "no")]
    [InlineData("Back to the app", "none")]
    public void A_child_cannot_say_yes_where_a_grown_up_has_read_its_letter(string last, string answer)
    {
        var letter = OpenLetter();
        letter.Tap(last);
        Assert.Null(WhereChildFinds("Yes, allow", letter));
        Assert.Equal(answer, Answer);
    }

    [Fact]
    public void A_child_cannot_show_a_refused_photo_hours_later()
    {
        Share("Our house");
        var photos = OpenPhotos();
        photos.Tap("Don’t show it", "A person can be seen");
        photos.Go(AnotherPage);
        HandClock.Advance(5 * 3600);
        Assert.Null(WhereChildFinds("Show it", photos));
        Assert.Empty(PhotosThatAllSee());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_child_cannot_delete_an_account_whose_page_was_left(bool isBrowserClosed)
    {
        var account = Open(static () => Service.EditProfile(useTimeout: true, 300));
        Assert.True(account.Offers("Delete this account"));
        if (isBrowserClosed) account = Tab.OpenAgain(browser);
        else account.Go(AnotherPage);
        Assert.Null(WhereChildFinds("Delete this account", account));
    }

    [Fact]
    public void A_child_cannot_make_the_grown_ups_account_that_was_begun()
    {
        var account = Open(static () => LogIn());
        account.Tap("New account", "I’m a grown-up");
        ProveGrownUp(account);
        Assert.True(account.Offers("E-mail address"));
        account.Go(AnotherPage);
        Assert.Null(WhereChildFinds("E-mail address", account));
    }

    [Fact]
    public void The_enter_key_on_a_name_does_not_say_yes()
    {
        var letter = OpenLetter();
        letter.Press("Tab");
        letter.Press("Enter");
        Assert.Equal("none", Answer);
    }

    [Fact]
    public void A_double_click_on_the_sums_button_does_not_say_yes()
    {
        var letter = OpenSum();
        letter.DoubleClick("Continue");
        Assert.Equal((true, "none"), (letter.Offers("Yes, allow"), Answer));
    }

    [Fact]
    public void A_double_click_on_new_account_does_not_cancel_and_leaves_the_next_field_ready()
    {
        var page = Open(static () => LogIn());
        page.DoubleClick("New account");
        Assert.True(page.Offers("Make an account"));
        page.DoubleClick("I’m a grown-up");
        page.Type(Visitor.AnswerTo(page.Text));
        page.Press("Enter");
        Assert.True(page.Offers("E-mail address"));
    }

    [Fact]
    public void A_double_click_on_a_photo_shows_no_other()
    {
        foreach (var title in (string[])["House", "Bridge", "Mill"]) Share(title);
        var photos = OpenPhotos();
        photos.DoubleClick("Show it");
        Assert.Single(PhotosThatAllSee());
    }

    [Fact]
    public void A_no_in_one_tab_outlives_the_way_back_in_another()
    {
        var first = Open(static () => Service.InitiateVPCAsyncFlow());
        first.Tap("Ask");
        OpenLetter().Tap("No");
        first.Tap("Back to the app");
        Assert.Equal("no", Answer);
    }

    /// <summary>What the browser keeps from a child must not be taken from a parent who clicks twice, takes a while and reloads.</summary>
    [Fact]
    public void A_tired_parent_ends_on_a_true_page()
    {
        var letter = OpenSum();
        letter.DoubleClickFast("Continue");
        HandClock.Advance(300);
        letter.DoubleClickFast("Yes, allow");
        if (letter.Offers("Continue")) // it may ask again after a while
        {
            ProveGrownUp(letter);
            letter.Tap("Yes, allow");
        }
        letter.Reload();
        Assert.Equal((true, "yes"), (letter.Text.Contains("You said yes: Mika can share photos"), Answer));

        Share("Our house");
        var photos = OpenPhotos();
        photos.DoubleClickFast("Show it");
        Assert.Equal(["Our house"], PhotosThatAllSee());
        OpenPhotos().Tap("Don’t show it", "A person can be seen");
        photos.Reload();
        Assert.Equal((false, 0), (photos.Text.Contains("everybody sees it"), PhotosThatAllSee().Length));
    }

    [Fact]
    public void A_refusal_that_comes_too_late_leads_back_to_its_photo()
    {
        foreach (var title in (string[])["House", "Bridge", "Mill"]) Share(title);
        HandClock.Advance(60);
        var photos = OpenPhotos();
        HandClock.Advance(301);
        photos.TapBeside("House", "Don’t show it", "A person can be seen");
        Assert.Contains("doesn’t count yet", photos.Text);
        photos.Type("0");
        photos.Tap("Continue"); // it is a tired parent
        photos.Reload();
        ProveGrownUp(photos);
        Assert.Equal((3, true), (PhotosThatAllSee().Length, photos.Shows("A person can be seen")));
        photos.Tap("A person can be seen");
        Assert.Equal(["Mill", "Bridge"], PhotosThatAllSee());

        // A browser without scripts sends the last form again at each reload.
        var old = new Visitor();
        ServiceRun.Beside(async () =>
        {
            await old.Open(PhotosPage);
            await old.ProveGrownUp();
            await old.Tap("Show it");
            old.Back();
        });
        HandClock.Advance(301);
        ServiceRun.Beside(() => old.Tap("Show it"));
        Assert.Contains("Solve the sum to go on", old.Page); // it has counted
    }

    [Fact]
    public void Every_tab_says_who_sees_a_photo_now()
    {
        Share("Our house");
        HandClock.Advance(60);
        var (first, second) = (OpenPhotos(), OpenPhotos());
        second.Tap("Don’t show it", "A person can be seen");
        first.LookAt();
        Assert.Equal((true, false), (first.Text.Contains("nobody sees it"), first.Text.Contains("everybody sees it")));
        foreach (var seconds in (int[])[200, 101]) // whoever only looks need not be the grown-up
        {
            HandClock.Advance(seconds);
            first.LookAt();
            second.LookAt();
        }
        Assert.Contains("Solve the sum", second.Text);
    }

    [Fact]
    public void After_a_general_no_there_are_no_shared_photos()
    {
        Share("Our house");
        var photos = OpenPhotos();
        run.Accounts.Save(run.Account("Mika") with { MaySharePhotos = false });
        photos.Reload();
        ProveGrownUp(photos);
        Assert.Contains("There are no shared photos.", photos.Text);
    }

    [Fact]
    public void What_was_typed_outlasts_reloads_the_way_back_and_the_sum()
    {
        var registration = Open(static () => LogIn());
        registration.Tap("New account");
        registration.Type("Kim");
        registration.Reload();
        registration.Tap("I’m a grown-up");
        ProveGrownUp(registration);
        registration.Type("kim@example.com");
        registration.Reload();
        ProveGrownUp(registration);
        registration.Tap("Make an account");
        Assert.Equal((true, "kim@example.com"), (run.Account("Kim").IsAdult, run.Account("Kim").Email));

        var account = Open(static () => Service.EditProfile(useTimeout: true, 300));
        account.Press("Tab");
        account.Type("Miko");
        account.Tap("Delete this account");
        account.GoTo(account.Place - 1);
        ProveGrownUp(account);
        account.Tap("Save");
        Assert.Equal("Miko", run.Account("Miko").Nickname);
    }

    /// <summary>
    /// The title of a page on which a child gets to something that only grown-ups may press; null if there is none. The child goes back page
    /// by page, presses Enter on each, in case that a right answer is still there, and reloads it.
    /// </summary>
    private static string? WhereChildFinds(string text, Tab tab)
    {
        for (var place = tab.Place; place > 0; place--)
            foreach (var act in (Action[])[() => tab.GoTo(place), () => tab.Press("Enter"), () => tab.GoTo(place), tab.Reload])
            {
                act();
                if (tab.Offers(text)) return tab.Text.Split('\n')[0];
            }
        return null;
    }

    private static void ProveGrownUp(Tab tab)
    {
        tab.Type(Visitor.AnswerTo(tab.Text));
        tab.Tap("Continue");
    }

    private static Task<HttpResponse> LogIn() => Service.Login(adult: false, useTimeout: true, 100, hideExternalLogin: true);

    /// <summary>The page that the app opens for this.</summary>
    private Tab Open(Action ask)
    {
        var address = "";
        Host.Browser = page => address = page.AbsoluteUri;
        ask();
        Assert.True(HandClock.AdvanceUntil(() => address.Length > 0));
        return Tab.Open(browser, address);
    }

    /// <summary>The sum before the child's letter, with its answer.</summary>
    private Tab OpenSum()
    {
        var tab = Open(static () => Service.InitiateVPCAsyncFlow());
        tab.Tap("Ask", "open the message");
        tab.Type(Visitor.AnswerTo(tab.Text));
        return tab;
    }

    private Tab OpenLetter()
    {
        var tab = OpenSum();
        tab.Tap("Continue");
        return tab;
    }

    private Tab OpenPhotos()
    {
        var tab = Tab.Open(browser, PhotosPage);
        ProveGrownUp(tab);
        return tab;
    }

    private void Share(string title)
    {
        run.Accounts.Save(run.Account("Mika") with { MaySharePhotos = true });
        using var picture = new SKBitmap(40, 30);
        using var photo = picture.Encode(SKEncodedImageFormat.Png, 100);
        var post = JsonConvert.SerializeObject(new { Title = title, File = photo.ToArray() });
        ServiceRun.Beside(async () =>
        {
            using var request = new HttpRequestMessage(HttpMethod.Post, PhotosPage + "api/v1/posts")
            {
                Content = new StringContent(post, Encoding.UTF8, "application/json"),
                Headers = { Authorization = new AuthenticationHeaderValue("Bearer", ZEKORoot.Session.AccessToken) },
            };
            using var answer = await client.SendAsync(request);
            answer.EnsureSuccessStatusCode();
        });
    }

    private string[] PhotosThatAllSee()
    {
        var posts = "";
        ServiceRun.Beside(async () => posts = await client.GetStringAsync(PhotosPage + "api/v1/posts?pageSize=100"));
        return [.. from post in JObject.Parse(posts)["data"]!
                   where (string?)post["userData"]!["displayName"] == "Mika"
                   select (string)post["title"]!];
    }
}
