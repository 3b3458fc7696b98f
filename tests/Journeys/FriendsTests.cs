using App;
using App.Creations.Community;
using App.Creations.Own;
using App.Creations.Saving;
using App.Creations.Tiles;
using App.Data;
using App.UI.EllipsisMenu;
using App.UI.Navigation;
using Desktop.Bench;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using LocalServices.Hosting;
using LocalServices.Identity;

namespace Journeys;

/// <summary>Two children with a tablet and a phone, and a grown-up who looks at their photos.</summary>
public sealed class FriendsTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("companion-friends-").FullName;
    private int starts;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    private static IDataManager Data => Services.Current!.Get<IDataManager>();
    private static NavigationScreenLocalUserCreation Own => Scenes.FindAny<NavigationScreenLocalUserCreation>()!;
    private static string Status => Own.SharingView.StatusDescription.Get<Engine.Controls.Label>()!.Text;

    [Fact]
    public void A_photo_is_shared_rejected_appealed_approved_and_liked_and_its_maker_blocked()
    {
        string post;
        using (var mika = Start("Mika"))
        {
            // Takes two photos, of which only the first is shared.
            TakePhoto(mika);
            TakePhoto(mika);
            OpenCreation(mika, 0);
            Assert.Equal("Not shared yet", Status);
            mika.Keep("own-creation");
            mika.Tap("Sharing/Card/Share");
            mika.WaitFor("it is being checked", () => Status == "Still being checked");
            post = Data.GetUserCreation(0)!.ShareData!.Id;
            Judge(mika.BackEnd, post, "no");
            mika.WaitFor("it is not approved", () => Status == "Not approved", seconds: 8);
            Assert.Equal(1, Own.SharingView.RejectionReasonContent.ChildCount);
            HandClock.Advance(1);
            mika.Keep("own-creation-rejected");

            // The other creation is not affected.
            mika.Tap("LocalUserCreationContent/Back");
            mika.WaitFor(UiScreenType.LocalUserCreationOverview);
            mika.WaitFor("its tile says so too",
                static () => Tiles().Exists(static tile => tile is { CreationId: "0", RejectedNotification.Active: true }), seconds: 3);
            OpenTile(mika, 1);
            HandClock.Advance(12);
            Assert.Equal(("Not shared yet", false), (Status, Own.RejectedNotification.Active));
            mika.Tap("LocalUserCreationContent/Back");
            mika.WaitFor(UiScreenType.LocalUserCreationOverview);

            OpenTile(mika, 0);
            mika.WaitFor("it is still not approved", () => Status == "Not approved");
            TapMenu(mika, 0);
            mika.WaitFor(UiScreenType.Popup);
            HandClock.Advance(0.5);
            mika.Keep("own-creation-appeal");
            Hand.Tap(Scenes.FindObject("BtnMOSK_UI/Appeal")!.Rect);
            mika.WaitFor("it is being checked again", () => Status == "Still being checked");
            Judge(mika.BackEnd, post, "yes");
            mika.WaitFor("it is approved", () => Status == "Shared", seconds: 8);
        }
        using (var noor = Start("Noor", "phone"))
        {
            noor.Tap("MainNavigationBar/Card/Community");
            noor.WaitFor(UiScreenType.Community);
            noor.WaitFor("Mika's photo is there", () => Find(post) is { Animator.ActiveInScene: true });
            HandClock.Advance(1);
            OpenPost(noor);
            var screen = Scenes.FindAny<NavigationScreenRemoteUserCreation>()!;
            noor.WaitFor("the photo is there", () => !screen.Loader.Active);
            Assert.Equal(("My creation", "Mika"), (screen.TitleLabel.Text, screen.UsernameLabel.Text));
            HandClock.Turn(TimeSpan.FromHours(2)); // two hours without a call to any service
            noor.Tap("RemoteUserCreationContent/Card/Like");
            noor.WaitFor("the like is counted", () => screen.LikeCounter.Text == "1");
            noor.Keep("friends-post");
            TapMenu(noor, 0);
            noor.WaitFor(UiScreenType.Community);
            noor.WaitFor("Mika's posts are gone", () => Find(post) is null);
        }
        using (var mika = Start("Mika"))
        {
            OpenCreation(mika, 0);
            mika.WaitFor("Mika sees the like",
                () => Status == "Shared" && Own.SharingView.Avatar.AvatarImage.Sprite is not null
                    && Own.SharingView is { LikeCounter.Active: true, LikesCount.Text: "1" });
            mika.Keep("own-creation-liked");
            TapMenu(mika, 0);
            mika.WaitFor(UiScreenType.Popup);
            HandClock.Advance(0.5);
            Hand.Tap(Scenes.FindObject("BtnMOSK_CREATIONS/DeleteConfirm")!.Rect);
            mika.WaitFor(UiScreenType.LocalUserCreationOverview);
            Assert.Equal([1], Data.GetUserCreations().Keys);
            HandClock.Advance(1);
            Assert.Equal(["1"], Tiles().Select(static tile => tile.CreationId));
        }

        void OpenPost(Journey journey)
        {
            Hand.Tap(Find(post)!.Rect);
            journey.WaitFor(UiScreenType.RemoteUserCreationContent);
        }
    }

    /// <summary>It is shared while it is saved; the child leaves its page at once, and the program ends before the network is back.</summary>
    [Fact]
    public void A_photo_that_could_not_be_sent_is_sent_after_the_next_start_and_its_maker_cannot_block_themselves()
    {
        using (var journey = Start("Mika"))
        {
            Device.HasNetwork = false;
            TakePhoto(journey, isShared: true);
            OpenCreation(journey, 0);
            Assert.Equal("It will be sent later", Status);
            journey.Keep("own-creation-waits");
        }
        using var next = Start("Mika");
        next.WaitFor("it is there", static () => Data.GetUserCreation(0)!.ShareData!.Id.Length > 0, seconds: 10);
        var post = Data.GetUserCreation(0)!.ShareData!.Id;
        Judge(next.BackEnd, post, "yes");
        next.Tap("MainNavigationBar/Card/Community");
        next.WaitFor(UiScreenType.Community);
        next.WaitFor("the photo is there", () => Find(post) is { Animator.ActiveInScene: true });
        HandClock.Advance(1);
        Hand.Tap(Find(post)!.Rect);
        next.WaitFor(UiScreenType.RemoteUserCreationContent);
        TapMenu(next, 0);
        next.WaitFor(UiScreenType.Popup); // the question before a report
    }

    /// <summary>The child asks for another look at a photo that was refused.</summary>
    [Theory]
    [InlineData("only the answer is lost", "Still being checked")]
    [InlineData("it was approved meanwhile", "Shared")]
    [InlineData("the service is down", "Not approved")]
    public void An_appeal_that_fails_tells_how_things_stand(string why, string status)
    {
        using var journey = Start("Mika");
        TakePhoto(journey);
        OpenCreation(journey, 0);
        journey.Tap("Sharing/Card/Share");
        journey.WaitFor("it is being checked", static () => Status == "Still being checked");
        var post = Data.GetUserCreation(0)!.ShareData!.Id;
        Judge(journey.BackEnd, post, "no");
        journey.WaitFor("it is not approved", static () => Status == "Not approved", seconds: 8);
        TapMenu(journey, 0);
        journey.WaitFor(UiScreenType.Popup);
        HandClock.Advance(0.5);
        if (why == "it was approved meanwhile") Judge(journey.BackEnd, post, "yes");
        else
            journey.BackEnd.Faults.On("community", "/api/v1/posts/appeal",
                why == "the service is down" ? new Fault.Status(500) : new Fault.Lost());
        List<string> told = [];
        using var offline = NavigationEventBus.OnNoInternetConnectionDetected.Subscribe(() => told.Add("offline"));
        using var refused = NavigationEventBus.OnNews.Subscribe((_, _) => told.Add("unavailable"));
        Hand.Tap(Scenes.FindObject("BtnMOSK_UI/Appeal")!.Rect);
        HandClock.Advance(1);
        journey.WaitFor("it is said", () => Status == status);
        Assert.Equal(status == "Not approved" ? ["unavailable"] : [], told);
    }

    private Journey Start(string child, string device = "tablet")
    {
        var journey = new Journey(DeviceModel.ByName(device), data: Path.Combine(folder, child),
            services: Path.Combine(folder, "services"));
        HandClock.Turn(TimeSpan.FromMinutes(5 * starts++)); // every start sets the clock back to the same time
        journey.Find("Intro/Start");
        var accounts = journey.BackEnd.Find<IdentityService>().Accounts;
        foreach (var account in accounts.All) accounts.Save(account with { Consents = [Account.SharePhotos] });
        if (!Services.Current!.Get<App.AccountService.ILoginUtility>().IsAuthenticated) AccountTests.SignIn(journey, child);
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        return journey;
    }

    private static void TakePhoto(Journey journey, bool isShared = false)
    {
        CameraScene.Clear();
        Services.Current!.Get<INavigationController>().RequestChangeScreen(UiScreenType.TakePhoto,
            new ScreenParameterTakePhoto { PlayLoopContext = new(UiScreenType.FieldUi) });
        journey.WaitFor(UiScreenType.TakePhoto);
        HandClock.Advance(1);
        journey.Tap("Capture");
        journey.WaitFor(UiScreenType.SaveCreation);
        if (isShared) journey.Tap("ShareToggle");
        HandClock.Advance(3); // a child never saves two creations faster
        journey.Tap("SaveCreation/Save");
        journey.WaitFor(UiScreenType.FieldUi);
    }

    private static void OpenCreation(Journey journey, int uid)
    {
        journey.Tap("MainNavigationBar/Card/Community");
        journey.WaitFor(UiScreenType.Community);
        HandClock.Advance(1);
        Hand.Tap(Scenes.FindAny<NavigationScreenCommunity>()!.ShowLocalUserContent.Rect);
        journey.WaitFor(UiScreenType.LocalUserCreationOverview);
        OpenTile(journey, uid);
    }

    private static void OpenTile(Journey journey, int uid)
    {
        LocalUserCreationButton? tile = null;
        journey.WaitFor($"creation {uid} is listed", () => (tile = Tiles().Find(one => one.CreationId == $"{uid}")) is not null);
        HandClock.Advance(2);
        Hand.Tap(tile!.Rect);
        journey.WaitFor(UiScreenType.LocalUserCreationContent);
    }

    private static List<LocalUserCreationButton> Tiles() =>
        [.. Scenes.FindObject("LocalUserCreationOverview")!.AllBelow<LocalUserCreationButton>()];
    private static RemoteUserCreationButton? Find(string post) =>
        Scenes.FindObject("Community")!.AllBelow<RemoteUserCreationButton>().FirstOrDefault(tile => tile.Post?.VessaroPostId == post);

    private static void TapMenu(Journey journey, int item)
    {
        journey.Tap("Ellipsis");
        HandClock.Advance(1);
        Hand.Tap(Scenes.FindAny<Menu>()!.Content.Children[item].Rect);
    }

    /// <summary>Approves or rejects a post on the service's page, as a moderator does.</summary>
    private static void Judge(ServiceHost services, string post, string decision) => Task.Run(async () =>
    {
        using var client = new HttpClient();
        await PhotosPage.Judge(services, client, post, decision == "yes" ? null : "ReasonPerson");
    }).GetAwaiter().GetResult();
}
