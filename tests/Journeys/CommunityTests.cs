using System.Numerics;
using System.Text;
using App;
using App.AccountService;
using App.Creations.Community;
using App.Creations.Overviews;
using App.Creations.SocialContent;
using App.Creations.Tiles;
using App.Data;
using App.UI.EllipsisMenu;
using App.UI.Navigation;
using App.UI.Notifications;
using App.Utility.Texts;
using Desktop.Bench;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using LocalServices.Hosting;
using LocalServices.Identity;
using Newtonsoft.Json.Linq;

namespace Journeys;

public sealed class CommunityTests : IDisposable
{
    private readonly string services = Directory.CreateTempSubdirectory("companion-reports-").FullName;

    public void Dispose() => Directory.Delete(services, recursive: true);

    [Theory]
    [InlineData("tablet")]
    [InlineData("phone")]
    public void A_post_can_be_liked_and_kept_and_the_posts_of_a_blocked_user_disappear(string device)
    {
        using var journey = new Journey(DeviceModel.ByName(device));
        AccountTests.SignIn(journey);
        GoToPosts(journey);
        HandClock.Advance(1);
        journey.Keep("community-" + device);
        var first = Tiles[0].Post!.VessaroPostId;
        journey.Tap(Tiles[0]);
        journey.WaitFor(UiScreenType.RemoteUserCreationContent);
        var post = Scenes.FindAny<NavigationScreenRemoteUserCreation>()!;
        journey.WaitFor("the post is there", () => !post.Loader.Active && post.LikeCounter.Text != "0");
        var likes = int.Parse(post.LikeCounter.Text);
        using (journey.BackEnd.Faults.On("community", "/api/v1/reactions", new Fault.Slow(1)))
        {
            journey.Tap("Like");
            HandClock.Advance(0.3);
            journey.Tap("Like"); // while the first one is on its way
            Assert.True(post.LikeButton.IsUsable, "It looks as if likes were over.");
            journey.WaitFor("the like is counted", () => post.LikeCounter.Text == $"{likes + 1}");
        }
        journey.Tap("Keep");
        HandClock.Advance(0.1);
        Assert.True(Services.Current!.Get<IDataManager>().IsContentFavorite(first), "It is told, and would be lost with the program.");
        HandClock.Advance(4);
        journey.Keep("post-" + device);
        journey.Tap("RemoteUserCreationContent/Back");
        journey.WaitFor(UiScreenType.Community);
        Assert.True(Services.Current.Get<IDataManager>().IsContentFavorite(first));
        Assert.True(Tiles[0].FavoriteBookmark.ActiveInScene);

        journey.Tap(Tiles[0]);
        journey.WaitFor(UiScreenType.RemoteUserCreationContent);
        journey.Tap("Ellipsis");
        HandClock.Advance(1);
        journey.Keep("post-menu-" + device);
        journey.Tap("EllipsisMenuItem(Clone)");
        journey.WaitFor(UiScreenType.Community);
        journey.WaitFor("the post is gone",
            () => Tiles is { Count: 6 } all && all.TrueForAll(tile => tile.Post!.VessaroPostId != first && tile.Animator.ActiveInScene));
    }

    [Fact]
    public void A_reported_post_disappears_at_once_and_stays_if_the_report_is_cancelled()
    {
        using var journey = new Journey(services: services);
        GoToPosts(journey);
        var first = Tiles[0].Post!.VessaroPostId;
        journey.Tap(Tiles[0]);
        journey.WaitFor(UiScreenType.RemoteUserCreationContent);
        Ask();
        journey.Keep("post-report");
        Hand.Tap(Scenes.FindObject("BtnMOSK_UI/Cancel")!.Rect);
        journey.WaitFor(UiScreenType.RemoteUserCreationContent);
        Assert.DoesNotContain(first, Services.Current!.Get<IDataManager>().GetReportedPosts());
        Ask();
        Hand.Tap(Scenes.FindObject("BtnMOSK_INSPIRATION/Reportbutton")!.Rect);
        journey.WaitFor(UiScreenType.Community);
        Assert.Null(Scenes.FindAny<NavigationScreenRemoteUserCreation>());
        journey.WaitFor("the post is gone",
            () => Tiles is { Count: 6 } all && all.TrueForAll(tile => tile.Post!.VessaroPostId != first && tile.Animator.ActiveInScene));

        // The report arrives although nobody is signed in.
        journey.WaitFor("grown-ups hear of it",
            () => Directory.GetFiles(services, "community.json", SearchOption.AllDirectories) is [var file]
                && File.ReadAllText(file).Contains(first, StringComparison.Ordinal));

        void Ask()
        {
            journey.Tap("Ellipsis");
            HandClock.Advance(1);
            Hand.Tap(Scenes.FindAny<Menu>()!.Content.Children[^1].Rect);
            journey.WaitFor(UiScreenType.Popup);
            HandClock.Advance(0.5);
        }
    }

