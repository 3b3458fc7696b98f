using App.Data.CloudStates;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>The total number of coins that the user has collected.</summary>
public sealed class CoinRoom(UserStateFile file, AccountRoom accounts)
    : SyncedRoom<MoskSyncCoinState>(file, new("Coins", "moskCoinState", "Syncing State. State: Coin."))
{
    /// <summary>Raised with the number of added coins, 0 after a reset and when another user has signed in.</summary>
    public event Action<int>? OnCoinCountChanged;

    /// <summary>Sent coins must be recorded first; otherwise they could be added twice after a restart.</summary>
    public override bool MustBeSavedFirst => true;

    public int GetTotalCoinCount() => Get<State>().TotalCoinCount;
    public int GetTotalCoinCountSinceLastSync() => Get<State>().TotalCoinCountSinceLastSync;

    /// <summary>Does not save.</summary>
    public void AddToTotalCoinCount(int amount)
    {
        Change<State>(kept => kept.Add(amount));
        OnCoinCountChanged.Call(amount);
    }

    /// <summary>Sets the total to 0. Coins that the cloud does not have yet are still sent.</summary>
    public void ResetTotalCoinCount()
    {
        Change<State>(static kept => kept.TotalCoinCount = 0);
        OnCoinCountChanged.Call(0);
    }

    public void ResetTotalCoinCountSinceLastSync() => Change<State>(static kept => kept.TotalCoinCountSinceLastSync = 0);

    /// <summary>
    /// Sets the total to <paramref name="remoteTotal"/> plus the coins earned since the last sync. The total never decreases.
    /// </summary>
    public void ReconcileTotalCoins(int remoteTotal) => Change<State>(kept => kept.TotalCoinCount =
        (int)Math.Clamp((long)remoteTotal + kept.TotalCoinCountSinceLastSync, kept.TotalCoinCount, int.MaxValue));

    /// <summary>Called when other coins than before are on display.</summary>
    internal void TellChange() => OnCoinCountChanged.Call(0);

    /// <summary>Shows the account's coins and those that were earned while nobody was signed in.</summary>
    internal static void SignIn(string account, UserStateStore store)
    {
        var (kept, ledger) = (store.Get<State>(), AccountRoom.LedgerOf(store));
        var isShown = ledger.AccountId == account || !ledger.IsInUse; // an older app does not tell whose coins it has shown
        kept.TotalCoinCountSinceLastSync = Math.Max(0, kept.TotalCoinCountSinceLastSync + ledger.Open(account));
        kept.TotalCoinCount = (int)Math.Clamp((long)ledger.Total + kept.TotalCoinCountSinceLastSync,
            isShown ? kept.TotalCoinCount : 0, int.MaxValue);
    }

    /// <summary>Leaves the coins with the account that signs out, also those that a figure has earned alone, and shows none.</summary>
    internal static void SignOut(string account, UserStateStore store)
    {
        var kept = store.Get<State>();
        kept.Add(LevelRoom.TakeEarnedAlone(store));
        AccountRoom.LedgerOf(store).Close(account, kept.TotalCoinCountSinceLastSync, kept.TotalCoinCount - kept.TotalCoinCountSinceLastSync);
        kept.Clear();
    }

    protected override Merged Merge(MoskSyncCoinState? remote)
    {
        var (before, earned) = (GetTotalCoinCount(), GetTotalCoinCountSinceLastSync());
        Logger.Debug("Reconciling coin count with remote...");
        Logger.Debug(
            $"Coin count before reconciling:\ntotalCoinCountLocal={before}\n"
            + $"totalCoinCountSinceLastsync={earned}\ntotalCoinCountRemote={remote?.Coins}\n");
        var total = accounts.Ledger.Merge(remote?.Coins ?? 0, remote?.Earned, remote?.Erased, before - earned);
        // less than before if another device has reset the progress
        Change<State>(kept => kept.TotalCoinCount = (int)Math.Clamp((long)total + kept.TotalCoinCountSinceLastSync, 0, int.MaxValue));
        Logger.Debug($"Coin count after reconciling:\ntotalCoinCountLocal={GetTotalCoinCount()}\n");
        return new(IsLocalOutdated: before != GetTotalCoinCount());
    }

    protected override MoskSyncCoinState ForCloud() =>
        new()
        {
            Coins = GetTotalCoinCount(),
            Earned = accounts.Ledger.Send(GetTotalCoinCountSinceLastSync()),
            Erased = accounts.Ledger.Erased,
        };

    protected override MoskSyncCoinState ForReset()
    {
        var (earned, erased) = accounts.Ledger.AfterReset(GetTotalCoinCountSinceLastSync());
        return new() { Earned = earned, Erased = erased };
    }

    public override void HasBeenReset() => Change<State>(kept =>
    {
        accounts.Ledger.Reset(kept.TotalCoinCountSinceLastSync);
        kept.Clear();
    });

    /// <summary>Only confirms the coins that were sent; coins earned during the upload are sent with the next sync.</summary>
    public override void HasArrived()
    {
        Change<State>(kept => kept.TotalCoinCountSinceLastSync -= accounts.Ledger.Settle());
        Save();
    }

    private sealed class State : IKept
    {
        [JsonProperty("_totalCoinCount", Order = 23)] public int TotalCoinCount;
        [JsonProperty("_totalCoinCountSinceLastSync", Order = 24)] public int TotalCoinCountSinceLastSync;

        public void Add(int amount)
        {
            TotalCoinCount = (int)Math.Min((long)TotalCoinCount + amount, int.MaxValue);
            TotalCoinCountSinceLastSync += amount;
        }

        public void Clear() => TotalCoinCount = TotalCoinCountSinceLastSync = 0;
    }
}

public sealed class MoskSyncCoinState : SynchronizedUserState
{
    [JsonProperty("coins")] public int Coins { get; set; }

    /// <summary>The earned coins by device, for the <see cref="CloudLedger"/>. Null in states written by older apps.</summary>
    [JsonProperty("earned", NullValueHandling = NullValueHandling.Ignore)] public Dictionary<string, int>? Earned { get; set; }

    /// <summary>Those of them that resets have deleted. Null if there was none.</summary>
    [JsonProperty("erased", NullValueHandling = NullValueHandling.Ignore)] public IReadOnlyDictionary<string, int>? Erased { get; set; }
}
