using System.Globalization;
using App;
using App.Creations.Sharing;
using App.Data;
using App.Utility;
using Engine.Objects;
using Engine.Time;

namespace Journeys.Walks.Family;

/// <summary>
/// Remembers what each child has earned, built and made, and compares it with what the device shows: everybody has exactly that, and
/// nobody sees, loses or shares what is another's.
/// </summary>
internal sealed class FamilyTruth : WalkTruth
{
    private readonly FamilyWalk walk;

    /// <summary>By account.</summary>
    private readonly Dictionary<string, Things> accounts = [];
    private readonly HashSet<string> deleted = [];

    /// <summary>Those who have reported each post; empty for nobody.</summary>
    private readonly Dictionary<string, HashSet<string>> reporters = [];
    private readonly Dictionary<string, Device> devices = new() { [FamilyWalk.FirstDevice] = new(), [FamilyWalk.SecondDevice] = new() };

    public FamilyTruth(FamilyWalk walk) : base(walk)
    {
        this.walk = walk;
        Community = new(walk, static () => FamilyWalk.Account);
        Community.Listen();
    }

    public CommunityWishes Community { get; }

    /// <summary>The accounts whose permission has changed; a device hears of it with its next token.</summary>
    public HashSet<string> Permissions { get; } = [];

    /// <summary>Whether every device has sent all that the child here has done, or would have if it were asked.</summary>
    public bool IsSure => !devices.Values.Any(device => device.Doubts.Contains(Here.Owner));
    public bool HasDoubts => devices.Values.Any(device => device.Doubts.Except(deleted).Any());

    /// <summary>The titles of the creations on this device.</summary>
    public IReadOnlyList<string> Titles => [.. Here.Makers.Keys];

    /// <summary>Whether the account that is signed in on this device was deleted on the other one.</summary>
    public bool IsOwnerDeleted => deleted.Contains(Here.Owner);
    private bool IsSignInOver => Clock.UtcNow - Here.LastSync > TimeSpan.FromDays(89);

    private static IDataManager Kept => Walk.Get<IDataManager>();
    private Device Here => devices[walk.DeviceInUse];
    private Things Mine => Here.Owner.Length > 0 ? accounts[Here.Owner] : Here.Loose;

    public void Earned(int coins) => Mine.Coins += coins;
    public void Learnt(string exercise) => Add(static things => things.Exercises, exercise);
    public void Added(string set)
    {
        if (Here is { Owner.Length: > 0, Unheard: { } known } && RemovedElsewhere(known).Contains(set)) Here.Unsure.Add(set);
        Add(static things => things.Sets, set);
    }

    public void Made(string title) => Here.Makers[title] = Here.Owner;
    public void Discarded(string title) => Here.Makers.Remove(title);
    public void HasVideo(string set) => Here.Videos.Add(set);

    public void Removed(string set)
    {
        if (Here.Owner.Length > 0) Mine.Sets[set] = Mine.Sets.GetValueOrDefault(set).RemovedNow();
        else Mine.Sets.Remove(set); // only from the display
        if (Here.Shown is { } shown) shown.Sets[set] = shown.Sets.GetValueOrDefault(set).RemovedNow();
        if (FamilyWalk.Exercises.TryGetValue(set, out var number) && $"{number}" is var exercise && Mine.Exercises.ContainsKey(exercise))
        {
            if (Here.Owner.Length > 0) Mine.Exercises[exercise] = Mine.Exercises[exercise].RemovedNow();
            else Mine.Exercises.Remove(exercise);
            if (Here.Shown is { } others) others.Exercises[exercise] = others.Exercises.GetValueOrDefault(exercise).RemovedNow();
        }
        Here.Places.Remove(set);
        Here.New.Remove(set);
        Here.Unsure.Remove(set);
        if (!Here.Children.Any(child => child != Here.Owner && There(Here.Known[child].Sets).Contains(set))) Here.Videos.Remove(set);
    }

    public void Built(string set, int place)
    {
        if (Here.Unsure.Remove(set) || place > Here.Places.GetValueOrDefault(set, -1)) Here.New.Add(set);
        Here.Places[set] = place;
    }

    /// <summary>In a visit that began before the child had signed in. What the child has built before may be further on.</summary>
    public void BuiltOn(string set, int place) => Here.Places[set] = Math.Max(place, Here.Places.GetValueOrDefault(set, -1));

