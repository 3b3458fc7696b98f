using App;
using App.AccountService;
using App.Creations.Own;
using App.Creations.SocialContent;
using App.Data;
using App.Data.UserCreations;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using Engine.Injection;
using Engine.Input;
using Engine.Machine;
using Engine.Pictures;
using Engine.Time;
using LocalServices.Hosting;
using LocalServices.Identity;
using Newtonsoft.Json.Linq;

namespace Journeys;

/// <summary>
/// Asks of the deeds that matter most: what if the answer is no, what if it happens twice, what if it takes ten times as long?
/// </summary>
public sealed class DeedTests : IDisposable
{
    private readonly string services = Directory.CreateTempSubdirectory("companion-deeds-").FullName;
    private readonly Journey journey;

    /// <summary>What has failed, as the child hears it.</summary>
    private readonly List<string> told = [];
    private readonly IDisposable[] ears;

    public DeedTests()
    {
        journey = new(services: services);
        ears =
        [
            NavigationEventBus.OnNoInternetConnectionDetected.Subscribe(() => told.Add("no network")),
            NavigationEventBus.OnNews.Subscribe((_, terms) => told.AddRange(terms.Take(1))),
        ];
    }

    public void Dispose()
    {
        foreach (var ear in ears) ear.Dispose();
        journey.Dispose();
        Directory.Delete(services, recursive: true);
    }

    private static T Get<T>() where T : class => Services.Current!.Get<T>();

    /// <summary>What the community keeps under this name.</summary>
    private IEnumerable<JToken> Kept(string name) =>
        Directory.GetFiles(services, "community.json", SearchOption.AllDirectories) is [var file]
            ? JObject.Parse(File.ReadAllText(file))[name] ?? new JArray()
            : [];

    /// <summary>Somebody declines, or the service does. Then nothing has happened, and it can still be done.</summary>
    [Theory]
    [InlineData("log in", null)]
    [InlineData("share", "MOSK_UI/Notification Not Shared")]
    [InlineData("add", null)]
    [InlineData("remove", null)]
    [InlineData("update", null)]
    [InlineData("block", "MOSK_UI/Notification Not Blocked")]
    public void No_is_an_answer(string name, string? news)
    {
        var deed = Named(name);
        deed.Open();
        var browser = Host.Browser;
        Host.Browser = static _ => { }; // nobody answers there
        using (deed.Request.Length > 0 ? journey.BackEnd.Faults.On("community", deed.Request, new Fault.Status(400)) : null)
        {
            deed.Decline();
            HandClock.Advance(8);
        }
        Host.Browser = browser;
        Assert.Equal((0, news), (deed.Count(), told.SingleOrDefault()));
        Do(deed);
        Assert.Equal((1, news), (deed.Count(), told.SingleOrDefault()));
    }

    /// <summary>A hand taps twice, and what seems to have failed is done: only the answer was lost.</summary>
    [Theory]
    [InlineData("log in")]
    [InlineData("share")]
    [InlineData("add")]
    [InlineData("remove")]
    [InlineData("update")]
    [InlineData("block")]
    public void Twice_is_once(string name)
    {
        var deed = Named(name);
        journey.BackEnd.Faults.On("", "", new Fault.Slow(0.5));
        if (deed.Request.Length > 0) journey.BackEnd.Faults.On("community", deed.Request, new Fault.Lost(), times: 1);
        Do(deed, taps: 2);
        Assert.Equal(1, deed.Count());
        Assert.Empty(told);
    }

    /// <summary>Each answer takes three seconds, and a figure writes its update slowly.</summary>
    [Theory]
    [InlineData("log in")]
    [InlineData("share")]
    [InlineData("add")]
    [InlineData("remove")]
    [InlineData("update")]
    [InlineData("block")]
    public void Slow_is_not_broken(string name)
    {
        var deed = Named(name);
        journey.BackEnd.Faults.On("", "", new Fault.Slow(3));
        journey.Toys.Pelto.Trouble = new() { BytesPerSecond = 600 };
        Do(deed);
        Assert.Equal(1, deed.Count());
        Assert.Empty(told);
    }

    private void Do(Deed deed, int taps = 1)
    {
        deed.Open();
        Tap(deed.Taps[..^1]);
        var last = journey.Find(deed.Taps[^1]).Rect;
        journey.Tap(deed.Taps[^1]);
        for (; taps > 1; taps--)
        {
            HandClock.Advance(0.15);
            Hand.Tap(last);
        }
        journey.WaitFor("it is done", () => deed.Count() > 0, seconds: 400);
        HandClock.Advance(10);
    }

