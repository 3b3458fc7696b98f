using System.Globalization;
using App;
using App.AccountService;
using App.Creations.Community;
using App.Creations.Own;
using App.Creations.SocialContent;
using App.Creations.Tiles;
using App.Data;
using App.Data.UserCreations;
using App.Data.UserData;
using App.Field.Catalogue;
using App.Field.Home;
using App.Field.Training;
using App.Play.Centre;
using App.Settings;
using App.Settings.Account;
using App.UI.Navigation;
using App.UI.Texts;
using App.Utility;
using App.Utility.Texts;
using Engine.Content;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using Newtonsoft.Json.Linq;
using ServiceSdk.Windows;

namespace Journeys.Walks.Field;

/// <summary>Compares what the screens show with what the device and the services keep.</summary>
internal sealed class FieldTruth : WalkTruth
{
    private const double LongestLoading = 30;
    private readonly FieldWalk walk;

    /// <summary>The coins that each account has earned; those of nobody go to the next who signs in.</summary>
    private readonly Dictionary<string, int> earned = [];

    /// <summary>The authors of the posts that have been seen.</summary>
    private readonly Dictionary<string, string> authors = [];

    /// <summary>The posts by creation, and those whose creations were deleted since.</summary>
    private readonly Dictionary<string, string> shared = [];
    private readonly HashSet<string> left = [];

    /// <summary>The weeks in which photos were taken for a challenge, by creation, and those in which a challenge was opened.</summary>
    private readonly Dictionary<int, string> challenges = [];
    private readonly HashSet<string> seenChallenges = [];

    /// <summary>The sets and the order of the lands in which they stood when each child left the device.</summary>
    private readonly Dictionary<string, (string Sets, string Lands)> fields = [];
    private string child = "";
    private string? lastOwned;
    private double childSince;

    public FieldTruth(FieldWalk walk) : base(walk)
    {
        this.walk = walk;
        Community = new(walk, static () => FieldWalk.Account ?? "");
        FollowResets();
    }

    private const string Shared = "shared photos";

    /// <summary>The languages of the packaged posts' titles.</summary>
    private static readonly ILookup<string, string> titles = Packaged.Named("post").Where(static name =>
        name.StartsWith("community/", StringComparison.Ordinal))
        .SelectMany(static name => ((JObject)Packaged.Read(name, JObject.Parse)!["title"]!).Properties())
        .ToLookup(static title => $"{title.Value}", static title => title.Name);

    public CommunityWishes Community { get; }

    private static string ThisWeek => $"{ISOWeek.GetYear(Clock.UtcNow)}-{ISOWeek.GetWeekOfYear(Clock.UtcNow)}";
    private static IDataManager Data => Walk.Get<IDataManager>();

    /// <summary>Whether the network has been well since half a minute before the page was opened.</summary>
    private bool IsWell => walk.WellSince == 0 || walk.WellSince + 30 < ScreenSince;

    private static IEnumerable<string> Owned => Data.GetMoskContentData().Values
        .Where(static set => !set.IsHidden && Data.IsInDigitalCollection(set.ContentIdentifier))
        .Select(static set => set.SkuNumber).Distinct();

    /// <summary>All that must survive the program's end.</summary>
    public static Dictionary<string, string> Kept() => new()
    {
        ["sets"] = Join(Owned),
        ["favourites"] = Join(Data.GetFavorites().Select(static one => one.GetIdentifier())),
        ["creations"] = Join(Data.GetUserCreations().Keys.Select(static one => $"{one}")),
        // One that waits to be shared is sent again at once.
        [Shared] = Join(Data.GetUserCreations().Values.Select(static one => one.ShareData?.Id).Where(static id => id is { Length: > 0 })!),
        ["titles"] = Join(Data.GetUserCreations().Select(static one => $"{one.Key}:{TitleOf(one.Value)}")),
        ["photos"] = Join(Data.GetUserCreations().Keys.Where(Data.UserCreationHasPhoto).Select(static one => $"{one}")),
        ["coins"] = $"{Data.GetTotalCoinCount()}",
        ["reported posts"] = Join(Data.GetReportedPosts()),
        ["language"] = LocalizationManagerFacade.CurrentLocale.ToString(),
    };