    public void Marked(string post, bool isKept)
    {
        if (isKept) Add(static things => things.Favourites, post);
        else if (Here.Owner.Length == 0) Mine.Favourites.Remove(post); // only from the display
        else Mine.Favourites[post] = Mine.Favourites.GetValueOrDefault(post).RemovedNow();
        if (!isKept && Here.Shown is { } shown) shown.Favourites[post] = shown.Favourites.GetValueOrDefault(post).RemovedNow();
    }

    public void Reported(string post) =>
        (reporters.TryGetValue(post, out var known) ? known : reporters[post] = []).Add(Here.Owner);

    public void Finished(string set, int place)
    {
        // Who opens a set that is finished has not built it.
        if (place > Here.Places.GetValueOrDefault(set, -1)) Learnt($"{FamilyWalk.Exercises[set]}");
        Built(set, place);
    }

    /// <summary>Nobody knows from now on what the device has sent.</summary>
    public void Doubt()
    {
        if (Here.Owner.Length > 0) Here.Doubts.Add(Here.Owner);
    }

    /// <summary>All that the device has is in the cloud, and the other way round.</summary>
    public void HasSynced()
    {
        Here.LastSync = Clock.UtcNow;
        Here.Doubts.Remove(Here.Owner);
        if (Here.Unheard is { } known && Here.Owner.Length > 0) Hear(known);
        Here.Unheard = null;
    }

    /// <summary>
    /// A restart and a sync leave signed in whoever was so before. But a sign-in that nobody uses ends after 90 days.
    /// </summary>
    public void CheckOwner()
    {
        if (FamilyWalk.Account.Length == 0 && IsSignInOver) return;
        if (Here.Owner != FamilyWalk.Account && !IsOwnerDeleted)
            Find("Somebody else is signed in", $"{FamilyWalk.Account}, not {Here.Owner}");
    }

    /// <summary>What is done from now on belongs to the child who is signed in by now.</summary>
    public void Follow()
    {
        var account = FamilyWalk.Account;
        if (account == Here.Owner) return;
        if (IsOwnerDeleted && !IsSignInOver) Deleted(); // else the device does not hear of it
        else if (Here.Owner.Length > 0) SignedOut();
        if (account.Length > 0) SignedIn(account);
    }

    private void SignedIn(string account)
    {
        if (!accounts.TryGetValue(account, out var own)) accounts.Add(account, own = new());
        var (places, loose) = (Here.PlacesOf.GetValueOrDefault(account) ?? [], Here.Loose);
        foreach (var set in Here.New)
            places[set] = Math.Max(places.GetValueOrDefault(set, -1), Here.Places[set]);
        (Here.Owner, Here.Places, Here.Loose, Here.New, Here.LastSync) = (account, places, new(), [], Clock.UtcNow);
        var known = Here.Known.GetValueOrDefault(account) ?? new();
        known.Add(loose);
        (Here.Unheard, Here.Shown) = (known, null);
        Here.Children.Add(account);
        own.Add(loose);
    }

    private void SignedOut()
    {
        if (Here.Unheard is { } known) Here.Unsure.UnionWith(RemovedElsewhere(known));
        Left();
        Here.PlacesOf[Here.Owner] = new(Here.Places); // they stay on display
        Here.LandsOf[Here.Owner] = (Describe(Mine.Sets), [.. Lands]);
        Here.Shown = Here.Known[Here.Owner].Clone();
        (Here.Owner, Here.New) = ("", []);
    }

    /// <summary>The device knows what its child has now, and hears later of what happens on the other one.</summary>
    public void Left()
    {
        if (Here.Owner.Length > 0 && !IsOwnerDeleted) Here.Known[Here.Owner] = Here.Unheard ?? Mine.Clone();
        Here.Unheard = null;
    }

