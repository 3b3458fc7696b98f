using App.Data;
using App.Data.UserData;
using App.Sets;
using Engine.Devices;
using Engine.Storage;
using Engine.Time;
using Newtonsoft.Json.Linq;

namespace App.Tests.Data;

/// <summary>Two children who use the same devices, each with an account of their own.</summary>
public sealed class OwnerTests : DataTestBase
{
    private readonly Cloud cloud = new();
    private int tablets;

    private Tablet NewTablet(string account = "mika") => new(cloud, Path.Combine(Folders.User, $"tablet{++tablets}"), account);

    [Fact]
    public void Progress_made_without_a_network_waits_on_the_device_for_its_owner()
    {
        var tablet = NewTablet();
        Play(tablet, coins: 10, race: 7, exercise: 11, favourite: "tower", set: "81201");
        DropAll();
        tablet.SignOut();
        tablet.SignIn("kim");
        cloud.Serve();
        Assert.Equal("0 coins, best race 0, exercises: , favourites: , sets: ", Describe(tablet));

        tablet.Data.AddToDigitalCollection("81201");
        HandClock.Advance(1);
        tablet.Data.RemoveFromDigitalCollection("81201");
        cloud.Serve();
        tablet.SignOut();
        tablet.SignIn("mika");
        cloud.Serve();
        Assert.Equal("10 coins, best race 7, exercises: 11, favourites: tower, sets: 81201", Describe(tablet));
        Assert.Equal(Describe(tablet), Describe(Synced(NewTablet())));
    }

    [Fact]
    public void Failed_syncs_are_repeated_as_soon_as_the_network_is_back()
    {
        var tablet = NewTablet();
        Play(tablet, coins: 10, race: 7, exercise: 11, favourite: "tower", set: "81201");
        DropAll();
        Device.HasNetwork = false;
        HandClock.Advance(900);
        Assert.Empty(cloud.Requests);

        Device.HasNetwork = true;
        HandClock.Advance(2);
        cloud.Serve();
        Assert.Equal((10, 0), ((int)cloud.Read("mika", "moskCoinState")["coins"]!, tablet.Data.GetTotalCoinCountSinceLastSync()));
        Assert.Equal(SyncResult.Success, tablet.Sync.SyncState.State);
        HandClock.Advance(900);
        Assert.Empty(cloud.Requests);
    }

    [Fact]
    public void What_is_earned_without_an_account_goes_to_the_next_user_once_and_removals_to_nobody()
    {
        var tablet = NewTablet();
        Play(tablet, coins: 10, race: 50, exercise: 11, favourite: "tower", set: "81201");
        cloud.Serve();
        HandClock.Advance(1);
        tablet.SignOut();
        Assert.Equal("0 coins, best race 50, exercises: 11, favourites: tower, sets: 81201", Describe(tablet));

        Play(tablet, coins: 3, race: 30, exercise: 12, favourite: "bridge", set: "81400");
        tablet.Data.SaveRace(20);
        HandClock.Advance(1);
        tablet.Data.RemoveFavoriteContent("tower");
        tablet.Data.RemoveFromDigitalCollection("81201"); // with its exercises, 11 and 12
        tablet.Data.SetExerciseCompleted(13);
        tablet.Restart();
        tablet.SignIn("kim");
        cloud.Serve();
        const string kims = "3 coins, best race 30, exercises: 13, favourites: bridge, sets: 81400";
        Assert.Equal((kims, 20), (Describe(tablet), tablet.Data.GetRacingStats().LastRaceCoins));
        tablet.EndSession();
        tablet.Restart();
        Assert.Equal(0, tablet.Data.GetTotalCoinCount());
        tablet.SignIn("mika");
        Assert.Equal("10 coins, best race 50, exercises: 11, favourites: tower, sets: 81201", Describe(tablet)); // without any answer yet
        cloud.Serve();
        Assert.Equal(Describe(tablet), Describe(Synced(NewTablet())));
        Assert.Equal(kims, Describe(Synced(NewTablet("kim"))));
    }

