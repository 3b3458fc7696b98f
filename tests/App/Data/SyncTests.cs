using App.Data;
using Engine.Storage;
using Engine.Time;
using Newtonsoft.Json.Linq;

namespace App.Tests.Data;

public sealed class SyncTests : DataTestBase
{
    private readonly Cloud cloud = new();
    private int tablets;

    private Tablet NewTablet(string account = "mika") => new(cloud, Path.Combine(Folders.User, $"tablet{++tablets}"), account);

    /// <summary>
    /// Plays on several devices whose clocks differ, while requests are late, lost or unanswered, programs are killed
    /// between any two steps, disks are full, and users sign out and in, also with another account. Once all
    /// faults are over, every device must have the same, complete progress.
    /// </summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(2, false)]
    [InlineData(2, true)]
    public void No_progress_is_lost_or_counted_twice_whatever_happens(int accounts, bool withResets)
    {
        for (var seed = 0; seed < 40; seed++) new Family(cloud, seed, accounts, withResets).Play();
    }

    /// <summary>The state in the cloud is that of an older app, which does not keep the coins earned on each device.</summary>
    [Theory]
    [InlineData(100, 20, 150, 170, true)]
    [InlineData(200, 0, 150, 200, false)]
    [InlineData(0, 7, 2147483647, 2147483647, true)]
    public void Coins_earned_since_the_last_sync_are_added_to_those_in_the_cloud(int before, int since, int remote, int expected,
        bool isOutdated)
    {
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(Folders.User, "tablet1")).FullName, "userstate"),
            $$"""{"UserStateVersion": 10, "_totalCoinCount": {{before}}}""");
        cloud.States[("mika", "moskCoinState")] = $$"""{"timestamp": "01/02/2026 03:04:05", "userstateversion": 10, "coins": {{remote}}}""";
        var device = NewTablet();
        device.Earn(since);
        Assert.Equal(new(isOutdated, true), End(device.Sync.SyncCoinCount()));
        Assert.Equal((expected, 0), (device.Data.GetTotalCoinCount(), device.Data.GetTotalCoinCountSinceLastSync()));
        var state = cloud.Read("mika", "moskCoinState");
        Assert.Equal((expected, 10, "05/04/2026 09:00:00"),
            ((int)state["coins"]!, (int)state["userstateversion"]!, (string?)state["timestamp"]));
    }

    [Fact]
    public void Syncs_that_wait_for_a_slow_network_are_combined()
    {
        var device = NewTablet();
        var (syncs, saves) = (new List<Task<AppStateSyncResult>>(), 0);
        device.OnSaved = () => saves++;
        for (var coin = 0; coin < 20; coin++)
        {
            device.Earn(1);
            syncs.Add(device.Sync.SyncCoinCount());
        }
        device.Sync.SyncAll(isLoginSync: false, null);
        cloud.Serve();
        Assert.All(syncs, sync => Assert.True(sync.Result.Success));
        Assert.Equal((SyncResult.Success, 20, 0),
            (device.Sync.SyncState.State, (int)cloud.Read("mika", "moskCoinState")["coins"]!,
                device.Data.GetTotalCoinCountSinceLastSync()));
        Assert.InRange(saves, 20, 30); // each sync of the coins saves twice
    }

    [Fact]
    public void Synced_coins_stay_with_their_account_and_others_go_to_the_next_user_who_signs_in()
    {
        var device = NewTablet();
        device.Earn(50);
        device.Sync.SyncAll(false, null);
        cloud.Serve();
        device.SignOut();
        Assert.Equal(0, device.Data.GetTotalCoinCount());
        device.Earn(3);
        device.SignIn("kim");
        cloud.Serve();
        Assert.Equal(3, device.Data.GetTotalCoinCount());
        device.SignOut();
        device.SignIn("mika");
        cloud.Serve();
        Assert.Equal(50, device.Data.GetTotalCoinCount());

        // A download requested for one user must not be applied to the next one, whose own sync follows as soon as possible.
        device.Sync.SyncAll(false, null);
        device.EndSession();
        device.SignIn("kim");
        cloud.Serve();
        Assert.Equal(3, device.Data.GetTotalCoinCount());
    }

    [Fact]
    public void Favourites_of_several_devices_are_merged()
    {
        var (first, second) = (NewTablet(), NewTablet());
        second.Data.UpdateUserProgression(second.Data.UserOnboardingProgressData with { HasUserBeenLoggedIn = true });
        foreach (var post in (string[])["tower", "bridge"]) first.Data.AddFavoriteContent(post, "01/02/2026 03:04:05");
        first.Sync.SyncFavoriteState(isLoginSync: false).Unawaited();
        cloud.Serve();

        second.Data.AddFavoriteContent("bridge", "");
        second.Data.RemoveFavoriteContent("bridge");
        second.Data.AddFavoriteContent("cave", "");
        Assert.Equal(new(true, true), End(second.Sync.SyncFavoriteState(isLoginSync: true)));
        Assert.Equal(["cave", "tower"], second.Data.GetFavorites().Select(favorite => favorite.GetIdentifier()));
        Assert.Equal(["bridge"], second.Data.GetRemovedFavorites());
        var sent = cloud.Read("mika", "moskfavoritestate")["favorites"]!;
        Assert.Equal(["05/04/2026 09:00:00", "01/02/2026 03:04:05"], sent.Select(favorite => (string?)favorite["creationtime"]));

        first.Data.AddFavoriteContent("moat", ""); // it has not heard of the cave yet
        End(first.Sync.SyncFavoriteState(isLoginSync: false));
        Assert.Equal(["cave", "moat", "tower"], first.Data.GetFavorites().Select(favorite => favorite.GetIdentifier()).Order());
        Assert.Equal(3, cloud.Read("mika", "moskfavoritestate")["favorites"]!.Count());
    }

    [Fact]
    public void A_removed_favourite_stays_removed()
    {
        Tablet[] both = [NewTablet(), NewTablet()];
        foreach (var one in both)
            one.Data.UpdateUserProgression(one.Data.UserOnboardingProgressData with { HasUserBeenLoggedIn = true });
        both[0].Data.AddFavoriteContent("tower", "01/02/2026 03:04:05");
        both[0].Data.SaveUserState();
        foreach (var one in (Tablet[])[.. both, .. both]) Restart(one);
        both[0].Data.RemoveFavoriteContent("tower");
        both[0].Data.SaveUserState();
        both[0].Sync.SyncFavoriteState(isLoginSync: false).Unawaited();
        cloud.Serve();
        var course = "";
        foreach (var one in (Tablet[])[both[1], both[0], both[1], both[0]])
        {
            Restart(one);
            course += $" {Array.IndexOf(both, one)}:{one.Data.IsContentFavorite("tower")}";
        }
        Assert.Equal(" 1:False 0:False 1:False 0:False", course);

        void Restart(Tablet device)
        {
            device.Restart();
            device.Sync.SyncAll(isLoginSync: true, null);
            cloud.Serve();
        }
    }

    /// <summary>Both the file and the cloud have been written by programs that did not keep the times of removals.</summary>
    [Fact]
    public void Favourites_that_were_removed_or_reset_in_an_older_program_stay_so()
    {
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(Folders.User, "tablet1")).FullName, "userstate"), """
            {"UserStateVersion": 10, "_progressOwner": "mika",
              "_serializedFavoriteStates": [{"_identifier": "castle", "_creationTime": "05/04/2026 08:00:00"}],
              "_removedFavoritesSinceLastSync": ["tower"],
              "_favoritesReset": "2026-05-04T08:30:00.0000000Z", "_erasedFavorites": ["bridge", "moat"]}
            """);
        cloud.States[("mika", "moskfavoritestate")] = """
            {"userstateversion": 10, "resettime": "2026-05-04T08:40:00.0000000Z", "erased": ["castle"], "favorites": [
              {"identifier": "tower", "creationtime": "05/04/2026 08:00:00"},
              {"identifier": "bridge", "creationtime": "05/04/2026 08:00:00"},
              {"identifier": "moat", "creationtime": "05/04/2026 08:45:00"}]}
            """;
        var device = NewTablet();
        Assert.Equal(new(true, true), End(device.Sync.SyncFavoriteState(isLoginSync: true)));
        Assert.Equal(["moat"], device.Data.GetFavorites().Select(static favorite => favorite.GetIdentifier()));
    }

    [Fact]
    public void The_latest_change_of_a_set_or_an_exercise_wins()
    {
        var (first, second) = (NewTablet(), NewTablet());
        first.Data.UnboxSet("81201");
        first.Data.SetExerciseCompleted(11);
        Sync(first);
        Sync(second);
        Assert.True(second.Data.IsUnboxed("81201") && second.Data.IsPendingUnboxAnimation("81201")
            && second.Data.GetCompletedExercises().Any());

        HandClock.Advance(1);
        second.Data.RemoveFromDigitalCollection("81201"); // sets and exercises are synced without a further call
        cloud.Serve();
        const string building = "Default_DavazadUserSettings_mika";
        SavedValues.Set(building, """{"SkuProgressKeys":["81201","81202"]}"""); // what was built on the first device
        Sync(first);
        Assert.Equal("""{"SkuProgressKeys":["81202"]}""", SavedValues.Text(building));
        Assert.False(first.Data.IsInDigitalCollection("81201") || first.Data.GetCompletedExercises().Any());

        // The last change wins even on a device whose clock is behind.
        HandClock.Turn(TimeSpan.FromHours(-1));
        first.Data.AddToDigitalCollection("81201");
        first.Data.SetExerciseCompleted(11);
        first.Data.SetExerciseCompleted(11);
        Sync(first);
        Sync(second);
        Assert.True(second.Data.IsInDigitalCollection("81201") && !second.Data.IsUnboxed("81201")
            && second.Data.GetCompletedExercises().Any());
        HandClock.Turn(TimeSpan.FromHours(1));

        // Older apps saved no times, so their exercises count as completed now.
        cloud.States[("mika", "moskTrainingState")] = """{"userstateversion": 9, "exercises": [{"uid": 11}]}""";
        HandClock.Advance(1);
        Sync(first);
        Assert.Single(first.Data.GetCompletedExercises());
        Assert.Equal(10, (int)cloud.Read("mika", "moskTrainingState")["userstateversion"]!);
    }

    private AppStateSyncResult End(Task<AppStateSyncResult> sync)
    {
        cloud.Serve();
        return sync.Result;
    }

    private void Sync(Tablet device)
    {
        device.Sync.SyncAll(isLoginSync: false, null);
        cloud.Serve();
    }

    [Fact]
    public void A_full_sync_always_ends_and_reports_success_or_failure()
    {
        var (first, second) = (NewTablet(), NewTablet());
        first.Earn(5);
        Sync(first);
        List<SyncResult> told = [];
        using var updates = NavigationEventBus.OnSyncUpdated.Subscribe(state => told.Add(state.State));
        var (changes, refused) = (0, false);

        second.Sync.SyncAll(true, () => changes++);
        second.Sync.SyncAll(true, () => refused = true);
        foreach (var request in cloud.Requests.ToList()) request.Serve();
        HandClock.Advance(HandClock.FrameTime);
        cloud.Requests[0].Fail(); // the coins' upload
        cloud.Requests[0].Drop();
        cloud.Serve();
        Assert.Equal([SyncResult.InProgress, SyncResult.Failure], told);
        Assert.Equal((5, 1, false), (second.Data.GetTotalCoinCount(), changes, refused));
        second.Restart();
        Assert.Equal(5, second.Data.GetTotalCoinCount());

        cloud.States[("mika", "moskracingstate")] = "no json";
        Sync(second);
        Assert.Equal(SyncResult.Failure, second.Sync.SyncState.State);

        second.SignOut();
        second.Sync.SyncAll(false, null);
        Assert.Empty(cloud.Requests);
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal(SyncResult.Success, second.Sync.SyncState.State);
    }

    [Fact]
    public async Task A_reset_empties_the_cloud_even_while_devices_sync()
    {
        var (first, second) = (NewTablet(), NewTablet());
        first.Earn(5);
        second.Earn(8);
        foreach (var device in (Tablet[])[first, second, first]) Sync(device);
        var changes = 0;
        // A running sync must not bring back the progress that it has already read.
        first.Sync.SyncAll(isLoginSync: true, null);
        first.Sync.ResetProgress(() => changes++).Unawaited();
        cloud.Serve();
        Assert.Equal(1, changes);
        Assert.Equal((0, -1), ((int)cloud.Read("mika", "moskCoinState")["coins"]!,
            (int)cloud.Read("mika", "moskCoinState")["userstateversion"]!));
        Assert.Equal(new JArray(), cloud.Read("mika", "moskdigitalcollectionstate")["digitalcollection"]);
    }

    /// <summary>It also deletes what the reset has not reached.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task A_sync_that_is_requested_during_a_reset_brings_nothing_back(bool isPartlyOffline)
    {
        var tablet = NewTablet();
        tablet.Data.AddFavoriteContent("tower", "");
        Sync(tablet);
        var reset = tablet.Sync.ResetProgress(null);
        tablet.Sync.SyncFavoriteState(isLoginSync: false).Unawaited();
        foreach (var download in cloud.Requests.ToList()) download.Serve();
        HandClock.Advance(HandClock.FrameTime);
        if (isPartlyOffline) foreach (var upload in cloud.Requests.Skip(1).ToList()) upload.Drop();
        cloud.Serve();
        Assert.Equal(new JArray(), cloud.Read("mika", "moskfavoritestate")["favorites"]);
        Assert.Equal(ResetResult.Done, await reset);
    }

    /// <summary>A reset that has got no answer may have emptied the account all the same.</summary>
    [Theory]
    [InlineData(false, ResetResult.NotReached, 5)]
    [InlineData(true, ResetResult.Unclear, 0)]
    public async Task A_reset_tells_whether_it_may_still_have_happened(bool isSent, ResetResult result, int left)
    {
        var tablet = NewTablet();
        tablet.Earn(5);
        Sync(tablet);
        var reset = tablet.Sync.ResetProgress(null);
        tablet.Sync.SyncCoinCount().Unawaited(); // has to follow, as progress is left
        if (isSent)
        {
            foreach (var download in cloud.Requests.ToList()) download.Serve();
            HandClock.Advance(HandClock.FrameTime);
            foreach (var upload in cloud.Requests.ToList()) upload.Arrive();
        }
        foreach (var request in cloud.Requests.ToList()) request.Drop();
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal((result, 5), (await reset, tablet.Data.GetTotalCoinCount()));
        cloud.Serve();
        Assert.Equal(left, tablet.Data.GetTotalCoinCount());
    }

    [Fact]
    public void A_race_after_a_reset_counts_although_the_clock_was_ahead_before()
    {
        var (first, second) = (NewTablet(), NewTablet());
        first.Data.SaveRace(60);
        Sync(first);
        HandClock.Turn(TimeSpan.FromHours(-1));
        for (var resets = 0; resets < 2; resets++)
        {
            Sync(second);
            first.Sync.ResetProgress(null).Unawaited();
            cloud.Serve();
        }
        second.Data.SaveRace(5); // it has only heard of the first reset
        foreach (var device in (Tablet[])[second, first])
        {
            Sync(device);
            Assert.Equal(5, device.Data.GetRacingStats().BestRaceCoins);
        }
    }

    /// <summary>Devices that knew the progress delete it, too, in any order, and keep what was earned since.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void What_was_reset_stays_reset_on_all_devices(bool isPartlyOffline, bool isResetOnAll)
    {
        Tablet[] devices = [NewTablet(), NewTablet(), NewTablet()];
        Play(devices[0], coins: 150, race: 50, exercise: 11, "tower", "81201");
        Play(devices[1], coins: 20, race: 60, exercise: 12, "bridge", "81400");
        foreach (var device in (Tablet[])[.. devices, .. devices]) Restart(device);
        Assert.All(devices, device => Assert.Equal("170 60 11 12 bridge tower 81201 81400", Describe(device)));

        HandClock.Advance(1);
        devices[0].Data.SaveRace(10); // others have not heard of the last race
        Reset(devices[0]);
        Restart(devices[1]);
        if (isResetOnAll) Reset(devices[1]); // the third device only hears of the second reset
        foreach (var device in (Tablet[])[devices[0], devices[2], devices[0], devices[1]]) Restart(device);
        Assert.All(devices, device => Assert.Equal("0 0", Describe(device)));

        HandClock.Advance(1);
        Play(devices[2], coins: 3, race: 5, exercise: 11, "tower", "81201");
        foreach (var device in (Tablet[])[devices[2], devices[1], devices[0]]) Restart(device);
        Assert.All(devices, device => Assert.Equal("3 5 11 tower 81201", Describe(device)));

        static void Play(Tablet device, int coins, int race, int exercise, string favourite, string set)
        {
            device.Earn(coins);
            device.Data.SaveRace(race);
            device.Data.AddToDigitalCollection(set);
            device.Data.SetExerciseCompleted(exercise);
            device.Data.AddFavoriteContent(favourite, "");
            device.Data.SaveUserState();
        }

        void Restart(Tablet device)
        {
            device.Restart();
            device.Sync.SyncAll(isLoginSync: true, null);
            cloud.Serve();
        }

        void Reset(Tablet device)
        {
            device.Sync.ResetProgress(null).Unawaited();
            if (isPartlyOffline)
            {
                foreach (var download in cloud.Requests.ToList()) download.Serve();
                HandClock.Advance(HandClock.FrameTime);
                cloud.Requests[^1].Drop();
            }
            cloud.Serve();
            device.Data.DeleteUserStateDataStore();
        }

        static string Describe(Tablet device)
        {
            var data = device.Data;
            return string.Join(' ', (string[])[
                $"{data.GetTotalCoinCount()}", $"{data.GetRacingStats().BestRaceCoins}",
                .. data.GetCompletedExercises().Select(static exercise => $"{exercise.UID}").Order(),
                .. data.GetFavorites().Select(static favourite => favourite.GetIdentifier()).Order(),
                .. data.GetDigitalCollection().Select(static set => set.Sku).Where(data.IsInDigitalCollection).Order()]);
        }
    }
}