    /// <param name="told">What the question has said.</param>
    public void Reset(string told)
    {
        // If several children use the device, a creation that nobody has signed may be anybody's. Whoever has tried to share it has signed it
        // as soon as the photo has arrived, of which only the app hears.
        foreach (var (title, maker) in Here.Makers.ToArray())
            if (maker.Length == 0 ? Here.Children.Count < 2 || HasArrived(title) : maker == Here.Owner) Here.Makers.Remove(title);
        var exception = "MOSK_SETTINGS/Reset popup body" + (Here.Owner.Length > 0 ? "" : " logged out");
        if (Here.Makers.ContainsValue("") && !told.Contains(exception.Localize()))
            Find("A reset keeps creations that it has said to delete", Join(Here.Makers.Keys));
        (Here.Places, Here.New) = ([], []);
        Here.Unsure.Clear();
        Here.Videos.Clear();
        Here.Shown?.Reset();
        if (Here.Owner.Length == 0) Here.Loose = new();
        else Mine.Reset();

        bool HasArrived(string title) => Here.Tried.GetValueOrDefault(title) == Here.Owner
            && Kept.GetUserCreations().Values.All(creation => creation.Title != title);
    }

    public void HasDeleted(string account) => deleted.Add(account);

    /// <summary>The account that was signed in here was deleted, with its photos; its creations belong to nobody.</summary>
    private void Deleted()
    {
        var account = Here.Owner;
        foreach (var title in Here.Makers.Keys.Where(title => Here.Makers[title] == account).ToArray())
        {
            Here.Makers[title] = "";
            Here.Shared.Remove(title);
        }
        (Here.Owner, Here.Places, Here.New, Here.Loose, Here.Unheard) = ("", [], [], new(), null);
        Here.PlacesOf.Remove(account);
        Here.Children.Remove(account);
    }

    /// <summary>False if another child has tried before, and nobody knows with what success.</summary>
    public bool MayTry(string title) => !Here.Tried.TryGetValue(title, out var child) || child == Here.Owner;

    /// <param name="state">Before the attempt.</param>
    /// <param name="mayShare">Whether a grown-up allows it.</param>
    /// <param name="isCertain">Whether the network works.</param>
    public void Shared(string title, SharingState state, bool mayShare, bool isCertain)
    {
        var (maker, child, wasShared) = (Here.Makers[title], Here.Owner, Here.Shared.Contains(title));
        var isAllowed = child.Length > 0 && (maker.Length == 0 || maker == child) && !wasShared && mayShare;
        var posts = walk.Posts.Where(post => post.Title == title).ToArray();
        var isNew = posts.Length > 0 && !wasShared;
        if (posts.Length > 1 || isNew && !isAllowed && !Here.Tried.ContainsKey(title))
            Find("Sharing: a photo too many is online", $"{title}: {posts.Length}, {isAllowed}");
        if (isNew && posts[0].Owner != child) Find("Sharing: under another name", title);
        if (isCertain && !Permissions.Contains(child))
        {
            if (!Here.Tried.ContainsKey(title) && state == SharingState.Unshared != isAllowed)
                Find("Sharing: offered to others than the maker, or not offered", $"{title}: {state}");
            if (isAllowed && !isNew) Find("Sharing: a photo is not online", title);
        }
        if (isNew)
        {
            Here.Shared.Add(title);
            Here.Makers[title] = child;
        }
        else if (isAllowed) Here.Tried[title] = child;
    }

    /// <summary>Compares all that belongs to the child with what the device shows.</summary>
    public void Compare()
    {
        foreach (var set in Here.Videos)
            if (!FamilyWalk.HasVideo(set)) Find("A video is gone with the set of another child", set);
        if (walk.Posts.Any(post => deleted.Contains(post.Owner)) || deleted.Any(walk.HasState))
            Find("Something of a deleted account is still online", string.Join(' ', deleted));
        foreach (var (post, accounts) in walk.Reports)
            foreach (var another in accounts.Except(reporters.GetValueOrDefault(post) ?? []).Select(walk.Accounts.Find))
                if (another is not null) Find("A photo is reported in another child's name", $"{post} {another.Nickname}");
        if (Here.Owner.Length > 0 && !IsSure) CompareRoughly();
        else if (!walk.Until(IsSame, 20)) foreach (var (what, kept, due) in Differences())
            Find($"{what}: others than {(Here.Owner.Length > 0 ? "the child's" : "those of nobody")}",
                $"{kept}, not {due}, on device {walk.DeviceInUse}, {walk.Accounts.Find(Here.Owner)?.Nickname}");
    }

    public override void StartAgain()
    {
        base.StartAgain();
        Community.Listen();
        if (Here.Owner.Length > 0 && !IsOwnerDeleted) Here.Unheard = Here.Known.GetValueOrDefault(Here.Owner) ?? Mine.Clone();
    }

