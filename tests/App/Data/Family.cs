using App.Data;
using App.Data.UserData;
using Engine.Storage;
using Engine.Time;

namespace App.Tests.Data;

/// <summary>
/// Several devices of one household, on which random actions are played. Remembers everything that their files have ever
/// contained, because none of it may be lost.
/// </summary>
internal sealed class Family
{
    private readonly Cloud cloud;
    private readonly string name;
    private readonly Random chance;
    private readonly bool withResets;
    private readonly string[] accounts;
    private readonly Device[] devices;

    /// <summary>The coins in the devices' files since the last reset and before it, and the best race.</summary>
    private int earned, earnedBefore, best;
    private readonly Dictionary<string, DateTime?[]> sets = [];
    private readonly Dictionary<int, DateTime?> exercises = [];
    private readonly HashSet<string> favourites = [];

    public Family(Cloud cloud, int seed, int accountCount, bool withResets)
    {
        this.cloud = cloud;
        name = $"Seed {seed}";
        chance = new(seed);
        this.withResets = withResets;
        accounts = [.. new[] { "mika", "kim" }.Take(accountCount)];
        cloud.States.Clear();
        devices = [.. Enumerable.Range(0, 2 + seed % 2).Select(NewDevice)];
    }

    private Device NewDevice(int index)
    {
        // The ticks keep two devices from acting at exactly the same time.
        var ahead = TimeSpan.FromMinutes(chance.Next(-90, 90)) + TimeSpan.FromTicks(index);
        var device = new Device(new(cloud, Path.Combine(Folders.User, $"{name} {index}")), ahead);
        device.Tablet.OnSaved = () => Note(device);
        return device;
    }

    public void Play()
    {
        for (var step = 0; step < 80; step++)
        {
            var device = devices[chance.Next(devices.Length)];
            HandClock.Turn(device.Ahead);
            try { Act(device, step); }
            catch (OperationCanceledException) when (device.Tablet.IsKilled) { }
            HandClock.Turn(-device.Ahead);
            HandClock.Advance(HandClock.FrameTime);
            foreach (var killed in devices.Where(each => each.Tablet.IsKilled)) Restart(killed);
        }
        while (cloud.Requests.Count > 0) cloud.Disturb(chance);
        foreach (var device in devices)
        {
            device.Tablet.IsDiskFull = false;
            Restart(device);
        }
        Check();
    }

    private void Act(Device device, int step)
    {
        var (tablet, data) = (device.Tablet, device.Tablet.Data);
        switch (chance.Next(24))
        {
            case < 4:
                var coins = chance.Next(1, 100);
                device.Unsaved += coins;
                data.AddToTotalCoinCount(coins);
                _ = tablet.Sync.SyncCoinCount();
                data.SaveUserState();
                break;
            case 4:
                data.SaveRace(step);
                data.SetExerciseCompleted(chance.Next(11, 13));
                _ = tablet.Sync.SyncTrainingState();
                break;
            case 5 or 6:
                tablet.Sync.SyncAll(isLoginSync: chance.Next(2) == 0, null);
                break;
            case 7:
                Restart(device);
                break;
            case 8:
                tablet.SavesLeft = chance.Next(1, 5);
                tablet.IsLastSaveWritten = chance.Next(2) == 0;
                break;
            case 9:
                tablet.IsDiskFull = !tablet.IsDiskFull;
                break;
            case 10:
                if (chance.Next(2) == 0) tablet.SignOut();
                else tablet.EndSession();
                break;
            case 11 or 12:
                var account = accounts[chance.Next(accounts.Length)];
                if (tablet.Account == account) break;
                if (tablet.IsAuthenticated) tablet.EndSession();
                tablet.SignIn(account);
                break;
            case 13:
                if (chance.Next(2) == 0) data.UnboxSet("81201");
                else data.RemoveFromDigitalCollection("81201");
                break;
            case 14:
                data.AddFavoriteContent($"post-{step}", "");
                data.SaveUserState();
                _ = tablet.Sync.SyncFavoriteState(isLoginSync: false);
                break;
            case 15:
                data.LoadUserState();
                if (!tablet.IsDiskFull) device.Unsaved = 0;
                break;
            case 16:
                device.Unsaved = 0;
                tablet.Reopen();
                break;
            case 17 when withResets && chance.Next(3) == 0:
                Reset(device).Unawaited();
                break;
            default:
                cloud.Disturb(chance);
                break;
        }
    }

