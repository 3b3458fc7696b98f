using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>
/// Keeps track of each account's coins in the cloud, so that no coin is lost or counted twice. The total alone is not enough:
/// an upload without a response may or may not have arrived, another device may have overwritten it, and another user may
/// have signed in since. The cloud therefore stores, besides the total, the coins that each device has earned. Every device
/// remembers the highest numbers that it has seen and merges by taking the higher one, so the order and the number of syncs
/// do not matter. A reset deletes none of these numbers, which other devices still know, but notes how many coins of each device it has
/// erased.
/// </summary>
public sealed class CloudLedger
{
    /// <summary>The name under which coins from before the earned coins were stored by device are erased.</summary>
    private const string Undivided = "";

    [JsonProperty] private string device = "";
    [JsonProperty] private string account = "";

    /// <summary>The number of coins since the last sync that were sent, but not confirmed.</summary>
    [JsonProperty] private int underWay;
    [JsonProperty] private Dictionary<string, Account> accounts = [];

    public bool IsInUse => accounts.Count > 0;

    /// <summary>All accounts that were signed in on this device and still exist.</summary>
    public IReadOnlyCollection<string> Accounts => accounts.Keys;

    /// <summary>The signed-in account. States written by older apps keep it after a sign-out.</summary>
    public string AccountId => account;

    /// <summary>
    /// The name under which this device's coins are counted. After a reset it is another one, because other devices may still know the
    /// coins from before.
    /// </summary>
    private string Device => accounts.GetValueOrDefault(account)?.Device is { Length: > 0 } own ? own : device;

    /// <summary>The account's coins without those that are still to be sent, as far as this device knows.</summary>
    public int Total => (int)Math.Min(Find(account).Undivided + Divided(Find(account)), int.MaxValue);

    /// <summary>The erased coins by device; null if the account was never reset.</summary>
    public IReadOnlyDictionary<string, int>? Erased => Find(account).Erased is { Count: > 0 } erased ? erased : null;

    /// <summary>
    /// Switches to another account. Unconfirmed coins stay with the previous account until it is opened again. Returns the
    /// change in the number of coins that are still to be sent.
    /// </summary>
    public int Open(string id)
    {
        if (device.Length == 0) device = Guid.NewGuid().ToString("N");
        var left = underWay;
        if (account.Length > 0) Find(account).Waiting = left;
        account = id;
        (underWay, Find(id).Waiting) = (Find(id).Waiting, 0);
        return underWay - left;
    }

    /// <summary>
    /// Leaves the account when its user signs out. Coins that are still to be sent stay with it until it is opened again; those that were
    /// never sent are treated like unconfirmed ones.
    /// </summary>
    /// <param name="coins">The number of coins that are still to be sent.</param>
    /// <param name="local">As for <see cref="Merge"/>.</param>
    public void Close(string id, int coins, int local)
    {
        if (account != id) Open(id); // the ledger of a damaged file may not know who was signed in
        var known = Find(account);
        known.Undivided = Math.Max(known.Undivided, local - Divided(known));
        known.Waiting = coins;
        underWay = 0;
        account = "";
    }

    /// <summary>Removes the account without a name that earlier versions added when a user signed out during a reset.</summary>
    public void Mend() => accounts.Remove("");

    public void Forget(string id)
    {
        accounts.Remove(id);
        if (account == id) (account, underWay) = ("", 0);
    }

    /// <summary>Returns false if there are no accounts.</summary>
    public bool TakeOver(CloudLedger before)
    {
        (device, account, accounts) = (before.device, before.account, before.accounts);
        return IsInUse;
    }

    /// <summary>Erases all coins of the open account that the cloud may have.</summary>
    /// <param name="coins">The number of coins that are still to be sent, or may be on their way.</param>
    public void Reset(int coins)
    {
        var known = Find(account);
        (known.Earned, known.Erased) = AfterReset(coins);
        known.Device = Guid.NewGuid().ToString("N");
        underWay = 0;
    }

    /// <summary>Returns the earned and the erased coins by device, as they are after a reset.</summary>
    public (Dictionary<string, int> Earned, Dictionary<string, int> Erased) AfterReset(int coins)
    {
        var known = Find(account);
        var earned = new Dictionary<string, int>(known.Earned) { [Device] = known.Earned.GetValueOrDefault(Device) + coins };
        return (earned, new(earned) { [Undivided] = (int)Math.Min(known.Undivided, int.MaxValue) });
    }

    /// <summary>Merges the cloud's state and returns the account's coins without those that are still to be sent.</summary>
    /// <param name="earned">The earned coins by device; null in states written by older apps.</param>
    /// <param name="erased">The erased coins by device; null if the account was never reset.</param>
    /// <param name="local">The coins that this device has shown so far, without those that are still to be sent.</param>
    public int Merge(int total, IReadOnlyDictionary<string, int>? earned, IReadOnlyDictionary<string, int>? erased, int local)
    {
        var known = Find(account);
        var remote = earned is null ? Divided(known) : Sum(earned) - Sum(erased ?? new Dictionary<string, int>());
        known.Undivided = Math.Max(known.Undivided, Math.Max(local - Divided(known), total - remote));
        foreach (var (other, coins) in earned ?? new Dictionary<string, int>())
        {
            // The cloud may already include coins of this device that are not confirmed yet.
            var settled = other == Device ? coins - underWay : coins;
            known.Earned[other] = Math.Max(settled, known.Earned.GetValueOrDefault(other));
        }
        foreach (var (other, coins) in erased ?? new Dictionary<string, int>())
            known.Erased[other] = Math.Max(coins, known.Erased.GetValueOrDefault(other));
        return Total;
    }

    /// <summary>Marks <paramref name="coins"/> as sent and returns the earned coins by device, including them.</summary>
    public Dictionary<string, int> Send(int coins)
    {
        underWay = coins;
        var earned = Find(account).Earned;
        return new(earned) { [Device] = earned.GetValueOrDefault(Device) + coins };
    }

    /// <summary>Confirms that the sent coins have arrived and returns their number; 0 if the progress was reset in the meantime.</summary>
    public int Settle()
    {
        var coins = underWay;
        underWay = 0;
        if (coins > 0) Find(account).Earned[Device] = Find(account).Earned.GetValueOrDefault(Device) + coins;
        return coins;
    }

    /// <summary>
    /// The coins that are counted by device, without the erased ones. Negative if coins were erased that are not confirmed.
    /// </summary>
    private static long Divided(Account account) => Sum(account.Earned) - Sum(account.Erased);

    private static long Sum(IReadOnlyDictionary<string, int> earned) => earned.Values.Sum(static coins => (long)coins);

    private Account Find(string id)
    {
        if (id.Length == 0) throw new InvalidOperationException("Nobody is signed in."); // an entry would count as one more child
        if (!accounts.TryGetValue(id, out var found)) accounts.Add(id, found = new());
        return found;
    }

    private sealed class Account
    {
        /// <summary>Coins from before the earned coins were stored by device.</summary>
        [JsonProperty("undivided")] public long Undivided { get; set; }
        [JsonProperty("earned")] public Dictionary<string, int> Earned { get; set; } = [];

        /// <summary>Coins deleted by resets, by the device that had earned them.</summary>
        [JsonProperty("erased")] public Dictionary<string, int> Erased { get; set; } = [];
        [JsonProperty("waiting")] public int Waiting { get; set; }

        /// <summary>Empty unless this account's progress was reset.</summary>
        [JsonProperty("device")] public string Device { get; set; } = "";
    }
}