    [Theory]
    [InlineData("tablet")]
    [InlineData("phone")]
    public void The_communitys_film_posts_and_favourites_open_and_lead_back(string device)
    {
        using var journey = new Journey(DeviceModel.ByName(device));
        GoToCommunity(journey);
        var data = Services.Current!.Get<IDataManager>();
        data.AddFavoriteContent("e274f0c8-c279-5ec1-9e26-9493ef878621", "05/01/2026 09:00:00"); // not among the latest posts

        journey.Tap("Ideas/Friends"); // plays the film of the friends
        journey.WaitFor(UiScreenType.VideoContent);
        journey.Tap("VideoContent/Back");
        journey.WaitFor(UiScreenType.Community);

        journey.Tap("Posts/More");
        var posts = WaitForPage<NavigationScreenRemoteUserCreationOverview>(journey, count: 20);
        journey.Keep("posts-" + device);
        var kept = posts.Object.AllBelow<RemoteUserCreationButton>().Take(2).ToArray();
        string[] latestFirst = [kept[1].Post!.VessaroPostId, kept[0].Post!.VessaroPostId, data.GetFavorites()[0].GetIdentifier()];
        foreach (var tile in kept)
        {
            journey.Tap(tile);
            journey.WaitFor(UiScreenType.RemoteUserCreationContent);
            journey.Tap("Keep");
            journey.Tap("RemoteUserCreationContent/Back");
            journey.WaitFor(UiScreenType.RemoteUserCreationOverview);
            Assert.True(tile.FavoriteBookmark.ActiveInScene);
        }
        HandClock.Advance(0.3); // a second tap in the same place would count as one of a double tap
        journey.Tap("RemoteUserCreationOverview/Back");
        journey.WaitFor(UiScreenType.Community);

        journey.Tap("Posts/Favorites");
        var favorites = WaitForPage<NavigationScreenFavoritedUserCreationsOverview>(journey, count: 3);
        journey.Keep("favourites-" + device);
        Assert.Equal(latestFirst, Shown());
        journey.Tap(favorites.Object.FindBelow<RemoteUserCreationButton>()!);
        journey.WaitFor(UiScreenType.RemoteUserCreationContent);
        foreach (var isKept in (bool[])[false, true, false])
        {
            journey.Tap("Keep");
            Assert.Equal(isKept, data.IsContentFavorite(latestFirst[0])); // at once: the program may end here
            HandClock.Advance(0.5);
        }
        journey.Tap("RemoteUserCreationContent/Back");
        journey.WaitFor(UiScreenType.FavoritedUserCreationContent);
        Assert.Equal(latestFirst[1..], Shown());
        HandClock.Advance(0.3); // as above
        journey.Tap("FavoritedUserCreationContent/Back");
        journey.WaitFor(UiScreenType.Community);

        IEnumerable<string> Shown() =>
            favorites.Object.AllBelow<RemoteUserCreationButton>().Select(static tile => tile.Post!.VessaroPostId);
    }

    /// <summary>Else the page would begin anew, in another order, while the child looks at it.</summary>
    [Theory]
    [InlineData(1, 20)]
    [InlineData(2, 19)]
    public void A_picture_that_is_lost_on_the_way_leaves_the_others_where_they_are(int times, int shown)
    {
        using var journey = new Journey();
        GoToPosts(journey);
        var known = Tiles.ConvertAll(static tile => tile.Post!.VessaroPostId);
        journey.Tap("Posts/More");
        journey.WaitFor(UiScreenType.RemoteUserCreationOverview);
        var page = Scenes.FindAny<NavigationScreenRemoteUserCreationOverview>()!;
        journey.WaitFor("the posts are there", () => Shown().Count == 20);
        var before = Shown();
        journey.BackEnd.Faults.On("community", "/pictures/" + before.Find(post => !known.Contains(post)), new Fault.Status(500), times);
        WaitForPage<NavigationScreenRemoteUserCreationOverview>(journey, shown);
        HandClock.Advance(10);
        Assert.Equal(before.Where(Shown().Contains), Shown());

        List<string> Shown() => [.. page.Object.AllBelow<RemoteUserCreationButton>().Select(static tile => tile.Post!.VessaroPostId)];
    }

    [Fact]
    public void A_photo_for_the_challenge_is_shown_first_there_and_among_the_childs_own_creations()
    {
        using var journey = new Journey();
        GoToCommunity(journey);
        journey.Tap("WeeklyChallenge");
        WaitForPage<ScreenWeeklyChallengeOverview>(journey, count: 6);
        CameraScene.Hold("81301");
        journey.Tap("AddNewCreation");
        journey.WaitFor(UiScreenType.TakePhoto);
        HandClock.Advance(1);
        journey.Tap("Capture");
        journey.WaitFor(UiScreenType.SaveCreation);
        journey.Tap("Save");
        journey.WaitFor(UiScreenType.WeeklyChallenge);
        var challenge = WaitForPage<ScreenWeeklyChallengeOverview>(journey, count: 7);
        Assert.IsType<LocalUserCreationButton>(challenge.Object.FindBelow<UserCreationButton>());
        journey.Keep("challenge-own");
        journey.Tap(challenge.CloseButton);
        journey.WaitFor(UiScreenType.Community);
        LocalizationManagerFacade.ChangeLanguage(new("de", "DE"));
        HandClock.Advance(1);
        journey.Tap("WeeklyChallenge");
        Assert.StartsWith("Bau ", WaitForPage<ScreenWeeklyChallengeOverview>(journey, count: 7).TitleText.Text);
        journey.Tap(challenge.CloseButton);
        journey.WaitFor(UiScreenType.Community);
        journey.Tap("OwnCreations/ShowMyCreations");
        var own = WaitForPage<NavigationScreenLocalUserCreationsOverview>(journey, count: 1);
        journey.Tap(own.Object.FindBelow<LocalUserCreationButton>()!);
        journey.WaitFor(UiScreenType.LocalUserCreationContent);
        journey.Tap("LocalUserCreationContent/Back");
        journey.WaitFor(UiScreenType.LocalUserCreationOverview);
    }