    public void Earn(int coins)
    {
        earned[child] = earned.GetValueOrDefault(child) + coins;
        Data.AddToTotalCoinCount(coins);
        Data.SaveUserState();
    }

    public override void StartAgain()
    {
        base.StartAgain();
        childSince = 0;
        FollowResets();
    }

    /// <param name="before">What was kept when the program ended.</param>
    public void CompareWith(Dictionary<string, string> before)
    {
        var kept = Kept();
        foreach (var (what, value) in before)
            if (what == Shared ? !value.Split(' ').All(kept[what].Contains) : kept[what] != value) Find($"Lost with the program: {what}", $"{value} became {kept[what]}");
    }

    /// <summary>Looks for photos that are online although no creation knows them. Those of deleted creations stay online.</summary>
    public void CheckPhotos()
    {
        if (walk.Posts.Count() > walk.Wishes) Find("Photo: more are online than were shared", $"{walk.Posts.Count()}, not {walk.Wishes}");
        var known = Data.GetUserCreations().Values.Select(static creation => IdOf(creation.ShareData)).ToHashSet();
        foreach (var post in walk.Posts.Where(post => !known.Contains(post.Id) && !left.Contains(post.Id)))
            Find("Photo: online, but no longer the child's", $"{post.Title} {post.Id}");
    }

    /// <summary>What a child reports arrives, or still waits on the device.</summary>
    public void CheckReports()
    {
        var (arrived, waiting) = (walk.Community["Reports"], Walk.Get<CommunityRoom>().GetUnsentReports());
        var deleted = left.Union(shared.Values).Except(walk.Posts.Select(static post => post.Id));
        foreach (var post in Data.GetReportedPosts().Except(waiting).Except(deleted).Where(post => arrived?[post] is null))
            Find("Photo: reported, but nobody hears of it", post);
    }

    protected override void CheckMore()
    {
        foreach (var (creation, share) in Data.GetUserCreations().Select(static one => (one.Key, one.Value.ShareData)))
            if (share is not null) shared[$"{creation}"] = IdOf(share);
        foreach (var (creation, one) in Data.GetUserCreations())
            if (one.ChallengeId is { Length: > 0 }) challenges.TryAdd(creation, ThisWeek);
        Community.Check();
        CheckCoins();
        CheckSets();
        if (Journey.IsChangingScreen || Walk.Get<NavigationView>().GetScreenFromType(Screen).Object is not { ActiveInScene: true } shown)
            return;
        CheckTexts(shown);
        CheckTiles(shown);
        CheckScreen(shown);
    }

    /// <summary>The post's id, also if it is not known whether it has arrived.</summary>
    private static string IdOf(UserCreationShareData? share) => share is { Id.Length: > 0 } ? share.Id : share?.AttemptId ?? "";

    /// <summary>A creation without a title is shown with the usual one.</summary>
    private static string TitleOf(UserCreation creation) =>
        creation.Title is { Length: > 0 } title ? title : "MOSK_CREATIONS/Default Creation Title".Localize();

    private static string Join(IEnumerable<string> all) => string.Join(' ', all.Order());

    private void FollowResets()
    {
        Community.Listen();
        NavigationEventBus.OnResetProgress.Subscribe(() =>
        {
            earned[child] = 0;
            left.UnionWith(shared.Values);
        });
        NavigationEventBus.OnCreationDeleted.Subscribe(creation =>
        {
            if (shared.Remove(creation, out var post)) left.Add(post);
        });
    }

    private void ClaimSame(string what, IEnumerable<string> shown, IEnumerable<string> kept, double patience)
    {
        var (one, other) = (Join(shown), Join(kept));
        Claim(one != other, what, patience, $"shown: {one}; kept: {other}");
    }

    private void CheckTexts(SceneObject shown)
    {
        var complaint = "MOSK_UI/Notification No Internet".Localize();
        Claim(IsWell && shown.AllBelow<Label>().Any(label => label.Text == complaint), $"{Screen}: no internet, although it is there", 15);
        foreach (var text in Scenes.FindAll<Localize>())
            if (text.Term.Length > 0 && text.Get<Label>() is { } shownLabel)
                Claim(shownLabel.Markup != text.Term.Localize(), $"{Screen}: a text in another language: {text.Term}", 3,
                    shownLabel.Markup);
        foreach (var name in (string[])["Loading", "Loader"])
            foreach (var ring in shown.AllBelow<Component>().Select(static one => one.Object).Where(one => one.Name == name).Distinct())
                Claim(IsWell && ring.ActiveInScene, $"{Screen}: loads for ever", LongestLoading);
    }

