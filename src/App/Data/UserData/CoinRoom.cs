using App.Data.CloudStates;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>All coins that the user's figures have brought home.</summary>
public sealed class CoinRoom(UserStateFile file, AccountRoom accounts)
    : SyncedRoom<MoskSyncCoinState>(file, new("Coins", "moskCoinState", "Syncing State. State: Coin."))
{
    /// <summary>With what was added, 0 after a reset.</summary>
    public event Action<int>? OnCoinCountChanged;

    /// <summary>After a restart nobody would know that coins may have arrived, and they would be added twice.</summary>
    public override bool MustBeSavedFirst => true;

    public int GetTotalCoinCount() => Get<State>().TotalCoinCount;
    public int GetTotalCoinCountSinceLastSync() => Get<State>().TotalCoinCountSinceLastSync;

    /// <summary>Does not save.</summary>
    public void AddToTotalCoinCount(int amount)
    {
        Change<State>(kept =>
        {
            kept.TotalCoinCount = (int)Math.Min((long)kept.TotalCoinCount + amount, int.MaxValue);
            kept.TotalCoinCountSinceLastSync += amount;
        });
        OnCoinCountChanged.Call(amount);
    }

    /// <summary>What the cloud does not have yet is still sent.</summary>
    public void ResetTotalCoinCount()
    {
        Change<State>(static kept => kept.TotalCoinCount = 0);
        OnCoinCountChanged.Call(0);
    }

    public void ResetTotalCoinCountSinceLastSync() => Change<State>(static kept => kept.TotalCoinCountSinceLastSync = 0);

    /// <summary>Takes over a total to which the coins since the last sync have still to be added.</summary>
    public void ReconcileTotalCoins(int remoteTotal) => Change<State>(kept => kept.TotalCoinCount =
        (int)Math.Clamp((long)remoteTotal + kept.TotalCoinCountSinceLastSync, kept.TotalCoinCount, int.MaxValue));

    protected override Merged Merge(MoskSyncCoinState? remote, string account)
    {
        var shown = GetTotalCoinCount();
        OpenAccount(account);
        var (before, earned) = (GetTotalCoinCount(), GetTotalCoinCountSinceLastSync());
        Logger.Debug("Reconciling coin count with remote...");
        Logger.Debug($"Coin count before reconciling:\ntotalCoinCountLocal={before}\ntotalCoinCountSinceLastsync={earned}\ntotalCoinCountRemote={remote?.Coins}\n");
        ReconcileTotalCoins(accounts.Ledger.Merge(remote?.Coins ?? 0, remote?.Earned, before - earned));
        Logger.Debug($"Coin count after reconciling:\ntotalCoinCountLocal={GetTotalCoinCount()}\n");
        return new(IsLocalOutdated: shown != GetTotalCoinCount());
    }

    protected override MoskSyncCoinState ForCloud() => new() { Coins = GetTotalCoinCount(), Earned = accounts.Ledger.Send(GetTotalCoinCountSinceLastSync()) };

    /// <summary>What came in while the others were under way still waits.</summary>
    public override void HasArrived()
    {
        Change<State>(kept => kept.TotalCoinCountSinceLastSync -= accounts.Ledger.Settle());
        Save();
    }

    /// <summary>Unsent coins go with the user to the next account; the others stay with the last one.</summary>
    private void OpenAccount(string id)
    {
        var ledger = accounts.Ledger;
        if (ledger.AccountId == id) return;
        var isFirst = ledger.AccountId.Length == 0;
        Change<State>(kept =>
        {
            kept.TotalCoinCountSinceLastSync = Math.Max(0, kept.TotalCoinCountSinceLastSync + ledger.Open(id));
            if (!isFirst) kept.TotalCoinCount = kept.TotalCoinCountSinceLastSync;
        });
    }

    private sealed class State : IKept
    {
        [JsonProperty("_totalCoinCount", Order = 23)] public int TotalCoinCount;
        [JsonProperty("_totalCoinCountSinceLastSync", Order = 24)] public int TotalCoinCountSinceLastSync;
    }
}

public sealed class MoskSyncCoinState : SynchronizedUserState
{
    [JsonProperty("coins")] public int Coins { get; set; }

    /// <summary>By device, for the <see cref="CloudLedger"/>. None in the states of apps that do not know of it.</summary>
    [JsonProperty("earned", NullValueHandling = NullValueHandling.Ignore)] public Dictionary<string, int>? Earned { get; set; }
}
