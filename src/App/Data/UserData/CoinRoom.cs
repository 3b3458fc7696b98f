using App.Data.CloudStates;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>All coins that the user's figures have brought home.</summary>
public sealed class CoinRoom(UserStateFile file, AccountRoom accounts)
    : SyncedRoom<MoskSyncCoinState>(file, new("Coins", "moskCoinState", "Syncing State. State: Coin."))
{
    /// <summary>With what was added, 0 after a reset.</summary>
    public event Action<int>? Changed;

    /// <summary>After a restart nobody would know that coins may have arrived, and they would be added twice.</summary>
    public override bool MustBeSavedFirst => true;

    public int Total => Get<State>().TotalCoinCount;
    public int SinceLastSync => Get<State>().TotalCoinCountSinceLastSync;

    /// <summary>Does not save.</summary>
    public void Add(int amount)
    {
        Change<State>(kept =>
        {
            kept.TotalCoinCount = (int)Math.Min((long)kept.TotalCoinCount + amount, int.MaxValue);
            kept.TotalCoinCountSinceLastSync += amount;
        });
        Changed?.Invoke(amount);
    }

    /// <summary>What the cloud does not have yet is still sent.</summary>
    public void Reset()
    {
        Change<State>(static kept => kept.TotalCoinCount = 0);
        Changed?.Invoke(0);
    }

    public void ResetSinceLastSync() => Change<State>(static kept => kept.TotalCoinCountSinceLastSync = 0);

    /// <summary>Takes over a total to which the coins since the last sync have still to be added.</summary>
    public void Reconcile(int remoteTotal) => Change<State>(kept => kept.TotalCoinCount =
        (int)Math.Clamp((long)remoteTotal + kept.TotalCoinCountSinceLastSync, kept.TotalCoinCount, int.MaxValue));

    protected override Merged Merge(MoskSyncCoinState? remote, string account)
    {
        var shown = Total;
        OpenAccount(account);
        var (before, earned) = (Total, SinceLastSync);
        Logger.Debug("Reconciling coin count with remote...");
        Logger.Debug($"Coin count before reconciling:\ntotalCoinCountLocal={before}\ntotalCoinCountSinceLastsync={earned}\ntotalCoinCountRemote={remote?.Coins}\n");
        Reconcile(accounts.Ledger.Merge(remote?.Coins ?? 0, remote?.Earned, before - earned));
        Logger.Debug($"Coin count after reconciling:\ntotalCoinCountLocal={Total}\n");
        return new(IsLocalOutdated: shown != Total);
    }

    protected override MoskSyncCoinState ForCloud() => new() { Coins = Total, Earned = accounts.Ledger.Send(SinceLastSync) };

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
