using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>How many coins of an account's total each device has earned.</summary>
/// <param name="Begun">The time stamp of the undivided total that this division followed; empty at an account's start.</param>
public sealed record CoinShares([property: JsonProperty("begun")] string Begun, [property: JsonProperty("devices")] Dictionary<string, int> Devices);

/// <summary>
/// Keeps coins from being lost or counted twice between devices. An upload without an answer may have arrived or not, and
/// another device may have written over it since, so that a total alone cannot tell. The cloud therefore holds each
/// device's share beside the total, and every device remembers the shares that it has seen.
/// </summary>
public sealed class CoinLedger
{
    [JsonProperty] private string device = "";
    [JsonProperty] private string account = "";
    [JsonProperty] private bool hasLeft;
    [JsonProperty] private string begun = "";
    [JsonProperty] private Dictionary<string, int> shares = [];

    public bool IsInUse => device.Length > 0;

    /// <summary>
    /// Takes over the cloud's shares, and answers what its total lacks: more than 0 if a slower device has written over
    /// somebody's coins, less if it has coins that this device still counts as not uploaded.
    /// </summary>
    /// <param name="owner">The account's id; empty if it is not known yet.</param>
    /// <param name="timestamp">Of the cloud's record, should its total not be divided.</param>
    public int Compare(string owner, string timestamp, CoinShares? remote)
    {
        if (!IsInUse) device = Guid.NewGuid().ToString("N");
        remote ??= new(timestamp, []);
        var isSameAccount = owner.Length > 0 && account.Length > 0 ? owner == account : !hasLeft;
        var known = isSameAccount && remote.Begun == begun && shares.Count > 0 ? shares : remote.Devices;
        var merged = new Dictionary<string, int>(remote.Devices) { [device] = known.GetValueOrDefault(device) };
        var lacking = merged[device] - remote.Devices.GetValueOrDefault(device);
        foreach (var (other, share) in known)
        {
            var there = merged.GetValueOrDefault(other);
            if (share <= there) continue;
            lacking += share - there;
            merged[other] = share;
        }
        if (owner.Length > 0 || !isSameAccount) account = owner;
        (hasLeft, begun, shares) = (false, remote.Begun, merged);
        return lacking;
    }

    /// <summary>The shares with coins that are on their way to the cloud.</summary>
    public CoinShares With(int coins) => new(begun, new(shares) { [device] = shares.GetValueOrDefault(device) + coins });

    public void Settle(int coins) => shares[device] = shares.GetValueOrDefault(device) + coins;

    /// <summary>The next account may be another one.</summary>
    public void Leave() => hasLeft = true;
}
