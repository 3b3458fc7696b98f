using App.Utility;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>An exercise and when it was completed and removed, in UTC.</summary>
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

    public void CompleteExercise() => completed = DateTimeUtility.DateToString(Clock.UtcNow);
    public void RemoveExercise() => removed = DateTimeUtility.DateToString(Clock.UtcNow);
}