    [Fact]
    public void A_photo_that_was_shared_for_the_challenge_is_shown_there_once()
    {
        using var journey = new Journey();
        journey.Find("Intro/Start");
        var accounts = journey.BackEnd.Find<IdentityService>().Accounts;
        foreach (var account in accounts.All) accounts.Save(account with { MaySharePhotos = true });
        AccountTests.SignIn(journey);
        GoToCommunity(journey);
        journey.Tap("WeeklyChallenge");
        var challenge = WaitForPage<ScreenWeeklyChallengeOverview>(journey, count: 6);
        journey.Tap("AddNewCreation");
        journey.WaitFor(UiScreenType.TakePhoto);
        HandClock.Advance(1);
        journey.Tap("Capture");
        journey.WaitFor(UiScreenType.SaveCreation);
        journey.Tap("ShareToggle");
        journey.Tap("SaveCreation/Save");
        journey.WaitFor(UiScreenType.WeeklyChallenge);
        journey.Tap(challenge.CloseButton);
        journey.WaitFor(UiScreenType.Community);
        HandClock.Advance(610); // the photo is approved, and the posts are asked for again
        journey.Tap("WeeklyChallenge");
        journey.WaitFor(UiScreenType.WeeklyChallenge);
        HandClock.Advance(5);
        Assert.Equal(7, challenge.ContentScroll.ContentCount);
    }

    [Theory]
    [InlineData("en", "GB")]
    [InlineData("de", "DE")]
    public void Without_a_network_the_community_shows_what_was_seen_before(string language, string region)
    {
        var folder = Directory.CreateTempSubdirectory("companion-");
        try
        {
            List<string> seen;
            using (var journey = Begin())
            {
                journey.WaitFor("the posts are there",
                    () => Tiles is { Count: 6 } all && all.TrueForAll(static tile => tile.Animator.ActiveInScene));
                seen = [.. Tiles.Select(static tile => tile.Post!.VessaroPostId)];
                journey.Tap(Tiles[0]);
                journey.WaitFor(UiScreenType.RemoteUserCreationContent);
                journey.Tap("Keep");
                journey.Tap("RemoteUserCreationContent/Back");
                journey.WaitFor(UiScreenType.Community);
                journey.Tap("Posts/Favorites");
                WaitForPage<NavigationScreenFavoritedUserCreationsOverview>(journey, count: 1);
                journey.Tap("FavoritedUserCreationContent/Back");
                journey.Tap("WeeklyChallenge");
                WaitForPage<ScreenWeeklyChallengeOverview>(journey, count: 6);
            }

            using var later = Begin(isOffline: true);
            later.WaitFor("the same posts are there",
                () => Tiles is { Count: 6 } all && all.TrueForAll(static tile => tile.Animator.ActiveInScene));
            Assert.Equal(seen, Tiles.Select(static tile => tile.Post!.VessaroPostId));
            HandClock.Advance(0.5);
            later.Keep("community-offline");
            var banner = Scenes.FindAny<NoInternetConnectionNotification>()!.Object.FindBelow<NotificationBehaviour>()!.Object;
            Assert.DoesNotContain(Scenes.FindAny<NavigationView>()!.Object.AllBelow<Button>(), button =>
                Canvases.At(Hand.Middle(button.Rect)) is { } hit && hit.Object.IsUnder(banner));
            later.Tap("Posts/Favorites");
            WaitForPage<NavigationScreenFavoritedUserCreationsOverview>(later, count: 1);
            later.Tap("FavoritedUserCreationContent/Back");
            later.Tap("WeeklyChallenge");
            WaitForPage<ScreenWeeklyChallengeOverview>(later, count: 6);
            later.Keep("challenge-offline");
        }
        finally { folder.Delete(recursive: true); }

        Journey Begin(bool isOffline = false)
        {
            var journey = new Journey(data: Path.Combine(folder.FullName, "user"), services: Path.Combine(folder.FullName, "services"));
            journey.Tap("Intro/Start");
            journey.WaitFor(UiScreenType.FieldUi);
            if (isOffline)
            {
                journey.BackEnd.Faults.Offline();
                LocalizationManagerFacade.ChangeLanguage(new(language, region));
            }
            journey.Tap("MainNavigationBar/Card/Community");
            journey.WaitFor(UiScreenType.Community);
            return journey;
        }
    }

    /// <summary>No photos of last week's challenge under this week's, but all favourites, although one of them was deleted.</summary>
    [Fact]
    public void Without_a_network_only_what_still_holds_is_shown()
    {
        using (var journey = Begin())
        {
            journey.Tap("Posts/More");
            var data = Services.Current!.Get<IDataManager>();
            foreach (var tile in WaitForPage<NavigationScreenRemoteUserCreationOverview>(journey, count: 20).Object
                .AllBelow<RemoteUserCreationButton>()) data.AddFavoriteContent(tile.Post!.VessaroPostId, "05/01/2026 09:00:00");
            data.AddFavoriteContent($"{Guid.NewGuid()}", "05/01/2026 10:00:00");
            data.SaveUserState();
            journey.Tap("RemoteUserCreationOverview/Back");
            journey.Tap("Posts/Favorites");
            SeeFavourites(journey);
            journey.Tap("FavoritedUserCreationContent/Back");
            journey.Tap("WeeklyChallenge");
            WaitForPage<ScreenWeeklyChallengeOverview>(journey, count: 6);
        }
        using var later = Begin(days: 7);
        HandClock.Advance(2); // this week's challenge is known
        later.BackEnd.Faults.Offline();
        later.Tap("WeeklyChallenge");
        later.WaitFor(UiScreenType.WeeklyChallenge);
        HandClock.Advance(2);
        var challenge = Scenes.FindAny<ScreenWeeklyChallengeOverview>()!;
        Assert.Empty(challenge.Object.AllBelow<RemoteUserCreationButton>());
        later.Tap(challenge.CloseButton);
        later.Tap("Posts/Favorites");
        SeeFavourites(later);

        Journey Begin(int days = 0)
        {
            var journey = new Journey(data: Path.Combine(services, "user"), services: services);
            HandClock.Turn(TimeSpan.FromDays(days));
            GoToCommunity(journey);
            return journey;
        }

        static void SeeFavourites(Journey journey)
        {
            journey.WaitFor(UiScreenType.FavoritedUserCreationContent);
            var page = Scenes.FindAny<NavigationScreenFavoritedUserCreationsOverview>()!.ContentScroll;
            journey.WaitFor("all favourites are there", () =>
            {
                page.ScrollRect.Position = Vector2.UnitX;
                return page.ContentCount == 20;
            });
        }
    }

