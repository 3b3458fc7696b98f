using System.Globalization;
using System.Runtime.Serialization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace ServiceSdk.AppState;

/// <summary>One state of an account as the app-state service keeps it.</summary>
public sealed class AppStateModel
{
    [JsonProperty("experience")] public string Experience { get; private set; } = "";
    [JsonProperty("content")] private string? ContentText { get; set; }
    [JsonProperty("userId")] public string UserId { get; private set; } = "";

    /// <summary>Seconds since 1970, as <see cref="UpdatedAt"/>.</summary>
    [JsonProperty("createdAt")] public double CreatedAt { get; private set; }
    [JsonProperty("updatedAt")] public double UpdatedAt { get; private set; }
    [JsonProperty("id")] public string ID { get; private set; } = "";
    [JsonProperty("stateType")] public string StateType { get; private set; } = "";

    /// <summary>The state's text under the key "content"; null when the service has no such state.</summary>
    [JsonIgnore] public JObject? Content { get; private set; }

    [JsonIgnore] public string CreationDate { get; private set; } = "";
    [JsonIgnore] public string ModificationDate { get; private set; } = "";

    [OnDeserialized]
    private void Complete(StreamingContext context)
    {
        Content = new() { ["content"] = ContentText };
        CreationDate = DateText(CreatedAt);
        ModificationDate = DateText(UpdatedAt);
    }

    private static string DateText(double seconds)
    {
        var most = (DateTime.MaxValue - DateTime.UnixEpoch).TotalSeconds;
        return DateTime.UnixEpoch.AddSeconds(Math.Clamp(seconds, 0, most - 1)).ToString(CultureInfo.InvariantCulture);
    }
}
