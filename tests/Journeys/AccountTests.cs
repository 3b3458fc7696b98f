using System.Text.RegularExpressions;
using App;
using App.AccountService;
using App.Data;
using App.Field.Home;
using App.Figures.Connecting;
using App.Play;
using App.Toys;
using App.UI.Navigation;
using App.Utility.Texts;
using Engine.Controls;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;
using LocalServices.Configuration;
using LocalServices.Hosting;
using LocalServices.Identity;
using ServiceSdk;
using ServiceSdk.Tests;
using ServiceSdk.Windows;

namespace Journeys;

/// <summary>Accounts in the whole program, from the first start on.</summary>
public sealed class AccountTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("companion-accounts-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    private Journey Start(string device = "tablet") => new(data: Path.Combine(folder, device), services: Path.Combine(folder, "services"));

    private static T Get<T>() where T : class => Services.Current!.Get<T>();

    [Fact]
    public void The_app_starts_without_a_network_even_for_the_first_time()
    {
        using (var journey = Start())
        {
            Device.HasNetwork = false;
            journey.Find("Intro/Start");
            Assert.Equal(("0", 0), (ZEKORoot.ConfigurationManager.ApplicationConfiguration!.Version,
                ZEKORoot.ConfigurationManager.ApplicationConfiguration.Endpoints.Count));

            // With the network back the account works at once.
            Device.HasNetwork = true;
            SignIn(journey);
        }
        using (var journey = Start())
        {
            Device.HasNetwork = false;
            journey.Find("Intro/Start");
            Assert.NotEmpty(ZEKORoot.ConfigurationManager.ApplicationConfiguration!.Endpoints);
            Assert.True(Get<ILoginUtility>().IsAuthenticated);
        }
    }

    [Fact]
    public void The_browser_opens_only_with_a_network_not_after_repeated_taps_and_the_back_key_cancels_it()
    {
        using var journey = Start();
        var pages = 0;
        Host.Browser = _ => pages++;
        journey.Find("Intro/Start");
        Device.HasNetwork = false;
        journey.Tap("Intro/Account/LoggedOut/Login");
        journey.Find("NotificationNoInternetContent(Clone)");
        Assert.Equal(0, pages);

        Device.HasNetwork = true;
        HandClock.Advance(3);
        journey.Tap("Intro/Account/LoggedOut/Login");
        journey.WaitFor("the browser opens", () => pages == 1 && Dialog.IsOpen);
        Hand.Strike((int)Key.Escape);
        Assert.False(Dialog.IsOpen);

        SignIn(journey);
        HandClock.Advance(0.3); // until then a tap here counts as the second one on the button that was in its place
        Host.Browser = _ => pages++;
        var logout = journey.Find("Intro/Account/LoggedIn/Logout").Rect;
        for (var tap = 0; tap < 3; tap++) Hand.Tap(logout);
        HandClock.Advance(1);
        Assert.Equal((false, 1), (Get<ILoginUtility>().IsAuthenticated, pages));
    }

    [Fact]
    public void A_level_takes_the_place_of_the_note_about_the_browser_where_the_child_can_still_log_in()
    {
        using var journey = Start();
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        journey.Toys.Pelto.SwitchOn();
        Get<IConnectionStateManager>().ConnectToNearestDevice(this);
        journey.WaitFor("Pelto is connected", () => Get<IFigureModelManager>().IsFigureConnected);
        Uri? page = null;
        Host.Browser = opened => page = opened;
        Get<ILoginUtility>().AttemptLogin().Unawaited();
        journey.WaitFor("the browser opens", () => page is not null && Dialog.IsOpen);

        journey.Toys.Pelto.StartLevel();
        journey.WaitFor("the level is seen",
            () => Get<INavigationController>().CurrentScreenType == UiScreenType.LevelPlayScreen && !Dialog.IsOpen, seconds: 5);
        InBrowser(static visitor => visitor.Tap("Mika"));
        Host.Browser(page!);
        journey.WaitFor("Mika is logged in", () => Get<ILoginUtility>().IsAuthenticated);
    }

    [Fact]
    public void A_child_is_told_when_the_account_service_fails_after_the_browser()
    {
        using var journey = Start();
        journey.Find("Intro/Start");
        InBrowser(static visitor => visitor.Tap("Mika"));
        using (journey.BackEnd.Faults.On("identity", "/token", new Fault.Status(500)))
        {
            journey.Tap("Intro/Account/LoggedOut/Login");
            journey.Find("NotificationServiceUnavailable(Clone)");
        }
        Assert.False(Get<ILoginUtility>().IsAuthenticated);
    }

    [Fact]
    public void What_a_forgotten_page_has_done_is_noticed_when_the_child_comes_back_to_the_window()
    {
        using var journey = Start();
        SignIn(journey);
        Get<IGameModel>().AddToTotalCoinCount(10);
        InBrowser(static _ => Task.CompletedTask);
        Get<ILoginUtility>().AttemptEditProfile();
        journey.Tap("Cancel");

        // On pages whose way back another one has taken.
        var accounts = journey.BackEnd.Find<IdentityService>().Accounts;
        var mika = accounts.All.Single(static account => account.Nickname == "Mika");
        accounts.Save(mika with { MaySharePhotos = true });
        Journey.Focus(isGained: true);
        journey.WaitFor("the app knows the permission", static () => Get<ISessionFacade>().HasPhotoSharingConsentBeenGiven());
        accounts.Delete(mika);
        Journey.Focus(isGained: true);
        journey.WaitFor("nobody is logged in", static () => !Get<ILoginUtility>().IsAuthenticated);
        Assert.Equal(0, Get<IDataManager>().GetTotalCoinCount());
    }

    [Fact]
    public void On_a_full_disk_the_app_starts_and_saves_once_there_is_room_again()
    {
        using (var journey = Start())
        {
            journey.Find("Intro/Start");
            Get<IDataManager>().AddToTotalCoinCount(7);
            Get<IDataManager>().SaveUserState();
        }
        // Folders in place of the temporary files make every write fail.
        string[] blocked = [.. Directory.GetFiles(Path.Combine(folder, "tablet"), "*", SearchOption.AllDirectories)
            .Select(static file => file + ".new")];
        foreach (var place in blocked) Directory.CreateDirectory(place);
        using (var journey = Start())
        {
            journey.Tap("Intro/Start");
            var data = Get<IDataManager>();
            data.AddToTotalCoinCount(2);
            Assert.False(data.SaveUserState());
            data.LoadUserState();
            Assert.Equal(9, data.GetTotalCoinCount());

            foreach (var place in blocked.Where(Directory.Exists)) Directory.Delete(place); // the start has deleted temporary ones
            Assert.True(data.SaveUserState());
        }
        using (var journey = Start())
        {
            journey.Find("Intro/Start");
            Assert.Equal(9, Get<IDataManager>().GetTotalCoinCount());
        }
    }

    [Fact]
    public void An_app_that_is_too_old_stops_until_the_configuration_lets_it_run()
    {
        using (var journey = Start())
        {
            journey.BackEnd.Find<ConfigurationService>().Settings = new() { MinimumVersion = "99.0" };
            var start = journey.Find("Intro/Start");
            var alert = journey.Find("Alert");
            Assert.Contains("too old", string.Join(' ', alert.AllBelow<Label>().Select(static label => label.Text)));
            HandClock.Advance(1);
            Assert.True(Engine.Layout.Canvases.At(Hand.Middle(start.Rect))!.Object.IsUnder(alert));
            journey.Keep("too-old");
            journey.BackEnd.Find<ConfigurationService>().Settings = new();
        }
        using (var journey = Start()) journey.Tap("Intro/Start");
    }

    [Theory]
    [InlineData("tablet")]
    [InlineData("phone")]
    public async Task A_grown_up_answers_the_gates_and_changes_the_language(string device)
    {
        using var journey = new Journey(DeviceModel.ByName(device));
        journey.Find("Intro/Start");
        AgeGateResponseModel? answer = null;
        Get<IUIManagerFacade>().OpenWindow(given => answer = given, closeCurrent: false);
        journey.Find("AgeGate");
        LocalizationManagerFacade.ChangeLanguage(new("de", "DE"));
        Assert.Equal("Wann bist du geboren?", journey.Find("AgeGate/Stage/Card/BirthYear/Title").Get<Label>()!.Text);
        for (var year = 0; year < 20; year++) journey.Tap("Earlier");
        journey.Tap("Confirm");
        journey.Tap("Accept");
        journey.Keep("consent-" + device);
        journey.Tap("AcceptSelected");
        journey.WaitFor("the answer comes", () => answer is not null, seconds: 1);
        Assert.Equal((20, AgeGateStatus.Adult, true), (answer!.Age, answer.AgeStatus, Get<IUIManagerFacade>().HasTrackingConsent()));

        var isParent = Get<IParentalGateUtility>().CheckIfParent();
        HandClock.Advance(0.3); // the gate is still appearing
        Hand.Strike((int)Key.Escape);
        Assert.False(await isParent);
        isParent = Get<IParentalGateUtility>().CheckIfParent();
        HandClock.Advance(0.3);
        foreach (var digit in Journey.SolveSum(journey.Find("ParentalGate"))) journey.Tap($"Key{digit}");
        journey.WaitFor("the gate opens", () => isParent.IsCompleted, seconds: 2);
        Assert.True(await isParent);
        journey.Tap("Intro/Start");
    }

    [Fact]
    public void Two_devices_with_one_account_have_the_same_progress_whatever_the_network_does()
    {
        using (var journey = Start("first"))
        {
            journey.Find("Intro/Start");
            Play(coins: 10, race: 7, exercise: 11, favourite: "post-1", set: "81201");
            SignIn(journey);
            Check(journey, coins: 10, bestRace: 7, [11], ["post-1"], ["81201"]);
        }
        using (var journey = Start("second"))
        {
            journey.Find("Intro/Start");
            HandClock.Advance(5);
            Play(coins: 5, race: 4, exercise: 12, favourite: "post-2", set: "81302");
            SignIn(journey);
            Check(journey, coins: 15, bestRace: 7, [11, 12], ["post-1", "post-2"], ["81201", "81302"]);

            Earn(4);
            using (journey.BackEnd.Faults.On("states", "", new Fault.Slow(60))) Sync(journey, SyncResult.Failure);

            // These coins reach the cloud, but the program ends before it receives the answer.
            Earn(3);
            journey.BackEnd.Faults.On("states", "", new Fault.Slow(9));
            Get<ISyncController>().SyncAll(isLoginSync: false, onChange: null);
            var cloud = Directory.GetFiles(Path.Combine(folder, "services", "states"), "*.json").Single();
            journey.WaitFor("the coins are in the cloud", () => File.ReadAllText(cloud).Contains(@"coins\"":22", StringComparison.Ordinal));
            Assert.Equal((SyncResult.InProgress, 7),
                (Get<ISyncController>().SyncState.State, Get<IDataManager>().GetTotalCoinCountSinceLastSync()));
        }
        using (var journey = Start("first"))
        {
            journey.Find("Intro/Start");
            Earn(2);
            using (journey.BackEnd.Faults.On("states", "", new Fault.Cut())) Sync(journey, SyncResult.Failure);
            Earn(1);
            Sync(journey, SyncResult.Success);
            Assert.Equal(25, Get<IDataManager>().GetTotalCoinCount());
        }
        foreach (var device in (string[])["second", "first"])
        {
            using var journey = Start(device);
            journey.Find("Intro/Start");
            Check(journey, coins: 25, bestRace: 7, [11, 12], ["post-1", "post-2"], ["81201", "81302"]);
        }

        void Play(int coins, int race, int exercise, string favourite, string set)
        {
            var data = Get<IDataManager>();
            Earn(coins);
            data.SaveRace(race);
            data.SetExerciseCompleted(exercise);
            data.AddFavoriteContent(favourite, "05/04/2026 09:00:00");
            data.AddToDigitalCollection(set);
            data.SaveUserState();
        }

        void Earn(int coins)
        {
            Get<IDataManager>().AddToTotalCoinCount(coins);
            Get<IDataManager>().SaveUserState();
        }

        void Sync(Journey journey, SyncResult result)
        {
            Get<ISyncController>().SyncAll(isLoginSync: false, onChange: null);
            journey.WaitFor("the sync ends", () => Get<ISyncController>().SyncState.State != SyncResult.InProgress);
            Assert.Equal(result, Get<ISyncController>().SyncState.State);
        }

        void Check(Journey journey, int coins, int bestRace, int[] exercises, string[] favourites, string[] sets)
        {
            journey.WaitFor("everything is merged", () => Get<ISyncController>().SyncState.State == SyncResult.Success);
            var data = Get<IDataManager>();
            Assert.Equal((coins, bestRace), (data.GetTotalCoinCount(), data.GetRacingStats().BestRaceCoins));
            Assert.Equal(exercises, data.GetCompletedExercises().Select(static exercise => exercise.UID).Order());
            Assert.Equal(favourites, data.GetFavorites().Select(static favourite => favourite.GetIdentifier()).Order());
            Assert.All(sets, set => Assert.True(data.IsInDigitalCollection(set)));
        }
    }

    [Fact]
    public void Two_children_share_a_tablet_and_each_keeps_their_own_progress()
    {
        using (var journey = Start())
        {
            SignIn(journey);
            var data = Get<IDataManager>();
            Device.HasNetwork = false;
            Play(coins: 10, "81201");
            HandClock.Advance(900);
            Assert.Equal(10, data.GetTotalCoinCountSinceLastSync());
            Device.HasNetwork = true;
            journey.WaitFor("the coins are sent", () => data.GetTotalCoinCountSinceLastSync() == 0, seconds: 5);

            Device.HasNetwork = false;
            Play(coins: 5, "81302");
            SignOut(journey);
            Assert.True(data.IsInDigitalCollection("81302")); // the field stays as it is
            Device.HasNetwork = true;
            SignIn(journey, "Noor");
            Check(journey, coins: 0, "");

            // The sign-out waits a moment for what is still to be sent, but not for a service that does not answer.
            using (journey.BackEnd.Faults.On("states", "", new Fault.Slow(60)))
            {
                Play(coins: 3, "81201");
                HandClock.Advance(1);
                data.RemoveFromDigitalCollection("81201");
                data.AddToDigitalCollection("81303");
                SignOut(journey);
            }
            journey.Tap("Intro/Start");
            journey.WaitFor("Noor's set stands on the field", () => Field == "81303");
        }
        using (var journey = Start())
        {
            SignIn(journey);
            Check(journey, coins: 15, "81201 81302");
            journey.Tap("Intro/Start");
            journey.WaitFor("Mika's sets stand on the field", () => Field == "81201 81302");
        }
        using (var journey = Start("second"))
        {
            SignIn(journey, "Noor");
            Check(journey, coins: 0, ""); // they wait on the first tablet
            SignOut(journey);
            SignIn(journey);
            Check(journey, coins: 15, "81201 81302");
        }
        using (var journey = Start())
        {
            SignOut(journey);
            SignIn(journey, "Noor");
            Check(journey, coins: 3, "81303");
        }

        static void Play(int coins, string set)
        {
            Get<IGameModel>().AddToTotalCoinCount(coins);
            Get<IDataManager>().AddToDigitalCollection(set);
        }

        static void SignOut(Journey journey)
        {
            journey.Tap("Intro/Account/LoggedIn/Logout");
            journey.WaitFor("the user is signed out", () => !Get<ILoginUtility>().IsAuthenticated, seconds: 4);
            Assert.Equal(0, Get<IDataManager>().GetTotalCoinCount());
            HandClock.Advance(3); // the button for signing in appears in the same place and ignores taps for a while
        }

        static void Check(Journey journey, int coins, string sets)
        {
            journey.WaitFor("everything is merged", () => Get<ISyncController>().SyncState.State == SyncResult.Success);
            var data = Get<IDataManager>();
            Assert.Equal((coins, sets), (data.GetTotalCoinCount(), string.Join(' ',
                data.GetDigitalCollection().Select(static set => set.Sku).Where(data.IsInDigitalCollection).Order())));
        }
    }

    private static string Field =>
        Scenes.FindAny<SkuContainerView>() is { } row ? string.Join(' ', row.Tiles.Select(static tile => tile.Identifier).Order()) : "";

    /// <summary>Signs a child in: chooses their name in the browser and, if consent is missing, has a parent asked for it.</summary>
    internal static void SignIn(Journey journey, string child = "Mika")
    {
        journey.Find("Intro/Start");
        SignInHere(journey, child);
    }

    /// <summary>As above, on whatever page the app is.</summary>
    internal static void SignInHere(Journey journey, string child = "Mika")
    {
        InBrowser(async visitor =>
        {
            string[] taps = visitor.Page.Contains("Who is playing?", StringComparison.Ordinal)
                ? [child]
                : ["Continue", "Ask", "Back"];
            foreach (var tap in taps) await visitor.Tap(tap);
        });
        var login = Get<ILoginUtility>().AttemptLogin();
        journey.WaitFor($"{child} is signed in", () => login.IsCompleted);
        login.GetAwaiter().GetResult();
        Assert.True(Get<ILoginUtility>().IsAuthenticated);
    }

    /// <summary>Sets what a user does on each page that the program opens from now on.</summary>
    internal static void InBrowser(Func<Visitor, Task> visit) => Host.Browser = page =>
    {
        var work = RealWork.Begin();
        Task.Run(async () =>
        {
            using (work)
            {
                var visitor = new Visitor();
                try
                {
                    // Who answers reads English, whatever language the app speaks.
                    await visitor.Open(Regex.Replace(page.AbsoluteUri, "ui_locales=[^&#]*", "ui_locales=en-GB"));
                    await visit(visitor);
                }
                catch (HttpRequestException error) when (error.HttpRequestError == HttpRequestError.ConnectionError)
                {
                    // The program has ended, and its pages with it.
                }
            }
        }).Unawaited();
    };
}
