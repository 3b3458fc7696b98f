using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>What this device knows of the accounts that were signed in on it.</summary>
public sealed class AccountRoom(UserStateFile file) : Room(file)
{
    /// <summary>Rooms change it as they sync, always together with what they keep themselves: that has it saved.</summary>
    internal CloudLedger Ledger => Get<State>().CloudLedger;

    /// <summary>When a grown-up was last asked to consent; the earliest time there is when nobody was.</summary>
    public DateTime GetParentalConsentRequestTime(string userId) => Get<State>().Find(userId)?.GetRequestTime() ?? DateTime.MinValue;

    /// <summary>Does not save.</summary>
    public void SetParentalConsentRequestTimeToNow(string userId) => Change<State>(kept =>
    {
        if (kept.Find(userId) is { } state) state.SetParentalConsentRequestTime();
        else kept.ConsentRequests.Add(new(userId));
    });

    private sealed class State : IKept
    {
        [JsonProperty("_parentalConsentRequestStates", Order = 26)] public List<ParentalConsentRequestState> ConsentRequests = [];
        [JsonProperty("_cloudLedger", Order = 28)] public CloudLedger CloudLedger = new();

        /// <summary>Files of users without an account stay as older apps know them.</summary>
        public bool ShouldSerializeCloudLedger() => CloudLedger.IsInUse;

        public ParentalConsentRequestState? Find(string userId) => ConsentRequests.Find(state => state.GetUserID() == userId);
    }
}
