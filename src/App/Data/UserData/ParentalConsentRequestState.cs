using App.Utility;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>The time at which a grown-up was last asked for consent for an account.</summary>
public sealed class ParentalConsentRequestState
{
    [JsonProperty("userID")] private string userID = "";
    [JsonProperty("parentalConsentRequestTime")] private string parentalConsentRequestTime = "";

    private ParentalConsentRequestState()
    {
    }

    public ParentalConsentRequestState(string userID)
    {
        this.userID = userID;
        SetParentalConsentRequestTime();
    }

    public string GetUserID() => userID;
    public DateTime GetRequestTime() => DateTimeUtility.FromGeneralText(parentalConsentRequestTime);
    public void SetParentalConsentRequestTime() => parentalConsentRequestTime = DateTimeUtility.ToGeneralText(Clock.LocalNow);
}