    private void CheckTiles(SceneObject shown)
    {
        var posts = shown.AllBelow<RemoteUserCreationButton>();
        foreach (var tile in posts)
        {
            if (tile.Post is not { VessaroPostId: { } id } post) continue;
            if (post.VessaroUser?.UserId is { Length: > 0 } author) authors[id] = author;
            Claim(!walk.HadTrouble && tile.IsSeen && !tile.Animator.ActiveInScene, $"{Screen}: a post without its picture",
                LongestLoading, id);
            Claim(tile.FavoriteBookmark.Active != Data.IsContentFavorite(id), $"{Screen}: a wrong bookmark", 3, id);
            Claim(IsHidden(id), $"{Screen}: a reported post, or one of somebody blocked", 5, id);
        }
        Claim(posts.DistinctBy(static tile => tile.Post?.VessaroPostId).Count() != posts.Count, $"{Screen}: a post twice", 3);
        foreach (var tile in shown.AllBelow<LocalUserCreationButton>())
        {
            var uid = int.TryParse(tile.CreationId, CultureInfo.InvariantCulture, out var number) ? number : -1;
            Claim(Data.GetUserCreation(uid) is null, $"{Screen}: a creation that was deleted", 5, tile.CreationId);
            Claim(tile.IsSeen && !tile.Animator.ActiveInScene, $"{Screen}: a creation without its picture", 10, tile.CreationId);
        }
    }

    /// <summary>Whether the post was reported, or its author is blocked.</summary>
    private bool IsHidden(string id) =>
        Data.GetReportedPosts().Contains(id) || Walk.Get<BlockedPeople>().Contains(authors.GetValueOrDefault(id));

