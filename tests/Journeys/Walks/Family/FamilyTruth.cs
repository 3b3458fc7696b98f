using System.Globalization;
using App.Creations.Sharing;
using App.Data;
using LocalServices.Community;

namespace Journeys.Walks.Family;

/// <summary>
/// Remembers what each child has earned, built and made, and compares it with what the device shows: everybody has exactly that, and
/// nobody sees, loses or shares what is another's.
/// </summary>
internal sealed class FamilyTruth(FamilyWalk walk) : WalkTruth(walk)
{
    /// <summary>By account.</summary>
    private readonly Dictionary<string, Things> accounts = [];
    private readonly HashSet<string> deleted = [];
    private readonly Dictionary<string, Device> devices = new() { [FamilyWalk.FirstDevice] = new(), [FamilyWalk.SecondDevice] = new() };
    private int time;

    /// <summary>The titles of the creations on this device.</summary>
    public IReadOnlyList<string> Titles => [.. Here.Makers.Keys];

    /// <summary>Whether the account that is signed in on this device was deleted on the other one.</summary>
    public bool IsOwnerDeleted => deleted.Contains(Here.Owner);

    private static IDataManager Kept => Walk.Get<IDataManager>();
    private Device Here => devices[walk.DeviceInUse];
    private Things Mine => Here.Owner.Length > 0 ? accounts[Here.Owner] : Here.Loose;

    public void Earned(int coins) => Mine.Coins += coins;
    public void Learnt(string exercise) => Mine.Exercises[exercise] = Mine.Exercises.GetValueOrDefault(exercise) with { Added = ++time };
    public void Added(string set) => Mine.Sets[set] = Mine.Sets.GetValueOrDefault(set) with { Added = ++time };
    public void Made(string title) => Here.Makers[title] = Here.Owner;

    public void Removed(string set)
    {
        if (Here.Owner.Length > 0) Mine.Sets[set] = Mine.Sets.GetValueOrDefault(set) with { Removed = ++time };
        else Mine.Sets.Remove(set); // only from the display
        if (FamilyWalk.Exercises.TryGetValue(set, out var number) && $"{number}" is var exercise && Mine.Exercises.ContainsKey(exercise))
        {
            if (Here.Owner.Length > 0) Mine.Exercises[exercise] = Mine.Exercises[exercise] with { Removed = ++time };
            else Mine.Exercises.Remove(exercise);
        }
        Here.Places.Remove(set);
        Here.New.Remove(set);
    }

    public void Built(string set, int place)
    {
        if (place > Here.Places.GetValueOrDefault(set, -1)) Here.New.Add(set);
        Here.Places[set] = place;
    }

    public void Finished(string set, int place)
    {
        // Who opens a set that is finished has not built it.
        if (place > Here.Places.GetValueOrDefault(set, -1)) Learnt($"{FamilyWalk.Exercises[set]}");
        Built(set, place);
    }

    public void SignedIn(string account)
    {
        if (!accounts.TryGetValue(account, out var own)) accounts.Add(account, own = new());
        var (places, loose) = (Here.PlacesOf.GetValueOrDefault(account) ?? [], Here.Loose);
        foreach (var set in Here.New)
            places[set] = Math.Max(places.GetValueOrDefault(set, -1), Here.Places[set]);
        (Here.Owner, Here.Places, Here.Loose, Here.New) = (account, places, new(), []);
        var known = Here.Known.GetValueOrDefault(account) ?? new();
        known.Add(loose);
        Hear(known);
        own.Add(loose);
    }

    public void SignedOut()
    {
        Left();
        Here.PlacesOf[Here.Owner] = new(Here.Places); // they stay on display
        (Here.Owner, Here.New) = ("", []);
    }

    /// <summary>The device knows what its child has now, and hears later of what happens on the other one.</summary>
    public void Left()
    {
        if (Here.Owner.Length > 0 && !IsOwnerDeleted) Here.Known[Here.Owner] = Mine.Clone();
    }

    public void Reset()
    {
        foreach (var (title, maker) in Here.Makers.ToArray())
            if (maker.Length == 0 || maker == Here.Owner) Here.Makers.Remove(title);
        (Here.Places, Here.New) = ([], []);
        if (Here.Owner.Length == 0) Here.Loose = new();
        else Mine.Reset(++time);
    }

    /// <summary>The account that was signed in here was deleted, with its photos; its creations belong to nobody.</summary>
    public void Deleted()
    {
        var account = Here.Owner;
        deleted.Add(account);
        accounts.Remove(account);
        foreach (var title in Here.Makers.Keys.Where(title => Here.Makers[title] == account).ToArray())
        {
            Here.Makers[title] = "";
            Here.Shared.Remove(title);
        }
        (Here.Owner, Here.Places, Here.New, Here.Loose) = ("", [], [], new());
        Here.PlacesOf.Remove(account);
    }

    /// <param name="state">Before the attempt.</param>
    /// <param name="posts">What is online since.</param>
    public void Shared(string title, SharingState state, IReadOnlyList<Post> posts)
    {
        var (maker, child) = (Here.Makers[title], Here.Owner);
        var isAllowed = child.Length > 0 && (maker.Length == 0 || maker == child) && !Here.Shared.Contains(title);
        if (state == SharingState.Unshared != isAllowed)
            Find("Sharing: offered to others than the maker, or not offered", $"{title}: {state}");
        if (posts.Count != (isAllowed ? 1 : 0)) Find("Sharing: a photo more or less is online", $"{title}: {posts.Count}, {isAllowed}");
        if (!isAllowed) return;
        Here.Shared.Add(title);
        Here.Makers[title] = child;
        if (posts.Any(post => post.Owner != child)) Find("Sharing: under another name", title);
    }