    [Fact]
    public void The_lands_of_the_field_keep_the_order_in_which_each_child_has_found_them()
    {
        var tablet = NewTablet();
        foreach (var land in (BiomeType[])[BiomeType.Ice, BiomeType.Grass]) tablet.Data.AddBiomeType(land);
        tablet.SignOut();
        tablet.SignIn("kim");
        tablet.Data.AddBiomeType(BiomeType.Lava);
        Assert.Equal([BiomeType.Lava], Lands());
        tablet.SignOut();
        tablet.Data.AddBiomeType(BiomeType.Ice);
        tablet.SignIn("mika");
        Assert.Equal([BiomeType.Ice, BiomeType.Grass], Lands());

        IEnumerable<BiomeType> Lands() => tablet.Data.GetActiveBiomeStates().Select(static state => state.BiomeType);
    }

    [Fact]
    public void A_reset_does_not_concern_users_who_are_not_signed_in()
    {
        var tablet = NewTablet("kim");
        Play(tablet, coins: 10, race: 7, exercise: 11, favourite: "tower", set: "81201");
        DropAll();
        tablet.EndSession();
        tablet.SignIn("mika");
        cloud.Serve();
        Play(tablet, coins: 4, race: 9, exercise: 12, favourite: "bridge", set: "81400");
        cloud.Serve();

        tablet.Sync.ResetProgress(null).Unawaited();
        cloud.Serve();
        tablet.Data.DeleteUserStateDataStore();
        tablet.Restart();
        Assert.Equal("0 coins, best race 0, exercises: , favourites: , sets: ", Describe(Synced(tablet)));
        tablet.Earn(1);
        Assert.Equal(1, Synced(tablet).Data.GetTotalCoinCount());
        tablet.EndSession();
        tablet.SignIn("kim");
        cloud.Serve();
        Assert.Equal("10 coins, best race 7, exercises: 11, favourites: tower, sets: 81201", Describe(tablet));
        Assert.Equal(1, Synced(NewTablet()).Data.GetTotalCoinCount());
    }

    [Theory]
    [InlineData("mika", true)]
    [InlineData("mika", false)] // the program has just started, and hears of it before it has signed her out
    [InlineData("kim", true)]
    public void A_deleted_account_leaves_nothing_on_the_device_and_others_keep_theirs(string deleted, bool isSignedOut)
    {
        var rooms = StartRooms();
        foreach (var child in (string[])["kim", "mika"])
        {
            rooms.Owners.SignIn(child);
            rooms.Data.AddToTotalCoinCount(7);
            rooms.Data.AddToDigitalCollection("81201");
            rooms.Data.SaveNewUserCreationCoinsOnly(7);
        }
        if (isSignedOut) rooms.Owners.SignOut();
        rooms.Owners.Forget(deleted);
        Assert.Equal((0, deleted == "kim"), (rooms.Data.GetTotalCoinCount(), rooms.Data.IsInDigitalCollection("81201")));
        Assert.DoesNotContain(deleted, File.ReadAllText(FileOf("userstate")));
        var left = deleted == "mika" ? "kim" : "mika";
        rooms.Owners.SignIn(left);
        Assert.Equal((7, true), (rooms.Data.GetTotalCoinCount(), rooms.Data.IsInDigitalCollection("81201")));
        rooms.Data.DeleteUserCreationDataStore();
        Assert.Equal([deleted], rooms.Data.GetUserCreations().Values.Select(one => one.BelongsTo(deleted) ? deleted : left));
    }

    [Theory]
    [InlineData(null)]
    [InlineData("kim")]
    public void A_sign_out_during_a_reset_ends_it_and_adds_no_account(string? next)
    {
        var tablet = NewTablet();
        tablet.Earn(10);
        Synced(tablet);
        var reset = tablet.Sync.ResetProgress(null);
        tablet.EndSession();
        if (next is not null) tablet.SignIn(next);
        cloud.Serve();
        Assert.True(reset.IsCanceled);
        Assert.Equal(next is null ? ["mika"] : ["kim", "mika"], AccountsOn("tablet1"));
        tablet.EndSession();
        tablet.SignIn("mika");
        Assert.Equal(10, tablet.Data.GetTotalCoinCount());
    }