    protected override void CheckMore()
    {
        Community.Check();
        Claim(Screen == UiScreenType.SettingsForGrownUps && !walk.HasGrownUp, "A child is in the settings for grown-ups", 5);
        Claim(Screen != UiScreenType.SettingsForGrownUps && walk.IsAboutAccount && Scenes.FindObject("Open it again") is not null,
            "A child can open the account's page", 2);
    }

    private void Add(Func<Things, Dictionary<string, Times>> choose, string name)
    {
        var next = Math.Max(choose(Here.Unheard ?? Mine).GetValueOrDefault(name).Next,
            Here.Shown is { } shown ? choose(shown).GetValueOrDefault(name).Next : 0);
        foreach (var things in (Things?[])[Mine, Here.Unheard, Here.Shown])
            if (things is not null) choose(things)[name] = choose(things).GetValueOrDefault(name).AddedAt(next);
    }

    /// <summary>Steps are lost with a set that was removed on the other device.</summary>
    private void Hear(Things known)
    {
        foreach (var set in RemovedElsewhere(known)) Here.Places.Remove(set);
    }

    private IEnumerable<string> RemovedElsewhere(Things known) =>
        from one in accounts[Here.Owner].Sets
        let before = known.Sets.GetValueOrDefault(one.Key)
        where before.Added > 0 && one.Value.Removed > before.Removed && before.Added < one.Value.Removed
        select one.Key;

    /// <summary>As long as something may be on its way, there is nothing that the child has not done.</summary>
    private void CompareRoughly()
    {
        var foreign = Kept.GetDigitalCollection().Select(static set => set.Sku).Where(Kept.IsInDigitalCollection).Except(Mine.Sets.Keys)
            .Concat(Kept.GetCompletedExercises().Select(static one => one.UID.ToString(CultureInfo.InvariantCulture))
                .Except(Mine.Exercises.Keys)).ToArray();
        foreign = [.. foreign, .. Favorites.Except(Mine.Favourites.Keys)];
        if (foreign.Length > 0 || Kept.GetTotalCoinCount() > Mine.Coins)
            Find("The child has something of others", $"{Join(foreign)}, {Kept.GetTotalCoinCount()} coins of {Mine.Coins}");
    }

    private static IEnumerable<string> Favorites => Kept.GetFavorites().Select(static favorite => favorite.GetIdentifier());

    private bool IsSame() => !Differences().Any();

    private IEnumerable<(string What, string Kept, string Due)> Differences()
    {
        List<(string What, string Kept, string Due)> all =
        [
            ("Coins", $"{Kept.GetTotalCoinCount()}", $"{Mine.Coins}"),
            ("Creations", Join(Kept.GetUserCreations().Values.Select(static one => one.Title!)), Join(Here.Makers.Keys)),
            ("Steps", Join(FamilyWalk.Paths.Keys.Select(static set => $"{set}:{FamilyWalk.PlaceIn(set)}")),
                Join(FamilyWalk.Paths.Keys.Select(set => $"{set}:{PlaceDue(set)}"))),
        ];
        // After a sign-out the last child's sets and exercises stay on display.
        if (Here.Owner.Length > 0) all.AddRange([
            ("Sets", Join(Kept.GetDigitalCollection().Select(static set => set.Sku).Where(Kept.IsInDigitalCollection)),
                Join(There(Mine.Sets))),
            ("Exercises", Join(Kept.GetCompletedExercises().Select(static one => one.UID.ToString(CultureInfo.InvariantCulture))),
                Join(There(Mine.Exercises))),
            ("Favourites", Join(Favorites), Join(There(Mine.Favourites))),
            ("Lands", string.Join(' ', Lands), LandsDue()),
        ]);
        return all.Where(static one => one.Kept != one.Due);
    }

    private static IEnumerable<string> Lands => Kept.GetActiveBiomeStates().Select(static land => $"{land.BiomeType}");

    /// <summary>Whoever comes back finds them in the same order, unless the sets have changed meanwhile.</summary>
    private string LandsDue()
    {
        if (!Here.LandsOf.TryGetValue(Here.Owner, out var before) || before.Sets != Describe(Mine.Sets)) return string.Join(' ', Lands);
        return string.Join(' ', before.Lands.Intersect(Lands).Concat(Lands.Except(before.Lands)));
    }

