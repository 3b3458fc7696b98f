using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>The data that this device keeps for each account that was signed in on it.</summary>
public sealed class AccountRoom(UserStateFile file) : Room(file)
{
    /// <summary>Changed by other rooms during a sync, always together with their own data, which they then save.</summary>
    internal CloudLedger Ledger => Get<State>().CloudLedger;

    internal static CloudLedger LedgerOf(UserStateStore store) => store.Get<State>().CloudLedger;

    /// <summary>Returns when a grown-up was last asked for consent, or <see cref="DateTime.MinValue"/> if never.</summary>
    public DateTime GetParentalConsentRequestTime(string userId) => Get<State>().Find(userId)?.GetRequestTime() ?? DateTime.MinValue;

    /// <summary>Does not save.</summary>
    public void SetParentalConsentRequestTimeToNow(string userId) => Change<State>(kept =>
    {
        if (kept.Find(userId) is { } state) state.SetParentalConsentRequestTime();
        else kept.ConsentRequests.Add(new(userId));
    });

    /// <summary>Returns when the app last offered to have a grown-up asked, or <see cref="DateTime.MinValue"/> if never.</summary>
    public DateTime GetConsentOfferTime(string userId) => Get<State>().ConsentOffers.GetValueOrDefault(userId);

    /// <summary>Saves.</summary>
    public void SetConsentOfferTimeToNow(string userId)
    {
        Change<State>(kept => kept.ConsentOffers[userId] = Clock.UtcNow);
        Save();
    }

    /// <summary>Returns the account's nickname as it was when its user was last signed in here; null if that was in an older app.</summary>
    public string? GetName(string userId) => Get<State>().Names.GetValueOrDefault(userId);

    /// <summary>Saves if the name is new.</summary>
    public void SetName(string userId, string name)
    {
        if (GetName(userId) == name) return;
        Change<State>(kept => kept.Names[userId] = name);
        Save();
    }

    internal static void Forget(string userId, UserStateStore store)
    {
        var kept = store.Get<State>();
        kept.Names.Remove(userId);
        kept.ConsentOffers.Remove(userId);
        kept.ConsentRequests.RemoveAll(request => request.GetUserID() == userId);
        kept.CloudLedger.Forget(userId);
    }

    private sealed class State : IKept
    {
        [JsonProperty("_parentalConsentRequestStates", Order = 26)] public List<ParentalConsentRequestState> ConsentRequests = [];
        [JsonProperty("_cloudLedger", Order = 28)] public CloudLedger CloudLedger = new();

        /// <summary>By account.</summary>
        [JsonProperty("_accountNames", Order = 43)] public Dictionary<string, string> Names = [];

        /// <inheritdoc cref="Names"/>
        [JsonProperty("_consentOffers", Order = 44)] public Dictionary<string, DateTime> ConsentOffers = [];

        /// <summary>Keeps the files of users without an account in the format that older apps know.</summary>
        public bool ShouldSerializeCloudLedger() => CloudLedger.IsInUse;
        public bool ShouldSerializeNames() => Names.Count > 0;
        public bool ShouldSerializeConsentOffers() => ConsentOffers.Count > 0;

        public void Mend() => CloudLedger.Mend();

        public bool TakeOver(IKept before)
        {
            Names = ((State)before).Names;
            return CloudLedger.TakeOver(((State)before).CloudLedger);
        }

        public ParentalConsentRequestState? Find(string userId) => ConsentRequests.Find(state => state.GetUserID() == userId);
    }
}
