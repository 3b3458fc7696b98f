using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>The user's actions in the community that are only stored on this device.</summary>
public sealed class CommunityRoom(UserStateFile file) : Room(file)
{
    public List<string> GetReportedPosts() => Get<State>().ReportedPostIds;
    public string GetLastWeeklyChallengeViewed() => Get<State>().LastWeeklyChallengeViewed ?? "";

    /// <summary>Saves.</summary>
    public void AddReportedPost(string postId)
    {
        Change<State>(kept =>
        {
            if (!kept.ReportedPostIds.Contains(postId)) kept.ReportedPostIds.Add(postId);
        });
        Save();
        NavigationEventBus.OnPostReported.Publish(postId);
    }

    /// <summary>Does not save.</summary>
    public void SetLastWeeklyChallengeViewed(string id) => Change<State>(kept => kept.LastWeeklyChallengeViewed = id);

    private sealed class State : IKept
    {
        [JsonProperty("_serializedReportedPostIds", Order = 17)] public List<string> ReportedPostIds = [];
        [JsonProperty("lastWeeklyChallengeViewed", Order = 27)] public string? LastWeeklyChallengeViewed;
    }
}