    /// <summary>The latest ones come from another device, and some of them have been deleted since.</summary>
    [Fact]
    public void Favourites_that_only_the_network_has_take_their_places_in_front_of_the_others_when_it_returns()
    {
        string[] here, elsewhere;
        using (var journey = new Journey(data: Path.Combine(services, "user"), services: services))
        {
            GoToPosts(journey);
            here = [.. Tiles.Select(static tile => tile.Post!.VessaroPostId)];
            journey.Tap("Posts/More");
            var shown = WaitForPage<NavigationScreenRemoteUserCreationOverview>(journey, count: 20).ContentScroll.Contents;
            elsewhere = [.. Packaged.Named("post")
                .Select(static post => Packaged.Read(post, static text => $"{JObject.Parse(text)["id"]}")!)
                .Where(id => !shown.ContainsKey(id))];
            var gone = Enumerable.Range(0, 10).Select(static _ => $"{Guid.NewGuid()}");
            var data = Services.Current!.Get<IDataManager>();
            foreach (var (order, id) in gone.Concat(elsewhere).Concat(here).Index())
                data.AddFavoriteContent(id, $"05/01/2026 09:00:{59 - order}");
            data.SaveUserState();
        }
        using var later = new Journey(data: Path.Combine(services, "user"), services: services);
        later.Find("Intro/Start");
        var (told, asked) = (0, 0);
        using var news = NavigationEventBus.OnNoInternetConnectionDetected.Subscribe(() => told++);
        Services.Current!.Get<ISocialContentController>().OnFavouriteUserPostsUpdated += (_, _) => asked++;
        using (later.BackEnd.Faults.Offline())
        {
            GoToCommunity(later);
            later.Tap("Posts/Favorites");
            Assert.Equal(here, WaitForPage<NavigationScreenFavoritedUserCreationsOverview>(later, here.Length).ContentScroll.Contents.Keys);
            (told, asked) = (0, 0);
            HandClock.Advance(20);
            Assert.Equal((0, 0), (told, asked)); // it waits for the network
        }
        var page = Scenes.FindAny<NavigationScreenFavoritedUserCreationsOverview>()!.ContentScroll;
        var first = page.Contents.Values.First();
        later.WaitFor("the others are there", () =>
        {
            Assert.True(first.Active, "The page flickers.");
            return page.ContentCount == elsewhere.Length + here.Length;
        }, seconds: 10);
        Assert.Equal([.. elsewhere, .. here], page.Contents.Keys);
    }

    /// <summary>The second part of them is still on its way as the page is closed, and arrives when it is open again.</summary>
    [Fact]
    public void Favourites_keep_their_order_when_an_answer_comes_late()
    {
        using var journey = new Journey();
        GoToCommunity(journey);
        journey.Tap("Posts/More");
        var ids = WaitForPage<NavigationScreenRemoteUserCreationOverview>(journey, count: 20).ContentScroll.Contents.Keys.ToArray();
        foreach (var (order, id) in ids.Index())
            Services.Current!.Get<IDataManager>().AddFavoriteContent(id, $"05/01/2026 09:00:{59 - order}");
        journey.Tap("RemoteUserCreationOverview/Back");
        HandClock.Turn(TimeSpan.FromHours(1)); // the posts are to be asked for anew
        journey.BackEnd.Faults.On("community", "/api/v1/albums", new Fault.Slow(3));
        journey.Tap("Posts/Favorites");
        var page = Scenes.FindAny<NavigationScreenFavoritedUserCreationsOverview>(Inactive.Include)!.ContentScroll;
        WaitForPosts(10);
        HandClock.Advance(1.5);
        journey.Tap("FavoritedUserCreationContent/Back");
        journey.WaitFor(UiScreenType.Community);
        journey.Tap("Posts/Favorites");
        WaitForPosts(20);

        void WaitForPosts(int count) => journey.WaitFor($"{count} favourites are there", () =>
        {
            Assert.Equal(ids[..page.ContentCount], page.Contents.Keys); // none has to make room for others
            page.ScrollRect.Position = Vector2.UnitX;
            return page.ContentCount == count;
        });
    }