    private void CheckScreen(SceneObject shown)
    {
        switch (Screen)
        {
            case UiScreenType.FieldUi when Scenes.FindAny<SkuContainerView>() is { } field:
                ClaimSame("Home: other sets than the child has", field.Tiles.Select(static tile => tile.Identifier), Owned, 40);
                Claim(field.Tiles.Count == 0 != field.IsEmpty, "Home: neither sets nor the place for the first", 20);
                CheckLands(field);
                foreach (var tile in field.Tiles)
                    Claim(!tile.Content.Object.ActiveInScene || tile.Image.Sprite is null, "Home: a set without its picture", 40,
                        tile.Identifier);
                break;
            case UiScreenType.SetCatalogScreen: CheckCatalogue(shown); break;
            case UiScreenType.Community when IsWell:
                Claim(shown.AllBelow<RemoteUserCreationButton>().Count != 6, "Community: not six posts", LongestLoading,
                    $"{shown.AllBelow<RemoteUserCreationButton>().Count}");
                Claim(shown.AllBelow<CommunityWeeklyChallengeButton>() is [{ IsLoaded: true, NewContentIndicator.Active: false }]
                    && !seenChallenges.Contains(ThisWeek), "Community: a new challenge without its mark", 5, ThisWeek);
                break;
            case UiScreenType.WeeklyChallenge:
                seenChallenges.Add(ThisWeek);
                if (IsWell) ClaimSame("Challenge: others of the child's photos than those of this week",
                    shown.AllBelow<LocalUserCreationButton>().Select(static tile => tile.CreationId),
                    Data.GetUserCreations().Keys.Where(one => challenges.GetValueOrDefault(one) == ThisWeek).Select(static one => $"{one}"),
                    LongestLoading);
                break;
            case UiScreenType.RemoteUserCreationContent when IsWell && shown.AllBelow<NavigationScreenRemoteUserCreation>() is [var page]:
                Claim(titles[page.TitleLabel.Text] is var languages && languages.Any()
                    && !languages.Contains(LocalizationManagerFacade.CurrentLocale.ContentLocale),
                    "Post: a title in another language", 3, page.TitleLabel.Text);
                break;
            case UiScreenType.FavoritedUserCreationContent when IsWell:
                ClaimSame("Favourites: others than the child has", shown.AllBelow<RemoteUserCreationButton>()
                    .Select(static tile => tile.Post!.VessaroPostId), Data.GetFavorites().Select(static one => one.GetIdentifier())
                    .Where(id => !IsHidden(id)), LongestLoading);
                break;
            case UiScreenType.LocalUserCreationOverview:
                ClaimSame("Own creations: others than the child has", shown.AllBelow<LocalUserCreationButton>()
                    .Select(static tile => tile.CreationId), Data.GetUserCreations().Keys.Select(static uid => $"{uid}"), 10);
                break;
            case UiScreenType.LocalUserCreationContent: CheckCreation(shown); break;
            case UiScreenType.BlockedAccounts when IsWell && FieldWalk.Account is { Length: > 0 } account:
                var items = shown.AllBelow<BlockedAccountListItem>().Count;
                var blocked = walk.Community["Blocked"]?[account]?.Count() ?? 0;
                Claim(items != blocked, "Blocked accounts: others than are blocked", LongestLoading, $"shown: {items}; kept: {blocked}");
                break;
            case UiScreenType.PlayCenter when shown.AllBelow<NavigationScreenPlayCenter>() is [var center]:
                Claim(center.CoinScore.Text != $"{Data.GetTotalCoinCount()}", "Play: other coins than the child has", 5,
                    center.CoinScore.Text);
                break;
            case UiScreenType.PeltoAndSettings when shown.AllBelow<AccountPanel>() is [var panel]:
                var isSignedIn = FieldWalk.Account is { Length: > 0 };
                Claim(panel.loggedInView.Active != isSignedIn, "Menu: says wrongly whether somebody is signed in", 10);
                Claim(isSignedIn && panel.accountName.Text != Walk.Get<IProfileServiceFacade>().DisplayName, "Menu: another name", 10);
                Claim(IsWell && isSignedIn && panel.syncFailedView.Active, "Menu: progress is not sent, although it could be", 60);
                break;
            case UiScreenType.SettingsForGrownUps when shown.AllBelow<NavigationScreenForGrownUps>() is [var page]:
                var gate = Walk.Get<IUIManagerFacade>();
                Claim(page.ExperienceDataToggle.IsOn && !gate.HasTrackingConsent(), "Grown-ups: says that usage data are sent", 3);
                Claim(!page.ExperienceDataToggle.IsOn && gate.HasTrackingConsent() && gate.GetStatus() == AgeGateStatus.Adult,
                    "Grown-ups: says that no usage data are sent", 3);
                break;
            case UiScreenType.TrainingGroup:
                var set = shown.AllBelow<NavigationScreenTrainingGroup>().FirstOrDefault();
                Claim(set?.Exercises.Any(static exercise => !exercise.IsReady) == true, "Set: an exercise without its picture", 10);
                break;
        }
    }

    /// <summary>The lands stand in the order in which the child has found them, whoever was here meanwhile.</summary>
    private void CheckLands(SkuContainerView field)
    {
        if (FieldWalk.Account is not { Length: > 0 } account || Clock.Now - Math.Max(walk.LastDeed, childSince) < 40) return;
        if (Join(field.Tiles.Select(static tile => tile.Identifier)) != Join(Owned)) return; // a new set comes while the child watches
        // A set that was removed and added again may have brought a land anew.
        var (sets, lands) = (Join(Owned.Select(static set => $"{set} {Data.GetAddedToDigitalCollectionTime(set):s}")),
            string.Join(' ', field.Groups.Select(static group => group.BiomeType)));
        if (fields.TryGetValue(account, out var before) && before.Sets == sets)
            Claim(before.Lands != lands, "Home: the lands stand in another order", 10, $"{before.Lands} became {lands}");
        else fields[account] = (sets, lands);
    }