    private static string Describe(Dictionary<string, Times> sets) => Join(sets.Select(static one => $"{one}"));

    private int PlaceDue(string set) =>
        Here.Unsure.Contains(set) ? FamilyWalk.PlaceIn(set) : Here.Places.GetValueOrDefault(set, -1);

    private static IEnumerable<string> There(Dictionary<string, Times> all) =>
        all.Where(static one => one.Value.Added > one.Value.Removed).Select(static one => one.Key);

    private static string Join(IEnumerable<string> all) => string.Join(' ', all.Order(StringComparer.Ordinal));

    /// <summary>By the devices' clocks, which may be wrong: of what two devices have done, the later one counts.</summary>
    private readonly record struct Times(long Added, long Removed)
    {
        /// <summary>Later than what the device knows.</summary>
        public long Next => Math.Max(Clock.UtcNow.Ticks, Math.Max(Added, Removed) + 1);

        public Times AddedAt(long time) => this with { Added = Math.Max(Added, time) };
        public Times RemovedNow() => this with { Removed = Next };
    }

    private sealed class Things
    {
        public int Coins { get; set; }
        public Dictionary<string, Times> Sets { get; private init; } = [];
        public Dictionary<string, Times> Exercises { get; private init; } = [];
        public Dictionary<string, Times> Favourites { get; private init; } = [];

        private Dictionary<string, Times>[] All => [Sets, Exercises, Favourites];

        public Things Clone() =>
            new() { Coins = Coins, Sets = new(Sets), Exercises = new(Exercises), Favourites = new(Favourites) };

        public void Add(Things loose)
        {
            Coins += loose.Coins;
            foreach (var (own, more) in All.Zip(loose.All))
                foreach (var (name, times) in more)
                    own[name] = own.GetValueOrDefault(name).AddedAt(times.Added);
        }

        public void Reset()
        {
            Coins = 0;
            foreach (var all in All)
                foreach (var name in all.Keys.ToArray()) all[name] = all[name].RemovedNow();
        }
    }

    private sealed class Device
    {
        /// <summary>The account that is signed in; empty if there is none.</summary>
        public string Owner { get; set; } = "";

        /// <summary>When its child has last synced or signed in.</summary>
        public DateTime LastSync { get; set; }

        /// <summary>All accounts that were signed in on it.</summary>
        public HashSet<string> Children { get; } = [];

        /// <summary>What was earned while nobody was signed in.</summary>
        public Things Loose { get; set; } = new();

        /// <summary>The steps on display, by set; while nobody is signed in those of the last child.</summary>
        public Dictionary<string, int> Places { get; set; } = [];

        /// <summary>The sets that were built since the last sign-out.</summary>
        public HashSet<string> New { get; set; } = [];

        /// <summary>
        /// The sets that were removed on the other device, of which this one may have heard before its child signed out, or not. Whether
        /// their steps are still there depends on that.
        /// </summary>
        public HashSet<string> Unsure { get; } = [];

        /// <summary>The steps of each account that is not signed in.</summary>
        public Dictionary<string, Dictionary<string, int>> PlacesOf { get; } = [];

        /// <summary>The sets of each account that has left, and the lands on which they stood.</summary>
        public Dictionary<string, (string Sets, string[] Lands)> LandsOf { get; } = [];

        /// <summary>What each account had when it was last used here.</summary>
        public Dictionary<string, Things> Known { get; } = [];

        /// <summary>The makers of the creations, by title; empty for nobody.</summary>
        public Dictionary<string, string> Makers { get; } = [];
        public HashSet<string> Shared { get; } = [];

        /// <summary>The sets whose video is on the device, and somebody has them.</summary>
        public HashSet<string> Videos { get; } = [];

        /// <summary>The photos that may be online, or on their way, and who has shared them.</summary>
        public Dictionary<string, string> Tried { get; } = [];

        /// <summary>The accounts of which the device may have something that the cloud does not have.</summary>
        public HashSet<string> Doubts { get; } = [];

        /// <summary>What stays on display of the last child; null while somebody is signed in.</summary>
        public Things? Shown { get; set; }

        /// <summary>What the device knew when it last heard of the child's other device; null once it has heard of it again.</summary>
        public Things? Unheard { get; set; }
    }
}
