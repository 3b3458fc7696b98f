using App.Data;
using App.Data.UserData;
using Engine.Storage;
using Engine.Time;

namespace App.Tests.Data;

/// <summary>
/// Several devices of one household, on which random actions are played. Remembers whose the progress in their files is, because none of it
/// may be lost, counted twice or given to another account.
/// </summary>
internal sealed class Family
{
    private readonly Cloud cloud;
    private readonly string name;
    private readonly Random chance;
    private readonly bool withResets;
    private readonly string[] accounts;
    private readonly Owners least, most;
    private readonly Device[] devices;

    public Family(Cloud cloud, int seed, int accountCount, bool withResets)
    {
        this.cloud = cloud;
        name = $"Seed {seed}";
        chance = new(seed);
        this.withResets = withResets;
        accounts = [.. new[] { "mika", "kim" }.Take(accountCount)];
        (least, most) = (new(accounts), new(accounts));
        cloud.States.Clear();
        devices = [.. Enumerable.Range(0, 2 + seed % 2).Select(NewDevice)];
    }

    private Device NewDevice(int index)
    {
        // The ticks keep two devices from acting at exactly the same time.
        var ahead = TimeSpan.FromMinutes(chance.Next(-90, 90)) + TimeSpan.FromTicks(index);
        return new(new(cloud, Path.Combine(Folders.User, $"{name} {index}")), ahead, least, most);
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
            foreach (var killed in devices.Where(each => each.Tablet.IsKilled)) killed.Restart(killed.Tablet.Restart);
        }
        while (cloud.Requests.Count > 0) cloud.Disturb(chance);
        foreach (var device in devices)
        {
            device.Tablet.IsDiskFull = false;
            device.Tablet.SavesLeft = 0;
            device.Restart(device.Tablet.Restart);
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
                device.Do(progress => progress.Coins += coins);
                data.AddToTotalCoinCount(coins);
                _ = tablet.Sync.SyncCoinCount();
                data.SaveUserState();
                break;
            case 4:
                device.Do(progress =>
                {
                    progress.BestRace = Math.Max(progress.BestRace, step);
                    progress.Exercises.Add(100 + step);
                });
                data.SaveRace(step);
                data.SetExerciseCompleted(100 + step);
                _ = tablet.Sync.SyncTrainingState();
                break;
            case 5 or 6:
                tablet.Sync.SyncAll(isLoginSync: chance.Next(2) == 0, null);
                break;
            case 7:
                device.Restart(tablet.Restart);
                break;
            case 8:
                tablet.SavesLeft = chance.Next(1, 5);
                tablet.IsLastSaveWritten = chance.Next(2) == 0;
                break;
            case 9:
                tablet.IsDiskFull = !tablet.IsDiskFull;
                break;
            case 10:
                if (chance.Next(3) == 0) tablet.EndSession();
                else tablet.AttemptLogout().Unawaited();
                break;
            case 11 or 12:
                SignIn(tablet, accounts[chance.Next(accounts.Length)]);
                break;
            case 13:
                var set = chance.Next(2) == 0 ? "81201" : "81400";
                if (chance.Next(3) > 0)
                {
                    device.Do(progress => progress.Sets.Add(set));
                    data.AddToDigitalCollection(set);
                    data.UnboxSet(set);
                }
                else
                {
                    device.Do(progress => progress.Remove(set));
                    data.RemoveFromDigitalCollection(set);
                }
                break;
            case 14:
                device.Do(progress => progress.Favourites.Add($"post-{step}"));
                data.AddFavoriteContent($"post-{step}", "");
                data.SaveUserState();
                _ = tablet.Sync.SyncFavoriteState(isLoginSync: false);
                break;
            case 18:
                HandClock.Advance(5); // long enough for failed syncs to be repeated
                break;
            case 15:
                data.LoadUserState();
                if (!tablet.IsDiskFull) device.Forget();
                break;
            case 16:
                tablet.Close();
                device.Restart(tablet.Open);
                break;
            case 17 when withResets && chance.Next(3) == 0:
                device.Reset().Unawaited();
                break;
            default:
                cloud.Disturb(chance);
                break;
        }
    }

    private void Check()
    {
        foreach (var account in (string[])[.. accounts, .. accounts]) SyncEverybody(account);
        foreach (var account in accounts)
        {
            SyncEverybody(account);
            var first = devices[0].Tablet.Data;
            foreach (var data in devices.Select(static device => device.Tablet.Data))
            {
                Assert.Equal((name, account, first.GetTotalCoinCount(), 0),
                    (name, account, data.GetTotalCoinCount(), data.GetTotalCoinCountSinceLastSync()));
                Assert.Equal((name, first.GetRacingStats().LastRaceCoins, first.GetRacingStats().BestRaceCoins),
                    (name, data.GetRacingStats().LastRaceCoins, data.GetRacingStats().BestRaceCoins));
                Assert.Equal(first.GetDigitalCollection().OrderBy(static set => set.Sku).Select(TimesOf),
                    data.GetDigitalCollection().OrderBy(static set => set.Sku).Select(TimesOf));
                least[account].Check($"{name}, {account}", data, most[account]);
                if (!withResets) Assert.Equal((name, account, least[account].Coins), (name, account, data.GetTotalCoinCount()));
            }
        }
    }

    /// <summary>Syncs every device twice, so that the first one also receives the changes of the last one.</summary>
    private void SyncEverybody(string account)
    {
        foreach (var device in (Device[])[.. devices, .. devices])
        {
            if (device.Tablet.IsAuthenticated) device.Tablet.EndSession();
            device.Tablet.SignIn(account);
            cloud.Serve();
            Assert.True(device.Tablet.Sync.SyncState.State == SyncResult.Success, name);
        }
    }

    private static void SignIn(Tablet tablet, string account)
    {
        if (tablet.Account == account) return;
        if (tablet.IsAuthenticated) tablet.EndSession();
        tablet.SignIn(account);
    }

    private static DateTime?[] TimesOf(DigitalCollectionState set) =>
        [set.AddedTimestamp, set.RemovedTimestamp, set.UnboxedTimestamp, set.UnboxAnimationPlayedTimestamp];

    /// <summary>What an account must have, or what was earned on a device while nobody was signed in.</summary>
    private sealed class Progress
    {
        private readonly HashSet<string> removedSets = [];

        public int Coins { get; set; }
        public int BestRace { get; set; }
        public HashSet<int> Exercises { get; } = [];
        public HashSet<string> Favourites { get; } = [];
        public HashSet<string> Sets { get; } = [];

        /// <summary>Whether this belongs to no account yet. Then only the device's latest change of a set counts.</summary>
        public bool IsLoose { get; init; }

        public void Remove(string set)
        {
            if (IsLoose) Sets.Remove(set);
            else removedSets.Add(set);
        }

        public void Add(Progress other)
        {
            Coins += other.Coins;
            BestRace = Math.Max(BestRace, other.BestRace);
            Exercises.UnionWith(other.Exercises);
            Favourites.UnionWith(other.Favourites);
            Sets.UnionWith(other.Sets);
        }

        /// <param name="most">Also has what was lost with a kill or a reset, but may have reached the cloud before.</param>
        public void Check(string name, DataManager data, Progress most)
        {
            var (coins, best) = (data.GetTotalCoinCount(), data.GetRacingStats().BestRaceCoins);
            Assert.True(coins >= Coins && coins <= most.Coins, $"{name}: {coins} of {Coins} to {most.Coins} coins.");
            Assert.True(best >= BestRace && best <= most.BestRace, $"{name}: best race {best}, not {BestRace} to {most.BestRace}.");
            Compare("exercises", Exercises, data.GetCompletedExercises().Select(static exercise => exercise.UID), most.Exercises);
            Compare("favourites", Favourites, data.GetFavorites().Select(static favourite => favourite.GetIdentifier()), most.Favourites);
            // Of an addition and a removal the later one wins, by clocks that differ.
            Compare("sets", Sets.Except(most.removedSets),
                data.GetDigitalCollection().Select(static set => set.Sku).Where(data.IsInDigitalCollection), most.Sets);

            void Compare<T>(string what, IEnumerable<T> least, IEnumerable<T> found, IEnumerable<T> most)
            {
                Assert.True(!least.Except(found).Any(), $"{name} has lost {what}: {string.Join(", ", least.Except(found))}.");
                Assert.True(!found.Except(most).Any(), $"{name} has {what} of others: {string.Join(", ", found.Except(most))}.");
            }
        }
    }

    /// <summary>Whose the progress is that the devices have made.</summary>
    private sealed class Owners(IEnumerable<string> names)
    {
        private readonly Dictionary<string, Progress> accounts = names.ToDictionary(static name => name, static _ => new Progress());

        public Progress this[string name] => accounts[name];

        public void Reset(string name) => accounts[name] = new();
    }

    /// <summary>Follows one device through sign-ins and sign-outs.</summary>
    private sealed class Belongings(Owners owners)
    {
        private Progress loose = new() { IsLoose = true };
        private string owner = "";

        public Progress Current => owner.Length > 0 ? owners[owner] : loose;

        public void Enter(string? account)
        {
            owner = account ?? "";
            if (account is null) return;
            Current.Add(loose);
            loose = new() { IsLoose = true };
        }

        /// <summary>Continues with what the device had saved, which may belong to nobody although a user had signed in since.</summary>
        public void GoBackTo(Belongings saved)
        {
            owner = saved.owner;
            loose.Add(saved.loose);
        }

        public void Reset(string? account)
        {
            if (account is not null) owners.Reset(account);
            else loose = new() { IsLoose = true };
        }
    }

    private sealed class Device
    {
        private readonly Belongings saved, done;
        private readonly List<Action> unsaved = [];

        /// <summary>Whose progress is being reset. What has left counts, even if the program ends or another user signs in.</summary>
        private readonly List<string?> asked = [];

        /// <param name="least">What is in the devices' files.</param>
        /// <param name="most">Everything that was ever done.</param>
        public Device(Tablet tablet, TimeSpan ahead, Owners least, Owners most)
        {
            Tablet = tablet;
            Ahead = ahead;
            saved = new(least);
            done = new(most);
            saved.Enter(tablet.Account);
            done.Enter(tablet.Account);
            tablet.OnAccountChanging = account =>
            {
                done.Enter(account);
                unsaved.Add(() => saved.Enter(account));
            };
            tablet.OnSaved = HasSaved;
        }

        public Tablet Tablet { get; }
        public TimeSpan Ahead { get; }

        /// <summary>Records progress of the current user, which may not be lost any more once the device has saved it.</summary>
        public void Do(Action<Progress> deed)
        {
            deed(done.Current);
            unsaved.Add(() => deed(saved.Current));
        }

        public void Forget() => unsaved.Clear();

        public void Restart(Action how)
        {
            var account = Tablet.Account;
            asked.ForEach(saved.Reset);
            asked.Clear();
            Forget();
            done.GoBackTo(saved);
            done.Enter(account);
            unsaved.Add(() => saved.Enter(account));
            how();
        }

        public async Task Reset()
        {
            var (data, account, isInterrupted) = (Tablet.Data, Tablet.Account, false);
            asked.Add(account);
            try
            {
                if (await Tablet.Sync.ResetProgress(null) != ResetResult.Done) return;
            }
            catch (OperationCanceledException) { isInterrupted = true; }
            finally { asked.Remove(account); }
            saved.Reset(account); // the cloud is empty, even if this device cannot save that
            unsaved.Add(() => saved.Reset(account));
            if (isInterrupted || Tablet.Data != data) return;
            data.DeleteUserStateDataStore();
            if (!Tablet.IsDiskFull) HasSaved();
            data.ReloadUserData();
            data.ResetTotalCoinCount();
            data.ResetRacingStats();
        }

        private void HasSaved()
        {
            foreach (var deed in unsaved) deed();
            unsaved.Clear();
        }
    }
}
