using Newtonsoft.Json;

namespace App.Data.UserCreations;

/// <summary>The state of a creation that was shared with the community.</summary>
public sealed class UserCreationShareData
{
    /// <summary>The post's id; empty while the creation is not shared.</summary>
    [JsonProperty("_id")] public string Id { get; private set; } = "";
    [JsonProperty("_userId")] public string UserId { get; private set; } = "";
    [JsonProperty("_username")] public string Username { get; private set; } = "";
    [JsonProperty("_uploadBeginTime")] private long uploadBeginTicks { get; set; }

    /// <summary>The time as reported by the community service.</summary>
    [JsonProperty("_uploadTime")] public string UploadFinishedTime { get; private set; } = "";

    public UserCreationShareData()
    {
    }

    public UserCreationShareData(DateTime uploadBeginTime) => UploadBeginTime = uploadBeginTime;

    public UserCreationShareData(string id, string userId, string username, string uploadFinishedTime, DateTime uploadBeginTime)
        : this(uploadBeginTime)
    {
        Id = id;
        UserId = userId;
        Username = username;
        UploadFinishedTime = uploadFinishedTime;
    }

    public DateTime UploadBeginTime
    {
        get => new(Math.Clamp(uploadBeginTicks, 0, DateTime.MaxValue.Ticks));
        set => uploadBeginTicks = value.Ticks;
    }
}
