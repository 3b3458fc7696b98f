using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>
/// What this device knows of each account's progress in the cloud, so that no coin is lost or counted twice. A total alone
/// cannot tell: an upload without an answer may have arrived or not, another device may have written over it, and somebody
/// else may have signed in since. The cloud therefore holds what each device has earned beside the total. Every device
/// remembers the highest numbers that it has seen, and the higher one counts, in whatever order and however often they meet.
/// </summary>
public sealed class CloudLedger
{
    [JsonProperty] private string device = "";
    [JsonProperty] private string account = "";

    /// <summary>So many of the coins since the last sync may have reached the account already.</summary>
    [JsonProperty] private int underWay;
    [JsonProperty] private Dictionary<string, Account> accounts = [];

    public bool IsInUse => accounts.Count > 0;

    /// <summary>Whose coins this device shows; empty before the first sync.</summary>
    public string AccountId => account;

    /// <summary>Whether the account's favourites have ever been merged with this device's.</summary>
    public bool HasFavoritesOf(string id) => accounts.GetValueOrDefault(id)?.HasFavorites == true;

    public void MarkFavoritesOf(string id) => Find(id).HasFavorites = true;

    /// <summary>
    /// Goes on with another account. Coins that may have reached the last one wait there for its return. Answers how many
    /// coins there are to send more, or less, than before.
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

    /// <summary>Takes over what the cloud has, and answers the account's coins but for those that are still to be sent.</summary>
    /// <param name="earned">By device; none in the records of apps that do not know of it, and after a reset.</param>
    /// <param name="local">What this device has shown so far, without the coins that are still to be sent.</param>
    public int Merge(int total, IReadOnlyDictionary<string, int>? earned, int local)
    {
        var known = Find(account);
        known.Undivided = Math.Max(known.Undivided, Math.Max(local - Sum(known.Earned), total - Sum(earned ?? known.Earned)));
        foreach (var (other, coins) in earned ?? new Dictionary<string, int>())
        {
            // Of its own coins the cloud may have some that this device still counts as unsent.
            var settled = other == device ? coins - underWay : coins;
            known.Earned[other] = Math.Max(settled, known.Earned.GetValueOrDefault(other));
        }
        return (int)Math.Min(known.Undivided + Sum(known.Earned), int.MaxValue);
    }

    /// <summary>What each device has earned, with coins that are about to be sent.</summary>
    public Dictionary<string, int> Send(int coins)
    {
        underWay = coins;
        var earned = Find(account).Earned;
        return new(earned) { [device] = earned.GetValueOrDefault(device) + coins };
    }

    /// <summary>The cloud has what was under way. Answers how many coins that were: none if the progress was reset meanwhile.</summary>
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
        /// <summary>Coins from before anybody wrote down who had earned them.</summary>
        [JsonProperty("undivided")] public long Undivided { get; set; }
        [JsonProperty("earned")] public Dictionary<string, int> Earned { get; private set; } = [];
        [JsonProperty("waiting")] public int Waiting { get; set; }
        [JsonProperty("hasFavorites")] public bool HasFavorites { get; set; }
    }
}
