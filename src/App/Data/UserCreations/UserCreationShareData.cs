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

    /// <summary>
    /// The id that the post was given for its way to the service. It stays until the post is known to have arrived: each attempt uses it
    /// again, so that the creation is not shared twice if only the answer was lost. Empty if nobody has wished to share it.
    /// </summary>
    [JsonProperty("_attemptId")] public string AttemptId { get; private set; } = "";

    public UserCreationShareData()
    {
    }

    /// <summary>Creates the data of a post on its way.</summary>
    /// <param name="uploadBeginTime">Left out until it is sent.</param>
    public UserCreationShareData(string attemptId, string userId, string username, DateTime uploadBeginTime = default)
    {
        AttemptId = attemptId;
        UserId = userId;
        Username = username;
        UploadBeginTime = uploadBeginTime;
    }

    public UserCreationShareData(string id, string userId, string username, string uploadFinishedTime, DateTime uploadBeginTime)
    {
        UploadBeginTime = uploadBeginTime;
        Id = id;
        UserId = userId;
        Username = username;
        UploadFinishedTime = uploadFinishedTime;
    }

    public PhotoStage Stage =>
        Id.Length > 0 ? PhotoStage.Shared
        : AttemptId.Length == 0 ? PhotoStage.Private
        : uploadBeginTicks == 0 ? PhotoStage.Waiting
        : PhotoStage.Sent;

    public DateTime UploadBeginTime
    {
        get => new(Math.Clamp(uploadBeginTicks, 0, DateTime.MaxValue.Ticks));
        set => uploadBeginTicks = value.Ticks;
    }

    public bool ShouldSerializeAttemptId() => AttemptId.Length > 0;
}
