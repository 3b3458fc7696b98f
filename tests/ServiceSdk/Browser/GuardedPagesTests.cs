using System.Net.Http.Headers;
using System.Text;
using Engine.Machine;
using Engine.Time;
using LocalServices.Identity;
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
    private readonly ServiceRun run = new();
    private readonly Chromium browser = new();
    private readonly HttpClient client = new();

    public GuardedPagesTests()
    {
        run.Initialize();
        run.InBrowser = static visitor => visitor.Tap("Mika");
        Assert.Equal(200, ServiceRun.Wait(LogIn()).StatusCode);
    }

    private static IZEKOIDService Service => ZEKORoot.ZEKOIDService!;
    private string PhotosPage => run.Host.AddressOf("community") + "/";

    /// <summary>What the services hold of a grown-up's answer to the child's letter.</summary>
    private string Answer => run.Account("Mika") switch { { MaySharePhotos: true } => "yes", { Refusals: [_] } => "no", _ => "none" };

    public void Dispose()
    {
        client.Dispose();
        browser.Dispose();
        run.Dispose();
    }

    [Fact]
    public void A_double_click_on_the_sums_button_does_not_say_yes()
    {
        var letter = OpenSum();
        letter.DoubleClick("Continue");
        Assert.Equal((true, "none"), (letter.Offers("Yes, allow"), Answer));
    }

    /// <summary>What the browser keeps from a child must not be taken from a parent who clicks twice, takes a while and reloads.</summary>
    [Fact]
    public void A_tired_parent_ends_on_a_true_page()
    {
        var letter = OpenSum();
        letter.DoubleClickFast("Continue");
        HandClock.Advance(300);
        letter.DoubleClickFast("Yes, allow");
        letter.Reload();
        Assert.Equal((true, "yes"), (letter.Text.Contains("You said yes: Mika can share photos"), Answer));

        Share("Our house");
        var photos = OpenPhotos();
        photos.DoubleClickFast("Show it");
        Assert.Equal(["Our house"], PhotosThatAllSee());
    }

    private static Task<HttpResponse> LogIn() => Service.Login(adult: false, useTimeout: true, 100, hideExternalLogin: true);

    /// <summary>The page that the app opens for this.</summary>
    private (Tab Tab, string Address) Open(Action ask)
    {
        var address = "";
        Host.Browser = page => address = page.AbsoluteUri;
        ask();
        Assert.True(HandClock.AdvanceUntil(() => address.Length > 0));
        return (Tab.Open(browser, address), address);
    }

    /// <summary>The sum before the child's letter, with its answer.</summary>
    private Tab OpenSum()
    {
        var (tab, _) = Open(static () => Service.InitiateVPCAsyncFlow());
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
        tab.Type(Visitor.AnswerTo(tab.Text));
        tab.Tap("Continue");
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
