using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>
/// Keeps track of each account's coins in the cloud, so that no coin is lost or counted twice. The total alone is not enough:
/// an upload without a response may or may not have arrived, another device may have overwritten it, and another user may
/// have signed in since. The cloud therefore stores, besides the total, the coins that each device has earned. Every device
/// remembers the highest numbers that it has seen and merges by taking the higher one, so the order and the number of syncs
/// do not matter.
/// </summary>
public sealed class CloudLedger
{
    [JsonProperty] private string device = "";
    [JsonProperty] private string account = "";

    /// <summary>The number of coins since the last sync that were sent, but not confirmed.</summary>
    [JsonProperty] private int underWay;
    [JsonProperty] private Dictionary<string, Account> accounts = [];

    public bool IsInUse => accounts.Count > 0;

    /// <summary>The signed-in account. States written by older apps keep it after a sign-out.</summary>
    public string AccountId => account;

    /// <summary>
    /// The name under which this device's coins are counted. After a reset it is another one, because other devices may still know the
    /// coins from before.
    /// </summary>
    private string Device => accounts.GetValueOrDefault(account)?.Device is { Length: > 0 } own ? own : device;

    /// <summary>Whether the account's favourites have ever been merged with this device's.</summary>
    public bool HasFavoritesOf(string id) => accounts.GetValueOrDefault(id)?.HasFavorites == true;

    /// <summary>The account's coins without those that are still to be sent, as far as this device knows.</summary>
    public int Total => (int)Math.Min(Find(account).Undivided + Sum(Find(account).Earned), int.MaxValue);

    public void MarkFavoritesOf(string id) => Find(id).HasFavorites = true;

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
    public void Close(int coins, int local)
    {
        var known = Find(account);
        known.Undivided = Math.Max(known.Undivided, local - Sum(known.Earned));
        known.Waiting = coins;
        underWay = 0;
        account = "";
    }

    /// <summary>Takes over all accounts but the open one, whose progress was reset. Returns false if there are none.</summary>
    public bool TakeOver(CloudLedger before)
    {
        accounts = before.accounts.Where(each => each.Key != before.account).ToDictionary();
        var hasOthers = accounts.Count > 0;
        device = before.device;
        account = before.account;
        if (account.Length > 0) Find(account).Device = Guid.NewGuid().ToString("N");
        return hasOthers;
    }

    /// <summary>Merges the cloud's state and returns the account's coins without those that are still to be sent.</summary>
    /// <param name="earned">The earned coins by device; null after a reset and in states written by older apps.</param>
    /// <param name="local">The coins that this device has shown so far, without those that are still to be sent.</param>
    public int Merge(int total, IReadOnlyDictionary<string, int>? earned, int local)
    {
        var known = Find(account);
        known.Undivided = Math.Max(known.Undivided, Math.Max(local - Sum(known.Earned), total - Sum(earned ?? known.Earned)));
        foreach (var (other, coins) in earned ?? new Dictionary<string, int>())
        {
            // The cloud may already include coins of this device that are not confirmed yet.
            var settled = other == Device ? coins - underWay : coins;
            known.Earned[other] = Math.Max(settled, known.Earned.GetValueOrDefault(other));
        }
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

    private static long Sum(IReadOnlyDictionary<string, int> earned) => earned.Values.Sum(static coins => (long)coins);

    private Account Find(string id)
    {
        if (!accounts.TryGetValue(id, out var found)) accounts.Add(id, found = new());
        return found;
    }

    private sealed class Account
    {
        /// <summary>Coins from before the earned coins were stored by device.</summary>
        [JsonProperty("undivided")] public long Undivided { get; set; }
        [JsonProperty("earned")] public Dictionary<string, int> Earned { get; private set; } = [];
        [JsonProperty("waiting")] public int Waiting { get; set; }
        [JsonProperty("hasFavorites")] public bool HasFavorites { get; set; }

        /// <summary>Empty unless this account's progress was reset.</summary>
        [JsonProperty("device")] public string Device { get; set; } = "";
    }
}
