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

    /// <summary>The account whose coins this device shows; empty before the first sync.</summary>
    public string AccountId => account;

    /// <summary>Whether the account's favourites have ever been merged with this device's.</summary>
    public bool HasFavoritesOf(string id) => accounts.GetValueOrDefault(id)?.HasFavorites == true;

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
            var settled = other == device ? coins - underWay : coins;
            known.Earned[other] = Math.Max(settled, known.Earned.GetValueOrDefault(other));
        }
        return (int)Math.Min(known.Undivided + Sum(known.Earned), int.MaxValue);
    }

    /// <summary>Marks <paramref name="coins"/> as sent and returns the earned coins by device, including them.</summary>
    public Dictionary<string, int> Send(int coins)
    {
        underWay = coins;
        var earned = Find(account).Earned;
        return new(earned) { [device] = earned.GetValueOrDefault(device) + coins };
    }

    /// <summary>Confirms that the sent coins have arrived and returns their number; 0 if the progress was reset in the meantime.</summary>
    public int Settle()
    {
        var coins = underWay;
        underWay = 0;
        if (coins > 0) Find(account).Earned[device] = Find(account).Earned.GetValueOrDefault(device) + coins;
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
    }
}
