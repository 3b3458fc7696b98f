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

    /// <summary>The reports that have not reached the community yet.</summary>
    public IReadOnlyList<string> GetUnsentReports() => [.. Get<State>().UnsentReports];

    /// <summary>Returns the account whose user has reported the post; empty if nobody was signed in.</summary>
    public string GetReporter(string postId) => Get<State>().Reporters.GetValueOrDefault(postId, "");

    /// <summary>Saves.</summary>
    /// <param name="account">The account that is signed in; empty if there is none.</param>
    public void AddUnsentReport(string postId, string account)
    {
        Change<State>(kept =>
        {
            kept.UnsentReports = [.. kept.UnsentReports.Union([postId])];
            if (account.Length > 0) kept.Reporters[postId] = account;
        });
        Save();
    }

    /// <summary>Saves.</summary>
    public void RemoveUnsentReport(string postId)
    {
        Change<State>(kept =>
        {
            kept.UnsentReports.Remove(postId);
            kept.Reporters.Remove(postId);
        });
        Save();
    }

    /// <summary>Does not save.</summary>
    public void SetLastWeeklyChallengeViewed(string id) => Change<State>(kept => kept.LastWeeklyChallengeViewed = id);

    private sealed class State : IKept
    {
        [JsonProperty("_serializedReportedPostIds", Order = 17)] public List<string> ReportedPostIds = [];
        [JsonProperty("lastWeeklyChallengeViewed", Order = 27)] public string? LastWeeklyChallengeViewed;
        [JsonProperty("_unsentReports", Order = 40)] public List<string> UnsentReports = [];

        /// <summary>The accounts that have made them, by post.</summary>
        [JsonProperty("_reporters", Order = 46)] public Dictionary<string, string> Reporters = [];

        public bool ShouldSerializeUnsentReports() => UnsentReports.Count > 0;
        public bool ShouldSerializeReporters() => Reporters.Count > 0;

        /// <summary>What a child has reported is no progress: it stays hidden.</summary>
        public bool TakeOver(IKept before)
        {
            var old = (State)before;
            (ReportedPostIds, UnsentReports, Reporters) = (old.ReportedPostIds, old.UnsentReports, old.Reporters);
            return ReportedPostIds.Count > 0;
        }
    }
}