    private void CheckCatalogue(SceneObject shown)
    {
        foreach (var card in shown.AllBelow<CatalogCardView>())
        {
            Claim(card.UnlockedMark.Active != Data.IsInDigitalCollection(card.Sku), "Catalogue: a wrong mark", 3, card.Sku);
            Claim(!card.IsReady, "Catalogue: a set without its picture", 10, card.Sku);
        }
        if (shown.AllBelow<NavigationScreenSetCatalog>().FirstOrDefault() is not { } page) return;
        var wanted = page.SkuSearchField.SearchField.Text.Trim();
        var rows = page.ContentPopulator.Skus.SelectMany(static row => row).ToList();
        Claim(wanted.Length > 0 && rows.Count == 0 != page.FeedbackLabel.Object.Active, "Catalogue: neither sets nor a word about that", 2,
            wanted);
        Claim(wanted.Length == 0 && rows.Count == 0 && !page.SkuSearchField.SearchField.IsSelected, "Catalogue: empty without a search", 3);
        Claim(wanted.Length == 5 && Data.GetMoskContentDataByContentIdentifier(wanted) is { IsHidden: false, IsCollectible: false }
            && !rows.Contains(wanted), "Catalogue: a set is not found by its number", 2, wanted);
    }

    /// <summary>Compares what the page of an own creation says about its photo with what the community does with it.</summary>
    private void CheckCreation(SceneObject shown)
    {
        var page = shown.AllBelow<NavigationScreenLocalUserCreation>().FirstOrDefault();
        if (page is null || !IsWell || FieldWalk.Account is not { } account) return;
        var said = page.SharingView.StatusDescription is { Object.ActiveInScene: true } label ? label.Get<Label>()!.Text : "";
        Claim(said == "MOSK_UI/Email Sent".Localize() && walk.Accounts.Find(account) is { Refusals.Count: > 0 },
            "Own creation: waits for a grown-up who has said no", 60);
        Claim(said == "MOSK_INSPIRATION/Share error popup body".Localize() && walk.Wishes == 0,
            "Own creation: sharing has failed, although no photo was shared", 3);
        var creation = Data.GetUserCreations().Values.FirstOrDefault(one => one.Title == page.TitleLabel.Text);
        if (creation is null) return; // several may have the default title
        var mayShare = walk.Accounts.Find(account) is { MaySharePhotos: true };
        var term = (account, creation.ShareData) switch
        {
            ("", _) => "MOSK_UI/Login to Share with Friends",
            (_, { Id.Length: > 0 } share) when share.UserId != account => "MOSK_UI/Shared By Another Account",
            (_, { Id.Length: > 0 } share) => StateOf(share, mayShare),
            _ => "",
        };
        if (term.Length > 0 && Data.GetUserCreations().Values.Count(one => one.Title == creation.Title) == 1)
            Claim(said != term.Localize(), "Own creation: says something else than its photo's state", 30,
                $"{said}, not {term.Localize()}");
    }

    private string StateOf(UserCreationShareData share, bool mayShare)
    {
        if (walk.Posts.FirstOrDefault(post => post.Id == share.Id) is not { } post) return "";
        return !mayShare ? "MOSK_UI/Not Approved" : post.Judge(Clock.UtcNow).Status switch
        {
            "Approved" => "MOSK_UI/Shared",
            "Rejected" => "MOSK_UI/Not Approved",
            _ => "MOSK_UI/Waiting For Approval",
        };
    }

    /// <summary>Sets come and go only by what the child does, or with another child.</summary>
    private void CheckSets()
    {
        var owned = Join(Owned);
        if (owned != lastOwned && lastOwned is not null && Clock.Now - Math.Max(walk.LastDeed, childSince) > 30)
            Find("Sets: others without a reason", $"{lastOwned} became {owned}");
        lastOwned = owned;
    }

    private void CheckCoins()
    {
        if (FieldWalk.Account is not { } current) return;
        if (current != child)
        {
            childSince = Clock.Now;
            if (child.Length == 0)
            {
                earned[current] = earned.GetValueOrDefault(current) + earned.GetValueOrDefault("");
                earned[""] = 0;
            }
            child = current;
        }
        var (coins, due) = (Data.GetTotalCoinCount(), earned.GetValueOrDefault(child));
        Claim(IsWell && walk.WellSince + 60 < Clock.Now && coins != due, "Coins: others than were earned", 60, $"{coins}, not {due}");
    }
}