    /// <summary>Earlier versions have added an account without a name, and a damaged file may not say in which account the coins are.</summary>
    [Theory]
    [InlineData("""{"device": "d", "account": "mika", "accounts": {"mika": {"undivided": 5}, "": {}}}""")]
    [InlineData("{}")]
    public void An_account_without_a_name_is_nobody(string ledger)
    {
        File.WriteAllText(FileOf("userstate"), $$"""
            {"UserStateVersion": 10, "_totalCoinCount": 7, "_totalCoinCountSinceLastSync": 2, "_progressOwner": "mika",
             "_cloudLedger": {{ledger}}}
            """);
        var rooms = StartRooms();
        rooms.Owners.SignIn("mika");
        Assert.Equal((7, 2), (rooms.Data.GetTotalCoinCount(), rooms.Data.GetTotalCoinCountSinceLastSync()));
        Assert.Equal(["mika"], rooms.Owners.Known);
    }

    [Fact]
    public void Coins_that_a_figure_earned_without_the_app_belong_to_the_user_to_whom_it_reported_them()
    {
        var rooms = StartRooms();
        var levels = new LevelRoom(rooms.File);
        rooms.Owners.SignIn("mika");
        levels.KeepEarnedAlone(4);
        rooms.Owners.SignIn("kim");
        Assert.Equal((0, 0), (levels.CoinsEarnedAlone, rooms.Data.GetTotalCoinCount()));
        rooms.Owners.SignIn("mika");
        Assert.Equal((4, 4), (rooms.Data.GetTotalCoinCount(), rooms.Data.GetTotalCoinCountSinceLastSync()));
    }

    /// <summary>
    /// Older apps did not note who was signed in. The last user's total was reset when they signed out, but not when their sign-in ended by
    /// itself.
    /// </summary>
    [Theory]
    [InlineData(7, "mika", 107, 7)]
    [InlineData(7, "kim", 12, 12)]
    [InlineData(107, "kim", 12, 12)]
    public void Coins_in_the_file_of_an_older_app_go_to_the_next_user(int shown, string next, int total, int unsent)
    {
        File.WriteAllText(FileOf("userstate"), """
            {"UserStateVersion": 10, "_totalCoinCount": 7, "_totalCoinCountSinceLastSync": 7,
             "_cloudLedger": {"device": "d", "account": "mika", "accounts": {"mika": {"undivided": 100}, "kim": {"waiting": 5}}}}
            """);
        var rooms = StartRooms();
        rooms.Data.ReconcileTotalCoinCount(shown - 7);
        rooms.Owners.SignOut();
        Assert.Equal(shown, rooms.Data.GetTotalCoinCount());
        rooms.Owners.SignIn(next);
        Assert.Equal((total, unsent), (rooms.Data.GetTotalCoinCount(), rooms.Data.GetTotalCoinCountSinceLastSync()));
    }

    private static string[] AccountsOn(string tablet) =>
    [
        .. ((JObject)JObject.Parse(File.ReadAllText(Path.Combine(Folders.User, tablet, "userstate")))["_cloudLedger"]!["accounts"]!)
            .Properties().Select(static account => account.Name).Order(),
    ];

    private void DropAll()
    {
        while (cloud.Requests.Count > 0)
        {
            cloud.Requests[0].Drop();
            HandClock.Advance(HandClock.FrameTime);
        }
    }

    private Tablet Synced(Tablet tablet)
    {
        tablet.Sync.SyncAll(isLoginSync: true, null);
        cloud.Serve();
        return tablet;
    }

    private static void Play(Tablet tablet, int coins, int race, int exercise, string favourite, string set)
    {
        var data = tablet.Data;
        tablet.Earn(coins);
        data.SaveRace(race);
        data.AddToDigitalCollection(set);
        data.SetExerciseCompleted(exercise);
        data.AddFavoriteContent(favourite, "01/02/2026 03:04:05");
        data.SaveUserState();
        tablet.Sync.SyncAll(isLoginSync: false, null);
    }

    private static string Describe(Tablet tablet)
    {
        var data = tablet.Data;
        return $"{data.GetTotalCoinCount()} coins, best race {data.GetRacingStats().BestRaceCoins}, "
            + $"exercises: {string.Join(' ', data.GetCompletedExercises().Select(static exercise => exercise.UID).Order())}, "
            + $"favourites: {string.Join(' ', data.GetFavorites().Select(static favourite => favourite.GetIdentifier()).Order())}, "
            + $"sets: {string.Join(' ',
                data.GetDigitalCollection().Select(static set => set.Sku).Where(data.IsInDigitalCollection).Order())}";
    }
}