    [Fact]
    public void Posts_of_blocked_users_disappear_at_the_sign_in_and_stay_away_without_a_network()
    {
        var data = Path.Combine(services, "user");
        string blocked;
        using (var journey = new Journey(data: data, services: services))
        {
            AccountTests.SignIn(journey);
            GoToPosts(journey);
            blocked = Tiles[0].Post!.VessaroUser!.UserId;
            Wait(journey, Services.Current!.Get<IBlockingUserUtility>().BlockUser(blocked, "Somebody"));
            SignOut();
            SignIn();
            ComeBack();
            journey.WaitFor("others have taken their places", static () => Tiles.Count == 6);
            Assert.False(IsShown(blocked));
            SignOut(); // the last posts that were loaded are those for everybody
            using (journey.BackEnd.Faults.On("community", "", new Fault.Slow(60))) SignIn();

            void SignOut()
            {
                Wait(journey, Services.Current!.Get<ILoginUtility>().AttemptLogout());
                ComeBack();
                journey.WaitFor("the service does not know the reader", () => IsShown(blocked));
            }

            void SignIn()
            {
                Wait(journey, Services.Current!.Get<ILoginUtility>().AttemptLogin());
                journey.WaitFor("the posts are gone", () => !IsShown(blocked), seconds: 5);
            }

            void ComeBack()
            {
                journey.Tap("MainNavigationBar/Card/Home");
                journey.WaitFor(UiScreenType.FieldUi);
                journey.Tap("MainNavigationBar/Card/Community");
                journey.WaitFor(UiScreenType.Community);
            }
        }
        using var later = new Journey(data: data, services: services);
        later.Find("Intro/Start");
        later.BackEnd.Faults.Offline();
        GoToCommunity(later);
        later.WaitFor("posts from before are there", static () => Tiles.Count > 0);
        Assert.False(IsShown(blocked));

        static bool IsShown(string user) => Tiles.Exists(tile => tile.Post!.VessaroUser!.UserId == user);

        static void Wait(Journey journey, Task work)
        {
            journey.WaitFor("it has ended", () => work.IsCompleted);
            work.GetAwaiter().GetResult();
        }
    }

    /// <summary>Whoever signs in to block somebody asks for the list at the same time.</summary>
    [Fact]
    public void A_list_of_blocked_users_that_is_older_than_a_block_does_not_undo_it()
    {
        using var journey = new Journey();
        AccountTests.SignIn(journey);
        GoToPosts(journey);
        var (user, services) = (Tiles[0].Post!.VessaroUser!, Services.Current!);
        journey.BackEnd.Faults.On("community", "/api/v1/user/blocked-users", new Fault.Slow(2), times: 1);
        services.Get<IBlockedUsers>().RequestBlockedUsers();
        HandClock.Advance(1);
        var blocking = services.Get<IBlockingUserUtility>().BlockUser(user.UserId, user.UserName);
        journey.WaitFor("the user is blocked", () => blocking.IsCompleted, seconds: 0.5);
        HandClock.Advance(3);
        Assert.True(services.Get<BlockedPeople>().Contains(user.UserId));
    }

    /// <summary>Networks in trains and hotels answer with a log-in page of their own.</summary>
    [Fact]
    public void A_like_that_does_not_arrive_is_reported_to_the_child()
    {
        using var journey = new Journey();
        AccountTests.SignIn(journey);
        GoToPosts(journey);
        journey.BackEnd.Faults.On("community", "/api/v1/reactions", new Fault.LogInPage());
        journey.Tap(Tiles[0]);
        journey.WaitFor(UiScreenType.RemoteUserCreationContent);
        journey.Tap("Like");
        journey.WaitFor("the child is told", () => Scenes.FindAll<Label>().Exists(static label => label.Text == "Your thumbs up didn’t arrive"),
            seconds: 3);
        Assert.Equal("0", Scenes.FindAny<NavigationScreenRemoteUserCreation>()!.LikeCounter.Text);
    }

    [Theory]
    [InlineData("like", "stays", "Your thumbs up didn’t arrive")]
    [InlineData("like", "leaves", "Your thumbs up didn’t arrive")]
    [InlineData("like", "signs out", null)]
    [InlineData("like", "the answer is lost", null)]
    [InlineData("block", "stays", "This player couldn’t be blocked")]
    [InlineData("block", "leaves", "This player couldn’t be blocked")]
    [InlineData("block", "signs out", null)]
    [InlineData("block", "the answer is lost", "You won’t see this player any more")]
    [InlineData("unblock", "stays", "This player is still blocked")]
    [InlineData("unblock", "leaves", "This player is still blocked")]
    [InlineData("unblock", "the answer is lost", null)]
    public void A_child_that_has_gone_on_hears_what_has_failed(string deed, string meanwhile, string? told)
    {
        using var journey = new Journey();
        AccountTests.SignIn(journey);
        GoToPosts(journey);
        Begin();
        var faults = journey.BackEnd.Faults;
        var isLike = deed == "like";
        faults.On("community", isLike ? "/api/v1/reactions/add" : $"/api/v1/user/{deed}",
            meanwhile == "the answer is lost" ? new Fault.Lost() : new Fault.Status(500));
        // how things stand is known late
        faults.On("community", isLike ? "/api/v1/reactions/my" : "/api/v1/user/blocked-users", new Fault.Slow(4));
        journey.Tap(deed switch { "like" => "Like", "block" => "EllipsisMenuItem(Clone)", _ => "Unblock" });
        if (meanwhile != "stays")
        {
            Services.Current!.Get<INavigationController>().RequestChangeScreen(UiScreenType.FieldUi);
            journey.WaitFor(UiScreenType.FieldUi);
        }
        if (meanwhile == "signs out")
        {
            var end = Services.Current!.Get<ILoginUtility>().AttemptLogout();
            journey.WaitFor("the child is signed out", () => end.IsCompleted, seconds: 2);
        }
        HandClock.Advance(5);
        Assert.Equal(told, Scenes.FindAny<News>()!.Object.AllBelow<Label>().FirstOrDefault()?.Text);

        void Begin()
        {
            if (deed == "unblock")
            {
                var user = Tiles[0].Post!.VessaroUser!;
                var blocking = Services.Current!.Get<IBlockingUserUtility>().BlockUser(user.UserId, user.UserName);
                journey.WaitFor("somebody is blocked", () => blocking.IsCompleted);
                Services.Current!.Get<INavigationController>().RequestChangeScreen(UiScreenType.BlockedAccounts);
                journey.WaitFor(UiScreenType.BlockedAccounts);
                journey.Find("Unblock");
                return;
            }
            journey.Tap(Tiles[0]);
            journey.WaitFor(UiScreenType.RemoteUserCreationContent);
            if (deed == "block") journey.Tap("Ellipsis");
            HandClock.Advance(1);
        }
    }

