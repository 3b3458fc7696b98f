using App.Utility;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>An exercise with the times of its completion and removal, in UTC.</summary>
public sealed class TrainingState
{
    [JsonProperty("uid")] private int uid;
    [JsonProperty("completedTimestamp")] private string completed = "";
    [JsonProperty("removedTimestamp")] private string removed = "";

    private TrainingState()
    {
    }

    public TrainingState(int uid, DateTime? completed = null, DateTime? removed = null)
    {
        this.uid = uid;
        this.completed = DateTimeUtility.DateToString(completed);
        this.removed = DateTimeUtility.DateToString(removed);
    }

    public int UID => uid;
    public DateTime? CompletedTimestamp => DateTimeUtility.StringToNullableDate(completed);
    public DateTime? RemovedTimestamp => DateTimeUtility.StringToNullableDate(removed);

    public TrainingState Clone() => (TrainingState)MemberwiseClone();

    /// <summary>The removal counts as later than the completion, even if that comes from a device whose clock is ahead.</summary>
    public void RemoveExercise(DateTime now) => removed = DateTimeUtility.DateToString(DateTimeUtility.After(now, CompletedTimestamp));
}