    /// <summary>Compares all that belongs to the child with what the device shows.</summary>
    public void Compare()
    {
        if (Here.Owner != FamilyWalk.Account)
        {
            Find("Somebody else is signed in", $"{FamilyWalk.Account}, not {Here.Owner}");
            return;
        }
        if (!walk.Until(IsSame, 20)) foreach (var (what, kept, due) in Differences())
            Find($"{what}: others than {(Here.Owner.Length > 0 ? "the child's" : "those of nobody")}",
                $"{kept}, not {due}, on device {walk.DeviceInUse}, {walk.Accounts.Find(Here.Owner)?.Nickname}");
    }

    public override void StartAgain()
    {
        base.StartAgain();
        if (Here.Owner.Length > 0 && !IsOwnerDeleted) Hear(Here.Known.GetValueOrDefault(Here.Owner) ?? Mine.Clone());
    }

    protected override void CheckMore()
    {
    }

    /// <summary>Steps are lost with a set that was removed on the other device.</summary>
    private void Hear(Things known)
    {
        foreach (var (set, now) in accounts[Here.Owner].Sets)
            if (known.Sets.GetValueOrDefault(set) is { Added: > 0 } before && now.Removed > before.Removed && before.Added < now.Removed)
                Here.Places.Remove(set);
    }

    private bool IsSame() => !Differences().Any();

    private IEnumerable<(string What, string Kept, string Due)> Differences()
    {
        List<(string What, string Kept, string Due)> all =
        [
            ("Coins", $"{Kept.GetTotalCoinCount()}", $"{Mine.Coins}"),
            ("Creations", Join(Kept.GetUserCreations().Values.Select(static one => one.Title!)), Join(Here.Makers.Keys)),
            ("Steps", Join(FamilyWalk.Paths.Keys.Select(static set => $"{set}:{FamilyWalk.PlaceIn(set)}")),
                Join(FamilyWalk.Paths.Keys.Select(set => $"{set}:{Here.Places.GetValueOrDefault(set, -1)}"))),
        ];
        // After a sign-out the last child's sets and exercises stay on display.
        if (Here.Owner.Length > 0) all.AddRange([
            ("Sets", Join(Kept.GetDigitalCollection().Select(static set => set.Sku).Where(Kept.IsInDigitalCollection)),
                Join(There(Mine.Sets))),
            ("Exercises", Join(Kept.GetCompletedExercises().Select(static one => one.UID.ToString(CultureInfo.InvariantCulture))),
                Join(There(Mine.Exercises))),
        ]);
        return all.Where(static one => one.Kept != one.Due);
    }

    private static IEnumerable<string> There(Dictionary<string, Times> all) =>
        all.Where(static one => one.Value.Added > one.Value.Removed).Select(static one => one.Key);

    private static string Join(IEnumerable<string> all) => string.Join(' ', all.Order(StringComparer.Ordinal));

    private readonly record struct Times(int Added, int Removed);

    private sealed class Things
    {
        public int Coins { get; set; }
        public Dictionary<string, Times> Sets { get; private init; } = [];
        public Dictionary<string, Times> Exercises { get; private init; } = [];

        public Things Clone() => new() { Coins = Coins, Sets = new(Sets), Exercises = new(Exercises) };

        public void Add(Things loose)
        {
            Coins += loose.Coins;
            foreach (var (own, more) in ((Dictionary<string, Times>, Dictionary<string, Times>)[])[(Sets, loose.Sets),
                (Exercises, loose.Exercises)])
                foreach (var (name, times) in more)
                    own[name] = own.GetValueOrDefault(name) with { Added = Math.Max(own.GetValueOrDefault(name).Added, times.Added) };
        }

        public void Reset(int time)
        {
            Coins = 0;
            foreach (var all in (Dictionary<string, Times>[])[Sets, Exercises])
                foreach (var name in all.Keys.ToArray()) all[name] = all[name] with { Removed = time };
        }
    }

    private sealed class Device
    {
        /// <summary>The account that is signed in; empty if there is none.</summary>
        public string Owner { get; set; } = "";

        /// <summary>What was earned while nobody was signed in.</summary>
        public Things Loose { get; set; } = new();

        /// <summary>The steps on display, by set; while nobody is signed in those of the last child.</summary>
        public Dictionary<string, int> Places { get; set; } = [];

        /// <summary>The sets that were built since the last sign-out.</summary>
        public HashSet<string> New { get; set; } = [];

        /// <summary>The steps of each account that is not signed in.</summary>
        public Dictionary<string, Dictionary<string, int>> PlacesOf { get; } = [];

        /// <summary>What each account had when it was last used here.</summary>
        public Dictionary<string, Things> Known { get; } = [];

        /// <summary>The makers of the creations, by title; empty for nobody.</summary>
        public Dictionary<string, string> Makers { get; } = [];
        public HashSet<string> Shared { get; } = [];
    }
}