    [Fact]
    public void What_a_grown_up_refuses_disappears_at_the_next_visit_and_does_not_come_back_without_a_network()
    {
        var data = Path.Combine(services, "user");
        string refused;
        using (var journey = new Journey(data: data, services: services))
        {
            GoToPosts(journey);
            refused = Tiles[0].Post!.VessaroPostId;
            journey.Tap(Tiles[0]);
            journey.WaitFor(UiScreenType.RemoteUserCreationContent);
            journey.Tap("Keep");
            journey.Tap("RemoteUserCreationContent/Back");
            journey.WaitFor(UiScreenType.Community);
            journey.Tap("Posts/Favorites");
            WaitForPage<NavigationScreenFavoritedUserCreationsOverview>(journey, count: 1);
            journey.Tap("FavoritedUserCreationContent/Back");
            Refuse(journey, refused);
            journey.Tap("MainNavigationBar/Card/Home");
            journey.WaitFor(UiScreenType.FieldUi);
            journey.Tap("MainNavigationBar/Card/Community");
            journey.WaitFor(UiScreenType.Community);
            journey.WaitFor("it is gone", () => Tiles.TrueForAll(tile => tile.Post!.VessaroPostId != refused), seconds: 5);
            HandClock.Advance(1);
        }
        using var later = new Journey(data: data, services: services);
        later.Find("Intro/Start");
        later.BackEnd.Faults.Offline();
        GoToCommunity(later);
        later.WaitFor("posts from before are there", static () => Tiles.Count > 0);
        Assert.DoesNotContain(Tiles, tile => tile.Post!.VessaroPostId == refused);
        later.Tap("Posts/Favorites");
        later.WaitFor(UiScreenType.FavoritedUserCreationContent);
        HandClock.Advance(5);
        Assert.Empty(Scenes.FindAny<NavigationScreenFavoritedUserCreationsOverview>()!.Object.AllBelow<RemoteUserCreationButton>());
    }

    [Fact]
    public void A_report_without_a_network_arrives_after_the_next_start_and_its_photo_stays_hidden_after_a_reset()
    {
        var data = Path.Combine(services, "user");
        string reported;
        using (var journey = new Journey(data: data, services: services))
        {
            GoToPosts(journey);
            reported = Tiles[0].Post!.VessaroPostId;
            journey.Tap(Tiles[0]);
            journey.WaitFor(UiScreenType.RemoteUserCreationContent);
            journey.BackEnd.Faults.Offline();
            journey.Tap("Ellipsis");
            HandClock.Advance(1);
            Hand.Tap(Scenes.FindAny<Menu>()!.Content.Children[^1].Rect);
            journey.WaitFor(UiScreenType.Popup);
            HandClock.Advance(0.5);
            Hand.Tap(Scenes.FindObject("BtnMOSK_INSPIRATION/Reportbutton")!.Rect);
            journey.WaitFor(UiScreenType.Community);
            HandClock.Advance(5);
            Services.Current!.Get<IDataManager>().DeleteUserStateDataStore();
        }
        using var later = new Journey(data: data, services: services);
        later.WaitFor("grown-ups hear of it",
            () => Directory.GetFiles(services, "community.json", SearchOption.AllDirectories) is [var file]
                && File.ReadAllText(file).Contains(reported, StringComparison.Ordinal));
        GoToPosts(later);
        Assert.DoesNotContain(Tiles, tile => tile.Post!.VessaroPostId == reported);
    }

    [Fact]
    public void What_a_child_has_reported_is_hidden_on_its_other_devices_among_the_challenges_creations_too()
    {
        string reported;
        using (var journey = new Journey(services: services))
        {
            AccountTests.SignIn(journey);
            GoToCommunity(journey);
            journey.Tap("WeeklyChallenge");
            var posts = WaitForPage<ScreenWeeklyChallengeOverview>(journey, count: 6);
            reported = posts.Object.FindBelow<RemoteUserCreationButton>()!.Post!.VessaroPostId;
            Services.Current!.Get<PostReports>().Report(reported);
            HandClock.Advance(2);
        }
        using var other = new Journey(services: services);
        AccountTests.SignIn(other);
        GoToCommunity(other);
        other.Tap("WeeklyChallenge");
        var shown = WaitForPage<ScreenWeeklyChallengeOverview>(other, count: 5);
        Assert.DoesNotContain(shown.Object.AllBelow<RemoteUserCreationButton>(), tile => tile.Post!.VessaroPostId == reported);
    }