    private Deed Named(string name)
    {
        journey.Find("Intro/Start");
        var (data, visits, accounts) = (Get<IDataManager>(), 0, journey.BackEnd.Find<IdentityService>().Accounts);
        foreach (var account in accounts.All) accounts.Save(account with { Consents = [Account.SharePhotos] });
        if (name == "log in")
        {
            AccountTests.InBrowser(visitor =>
            {
                visits++;
                return visitor.Tap("Mika");
            });
            const string login = "Intro/Account/LoggedOut/Login";
            return new(() => journey.WaitFor(UiScreenType.Intro), [login], () => Tap(login, "Cancel"),
                () => Get<ILoginUtility>().IsAuthenticated ? visits : 0);
        }
        if (name is "share" or "block") AccountTests.SignIn(journey);
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        switch (name)
        {
            case "share":
                using (var picture = new Texture(4, 4))
                {
                    var photo = new UserGeneratedPhoto(picture.ToPng());
                    var creation = data.GetUserCreation(data.SaveNewUserCreationWithPhoto(photo, photo))!;
                    const string share = "Sharing/Card/Share";
                    return new(() => Show(UiScreenType.LocalUserCreationContent, new(creation)), [share], () => Tap(share),
                        () => Kept("Posts").Count(), "/api/v1/posts");
                }
            case "block":
                var posts = Get<ISocialContentService>().GetPosts();
                journey.WaitFor("the posts are there", () => posts.IsCompleted);
                string[] block = ["Ellipsis", "EllipsisMenuItem(Clone)"];
                return new(() => Show(UiScreenType.RemoteUserCreationContent, new(posts.Result![0])), block, () => Tap(block),
                    () => Kept("Blocked").Sum(static one => one.First!.Count()), "/api/v1/user/block");
            case "add":
                const string card = "CatalogCardTemplate(Clone)";
                return new(() => Open(UiScreenType.SetCatalogScreen), [card, "BtnMOSK_BI/Add"],
                    () => Tap(card, "BtnMOSK_UI/Cancel"), CountSets);
            case "remove":
                data.AddToDigitalCollection("81201");
                data.AddToDigitalCollection("81301");
                return new(() =>
                {
                    Get<INavigationController>().GoToTrainingPage("81301", navigateToExerciseId: null);
                    journey.WaitFor(UiScreenType.TrainingGroup);
                }, ["Manage", "Set/Action", "BtnMOSK_TRAINING/Remove"], () => Tap("Manage", "Set/Action", "BtnMOSK_UI/Cancel"),
                    () => 2 - CountSets());
            default:
                var pelto = journey.Toys.Pelto;
                pelto.Firmware = new(5, 1, 0, 0);
                return new(() =>
                {
                    pelto.SwitchOn();
                    Open(UiScreenType.DeviceRoster);
                    journey.Tap("DeviceRoster/Right/Cards/Content/" + pelto.Id);
                    journey.WaitFor(UiScreenType.DeviceFlashBegin);
                }, ["StartUpdate"], pelto.SwitchOff, () => pelto.Firmware.RevisionString == "5.1.07.0000" ? 1 : 0);
        }

        int CountSets() => data.GetDigitalCollection().Count(set => data.IsInDigitalCollection(set.Sku));

        void Show(UiScreenType page, MoskInspirationContentData shown) =>
            Open(page, new ScreenParameterUserCreation { MoskInspirationContentData = shown, ReturnScreenType = UiScreenType.FieldUi });
    }

    private void Tap(params string[] buttons)
    {
        foreach (var button in buttons) journey.Tap(button);
    }

    private void Open(UiScreenType screen, ScreenParameter? parameters = null)
    {
        if (Get<INavigationController>().CurrentScreenType != screen) Get<INavigationController>().RequestChangeScreen(screen, parameters);
        journey.WaitFor(screen);
    }

    /// <param name="Open">Leads to its first button.</param>
    /// <param name="Taps">The buttons that lead to it, and the one that does it.</param>
    /// <param name="Decline">Says no, or does it for a service that says so.</param>
    /// <param name="Count">How often it has been done.</param>
    /// <param name="Request">By which the community hears of it.</param>
    private sealed record Deed(Action Open, string[] Taps, Action Decline, Func<int> Count, string Request = "");
}
