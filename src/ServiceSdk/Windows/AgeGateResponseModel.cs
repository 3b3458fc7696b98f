using Newtonsoft.Json;

namespace ServiceSdk.Windows;

public enum AgeGateStatus { Adult = 0, Child = 1, Undecided = 2 }

/// <summary>What the user has said about their age, and which statistics may be collected.</summary>
public sealed record AgeGateResponseModel
{
    [JsonProperty("birthYear")] public int BirthYear { get; init; }

    /// <summary>The user's age in the year of the answer.</summary>
    [JsonProperty("age")] public int Age { get; init; }
    [JsonProperty("ageStatus")] public AgeGateStatus AgeStatus { get; init; } = AgeGateStatus.Undecided;
    [JsonProperty("acceptedAnonymousAnalytics")] public bool AcceptedAnonymousAnalytics { get; init; }

    /// <summary>In UTC.</summary>
    [JsonProperty("responseTimestamp")] public DateTime ResponseTimestamp { get; init; }
}