    [Fact]
    public void A_report_that_waits_does_not_go_out_in_a_siblings_name()
    {
        const string post = "e274f0c8-c279-5ec1-9e26-9493ef878621";
        using var journey = new Journey(services: services);
        AccountTests.SignIn(journey, "Mika");
        using (journey.BackEnd.Faults.On("community", "/api/v1/posts/report", new Fault.Cut()))
        {
            Services.Current!.Get<PostReports>().Report(post);
            HandClock.Advance(1);
            var end = Services.Current.Get<ILoginUtility>().AttemptLogout();
            journey.WaitFor("Mika is gone", () => end.IsCompleted);
            AccountTests.SignInHere(journey, "Noor");
        }
        var noor = Services.Current.Get<IProfileServiceFacade>().UserID;
        var reports = "";
        journey.WaitFor("grown-ups hear of it", () => Directory.GetFiles(services, "community.json", SearchOption.AllDirectories) is [var file]
            && (reports = $"{JObject.Parse(File.ReadAllText(file))["Reports"]?[post]}").Length > 0);
        Assert.DoesNotContain(noor, reports);
    }

    [Fact]
    public void A_page_that_opened_without_a_network_fills_itself_when_there_is_one()
    {
        using var journey = new Journey();
        journey.Find("Intro/Start");
        using (journey.BackEnd.Faults.Offline())
        {
            GoToCommunity(journey);
            HandClock.Advance(10);
            Assert.Empty(Tiles);
        }
        journey.WaitFor("the pictures are there",
            () => Tiles is { Count: 6 } all && all.TrueForAll(static tile => tile.Animator.ActiveInScene), seconds: 10);
    }

    [Fact]
    public void Several_banners_cover_no_button()
    {
        using var journey = new Journey();
        GoToCommunity(journey);
        NavigationEventBus.OnNoInternetConnectionDetected.Publish();
        for (var i = 0; i < 2; i++)
        {
            HandClock.Advance(1);
            NavigationEventBus.OnNews.Publish(NotificationIdentifier.ServiceUnavailable, []);
        }
        HandClock.Advance(1);
        journey.Tap("ShowMyCreations", seconds: 1);
        journey.WaitFor(UiScreenType.LocalUserCreationOverview);
    }

    /// <summary>The page asks once more by itself, in vain.</summary>
    [Fact]
    public void A_community_that_fails_is_told_of_once_at_each_visit()
    {
        using var journey = new Journey();
        var told = new List<NotificationIdentifier>();
        using var news = NavigationEventBus.OnNews.Subscribe((banner, _) => told.Add(banner));
        journey.BackEnd.Faults.On("community", "/api/v1/posts", new Fault.Status(500));
        GoToCommunity(journey);
        HandClock.Advance(20);
        Assert.Equal([NotificationIdentifier.ServiceUnavailable], told);
        journey.Tap("MainNavigationBar/Card/Home");
        journey.WaitFor(UiScreenType.FieldUi);
        journey.Tap("MainNavigationBar/Card/Community");
        HandClock.Advance(20);
        Assert.Equal(2, told.Count);
    }

    [Fact]
    public void Whoever_asks_for_new_posts_is_told_each_time_that_none_come()
    {
        using var journey = new Journey();
        GoToCommunity(journey);
        journey.Tap("Posts/More");
        WaitForPage<NavigationScreenRemoteUserCreationOverview>(journey, count: 20);
        HandClock.Turn(TimeSpan.FromHours(1)); // the posts are to be asked for anew
        journey.BackEnd.Faults.On("community", "/api/v1/posts", new Fault.Status(500));
        var told = 0;
        using var news = NavigationEventBus.OnNews.Subscribe((_, _) => told++);
        for (var tap = 1; tap <= 2; tap++)
        {
            HandClock.Advance(10); // the button rests after each answer
            journey.Tap("Refresh");
            HandClock.Advance(10);
            Assert.Equal(tap, told);
        }
    }

    [Theory]
    [InlineData("/api/v1/posts")]
    [InlineData("/pictures")]
    public void A_session_that_ends_while_the_community_loads_is_not_taken_for_a_missing_network(string loading)
    {
        using var journey = new Journey();
        AccountTests.SignIn(journey);
        var isMissed = false;
        using var missed = NavigationEventBus.OnNoInternetConnectionDetected.Subscribe(() => isMissed = true);
        using (journey.BackEnd.Faults.On("community", loading, new Fault.Slow(1)))
        {
            GoToCommunity(journey);
            HandClock.Advance(0.5);
            var end = Services.Current!.Get<ILoginUtility>().AttemptLogout();
            journey.WaitFor("the session has ended", () => end.IsCompleted);
        }
        journey.WaitFor("the pictures are there",
            () => Tiles is { Count: 6 } all && all.TrueForAll(static tile => tile.Animator.ActiveInScene), seconds: 10);
        Assert.False(isMissed);
    }

    [Fact]
    public void A_like_after_the_end_of_the_session_is_not_taken_for_a_missing_network_either()
    {
        using var journey = new Journey();
        AccountTests.SignIn(journey);
        GoToPosts(journey);
        journey.Tap(Tiles[0]);
        journey.WaitFor(UiScreenType.RemoteUserCreationContent);
        var end = Services.Current!.Get<ILoginUtility>().AttemptLogout();
        journey.WaitFor("the session has ended", () => end.IsCompleted);
        var isMissed = false;
        using var missed = NavigationEventBus.OnNoInternetConnectionDetected.Subscribe(() => isMissed = true);
        journey.Tap("Like");
        journey.WaitFor("nobody can like it now", () => !Scenes.FindAny<NavigationScreenRemoteUserCreation>()!.LikeButton.Usable);
        Assert.False(isMissed);
    }