    private async Task Reset(Device device)
    {
        var (tablet, data) = (device.Tablet, device.Tablet.Data);
        await tablet.Sync.ResetProgress(null);
        if (tablet.Data != data) return;
        (earnedBefore, earned, device.Unsaved) = (earnedBefore + earned, 0, 0);
        data.DeleteUserStateDataStore();
        data.ReloadUserData();
        data.ResetTotalCoinCount();
        data.ResetRacingStats();
    }

    private static void Restart(Device device)
    {
        device.Unsaved = 0;
        device.Tablet.Restart();
    }

    /// <summary>Records what the device has just saved.</summary>
    private void Note(Device device)
    {
        earned += device.Unsaved;
        device.Unsaved = 0;
        var data = device.Tablet.Data;
        best = Math.Max(best, data.GetRacingStats().BestRaceCoins);
        foreach (var set in data.GetDigitalCollection())
            sets[set.Sku] = [.. TimesOf(set).Zip(sets.GetValueOrDefault(set.Sku) ?? new DateTime?[4], Later)];
        foreach (var exercise in data.GetAllExercises())
            exercises[exercise.UID] = Later(exercise.CompletedTimestamp, exercises.GetValueOrDefault(exercise.UID));
        favourites.UnionWith(data.GetFavorites().Select(favourite => favourite.GetIdentifier()));
    }

    private void Check()
    {
        var total = 0;
        foreach (var account in (string[])[.. accounts, .. accounts]) SyncEverybody(account);
        foreach (var account in accounts)
        {
            SyncEverybody(account);
            var coins = devices[0].Tablet.Data.GetTotalCoinCount();
            Assert.All(devices,
                device => Assert.Equal((name, coins, 0),
                    (name, device.Tablet.Data.GetTotalCoinCount(), device.Tablet.Data.GetTotalCoinCountSinceLastSync())));
            total += coins;
        }
        if (withResets)
            Assert.True(total >= earned && total <= earned + earnedBefore,
                $"{name}: {total} of {earned} to {earned + earnedBefore} coins.");
        else Assert.True(total == earned, $"{name}: {total} of {earned} coins.");
        foreach (var (tablet, _) in devices)
        {
            var (data, first) = (tablet.Data, devices[0].Tablet.Data);
            Assert.Equal((name, first.GetRacingStats().LastRaceCoins, first.GetRacingStats().BestRaceCoins),
                (name, data.GetRacingStats().LastRaceCoins, data.GetRacingStats().BestRaceCoins));
            Assert.Equal(first.GetCompletedExercises().Select(exercise => exercise.UID).Order(),
                data.GetCompletedExercises().Select(exercise => exercise.UID).Order());
            if (withResets) continue;
            Assert.Equal((name, best), (name, data.GetRacingStats().BestRaceCoins));
            Assert.All(sets, set => Assert.Equal(set.Value, TimesOf(data.GetDigitalCollection().Single(each => each.Sku == set.Key))));
            Assert.All(exercises, exercise =>
                Assert.Equal(exercise.Value, data.GetAllExercises().Single(each => each.UID == exercise.Key).CompletedTimestamp));
            Assert.Equal(favourites.Order(), data.GetFavorites().Select(favourite => favourite.GetIdentifier()).Order());
        }
    }

    /// <summary>Syncs every device twice, so that the first one also receives the changes of the last one.</summary>
    private void SyncEverybody(string account)
    {
        foreach (var (tablet, _) in (Device[])[.. devices, .. devices])
        {
            if (tablet.IsAuthenticated) tablet.EndSession();
            tablet.SignIn(account);
            cloud.Serve();
            Assert.True(tablet.Sync.SyncState.State == SyncResult.Success, name);
        }
    }

    private static DateTime?[] TimesOf(DigitalCollectionState set) =>
        [set.AddedTimestamp, set.RemovedTimestamp, set.UnboxedTimestamp, set.UnboxAnimationPlayedTimestamp];
    private static DateTime? Later(DateTime? a, DateTime? b) => b is null || a > b ? a : b;

    private sealed record Device(Tablet Tablet, TimeSpan Ahead)
    {
        public int Unsaved { get; set; }
    }
}