    [Theory]
    [InlineData("/api/v1/reactions/my")] // the old likes are not known yet
    [InlineData("/api/v1/reactions/add")]
    public void Neither_a_late_answer_nor_a_lost_one_takes_a_like_away(string path)
    {
        using var journey = new Journey();
        AccountTests.SignIn(journey);
        GoToPosts(journey);
        var hasFailed = false;
        using var failures = NavigationEventBus.OnRequestFailed.Subscribe(_ => hasFailed = true);
        journey.BackEnd.Faults.On("community", path, path.EndsWith("my", StringComparison.Ordinal) ? new Fault.Slow(3) : new Fault.Lost());
        journey.Tap(Tiles[0]);
        journey.WaitFor(UiScreenType.RemoteUserCreationContent);
        journey.Tap("Like");
        HandClock.Advance(5);
        Assert.Equal(("thumb-filled", false), (Scenes.FindAny<NavigationScreenRemoteUserCreation>()!.LikeIcon.Sprite!.Name, hasFailed));
    }

    [Fact]
    public void Whoever_likes_a_photo_that_is_gone_hears_of_it()
    {
        using var journey = new Journey();
        AccountTests.SignIn(journey);
        GoToPosts(journey);
        var post = Tiles[0].Post!.VessaroPostId;
        journey.Tap(Tiles[0]);
        journey.WaitFor(UiScreenType.RemoteUserCreationContent);
        HandClock.Advance(1);
        Refuse(journey, post);
        journey.Tap("Like");
        journey.WaitFor(UiScreenType.Community);
        journey.Find("NotificationPostGone(Clone)");
        Assert.DoesNotContain(Tiles, tile => tile.Post?.VessaroPostId == post);
    }

    /// <summary>The other device's change arrives while the post is open here.</summary>
    [Fact]
    public void A_favourite_of_another_device_stays_when_the_page_is_left()
    {
        using var journey = new Journey();
        GoToPosts(journey);
        var (data, post) = (Services.Current!.Get<IDataManager>(), Tiles[0].Post!.VessaroPostId);
        foreach (var isKept in (bool[])[true, false])
        {
            journey.Tap(Tiles[0]);
            journey.WaitFor(UiScreenType.RemoteUserCreationContent);
            if (isKept) data.AddFavoriteContent(post, "");
            else data.RemoveFavoriteContent(post);
            Assert.Equal(isKept, Scenes.FindAny<NavigationScreenRemoteUserCreation>()!.FavoriteBookmark.Active);
            HandClock.Advance(0.5);
            journey.Tap("RemoteUserCreationContent/Back");
            journey.WaitFor(UiScreenType.Community);
            Assert.Equal(isKept, data.IsContentFavorite(post));
            HandClock.Advance(0.5);
        }
    }

    /// <summary>A picture that fails once is asked for again at the next visit.</summary>
    [Fact]
    public void A_tile_whose_picture_did_not_come_has_it_at_the_next_visit()
    {
        using var journey = new Journey();
        journey.Find("Intro/Start");
        using (journey.BackEnd.Faults.On("community", "/pictures", new Fault.Status(500)))
        {
            GoToCommunity(journey);
            HandClock.Advance(5);
        }
        journey.Tap("MainNavigationBar/Card/Home");
        journey.WaitFor(UiScreenType.FieldUi);
        journey.Tap("MainNavigationBar/Card/Community");
        journey.WaitFor(UiScreenType.Community);
        journey.WaitFor("the pictures are there",
            () => Tiles is { Count: 6 } all && all.TrueForAll(static tile => tile.Animator.ActiveInScene), seconds: 10);
    }

    /// <summary>Refuses a photo on the grown-ups' page, where packaged ones stand only once somebody has reported them.</summary>
    private static void Refuse(Journey journey, string post)
    {
        var page = journey.BackEnd.AddressOf("community");
        using var client = new HttpClient(new SocketsHttpHandler { AllowAutoRedirect = false });
        using var report = new StringContent($$"""{"reportedObjectId": "{{post}}"}""", Encoding.UTF8, "application/json");
        client.PostAsync(page + "/api/v1/posts/report", report).Result.Dispose();
        Task.Run(() => PhotosPage.Judge(journey.BackEnd, client, post, "ReasonOther")).Wait();
    }

    /// <summary>Waits until the page shows <paramref name="count"/> creations and all visible ones have their pictures.</summary>
    private static T WaitForPage<T>(Journey journey, int count) where T : ContentOverview
    {
        journey.WaitFor($"{typeof(T).Name} shows {count} creations", () => Scenes.FindAny<T>() is { } page && !Journey.IsChangingScreen
            && page.Object.AllBelow<UserCreationButton>() is var tiles && tiles.Count == count
            && tiles.TrueForAll(static tile => !tile.IsSeen || tile.Animator.ActiveInScene));
        HandClock.Advance(2);
        return Scenes.FindAny<T>()!;
    }

    private static List<RemoteUserCreationButton> Tiles =>
        Scenes.FindAny<NavigationScreenCommunity>()!.Object.AllBelow<RemoteUserCreationButton>();

    private static void GoToCommunity(Journey journey)
    {
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        journey.Tap("MainNavigationBar/Card/Community");
        journey.WaitFor(UiScreenType.Community);
    }

    private static void GoToPosts(Journey journey)
    {
        GoToCommunity(journey);
        journey.WaitFor("the pictures are there",
            () => Tiles is { Count: 6 } all && all.TrueForAll(static tile => tile.Animator.ActiveInScene));
    }
}
