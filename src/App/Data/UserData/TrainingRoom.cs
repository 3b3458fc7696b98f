using App.Data.CloudStates;
using App.Utility;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>The exercises that the user has completed.</summary>
public sealed class TrainingRoom(UserStateFile file)
    : SyncedRoom<MoskSyncTrainingState>(file, new("Training", "moskTrainingState", "Syncing state. State: Training."))
{
    private List<TrainingState> removed = [];

    public event Action? OnExerciseCompleted;

    /// <summary>Raised when completed exercises were removed together with their set.</summary>
    public event Action? OnExerciseStateChanged;

    public List<TrainingState> GetAllExercises() => Get<State>().Exercises;
    public IEnumerable<TrainingState> GetCompletedExercises() => GetAllExercises().Where(exercise => IsExerciseCompleted(exercise.UID));

    public bool IsExerciseCompleted(int uid) =>
        Find(GetAllExercises(), uid) is { } exercise && IsCompleted(exercise);

    /// <summary>Also clears an earlier removal of the exercise. Saves.</summary>
    public void SetExerciseCompleted(int uid)
    {
        var now = Clock.UtcNow;
        Change<State>(kept => Upsert(kept.Exercises,
            new(uid, DateTimeUtility.After(now, Find(kept.Exercises, uid)?.RemovedTimestamp,
                Find(kept.Exercises, uid)?.CompletedTimestamp))));
        OnExerciseCompleted.Call();
        Save();
    }

    public void UpsertExercise(TrainingState exercise) => Change<State>(kept => Upsert(kept.Exercises, exercise));

    /// <summary>Neither notifies listeners nor saves; the caller does this, with <see cref="TellRemoved"/>.</summary>
    internal void RemoveExerciseFromCompleted(int uid)
    {
        var now = Clock.UtcNow;
        Change<State>(kept => Find(kept.Exercises, uid)?.RemoveExercise(now));
    }

    internal void TellRemoved()
    {
        OnExerciseStateChanged.Call();
        WantSync();
    }

    protected override Merged Merge(MoskSyncTrainingState? remote)
    {
        if (remote is null)
        {
            Logger.Verbose("Training State does not exist online for current user.");
            return new(IsLocalOutdated: false, IsRemoteOutdated: false);
        }
        var isMigrated = remote.UserStateVersion < UserStateStore.CurrentVersion;
        if (isMigrated) UserStateUpdater.MigrateVessaroTrainingState(remote);
        var isRemoteOutdated = IsRemoteOutdated(remote);
        var isLocalOutdated = UpsertLocalTrainingStates(remote);
        Logger.Debug($"Merged Local and Remote Training States. Was data migrated: {isMigrated}, is remote outdated: {isRemoteOutdated}.");
        return new(isLocalOutdated, isMigrated || isRemoteOutdated);
    }

    protected override MoskSyncTrainingState ForCloud() => ForCloud(GetAllExercises());

    /// <summary>All exercises are removed: an empty list would let other devices complete theirs again.</summary>
    protected override MoskSyncTrainingState ForReset()
    {
        removed = [.. GetAllExercises().Select(static exercise => exercise.Clone())];
        foreach (var exercise in removed) exercise.RemoveExercise(Clock.UtcNow);
        var state = ForCloud(removed);
        state.UserStateVersion = UserStateStore.CurrentVersion; // those of older apps count as completed now
        return state;
    }

    public override void HasBeenReset() => Change<State>(kept => kept.Exercises = removed);

    private static MoskSyncTrainingState ForCloud(List<TrainingState> exercises) => new()
    {
        Exercises = [.. exercises.Select(static exercise => new MoskSyncTrainingExerciseState
        {
            UID = exercise.UID,
            CompletedTimestamp = DateTimeUtility.DateToString(exercise.CompletedTimestamp),
            RemovedTimestamp = DateTimeUtility.DateToString(exercise.RemovedTimestamp),
        })],
    };

    private bool IsRemoteOutdated(MoskSyncTrainingState remote) => GetAllExercises().Exists(local =>
        remote.Exercises.Find(exercise => exercise.UID == local.UID) is not { } other ||
        new LaterTime(other.CompletedTimestamp, local.CompletedTimestamp).IsSecond
            || new LaterTime(other.RemovedTimestamp, local.RemovedTimestamp).IsSecond);

    /// <summary>Returns whether the cloud had any new data.</summary>
    private bool UpsertLocalTrainingStates(MoskSyncTrainingState remote)
    {
        var isLocalOutdated = false;
        foreach (var other in remote.Exercises)
        {
            var local = Find(GetAllExercises(), other.UID);
            LaterTime completed = new(local?.CompletedTimestamp, other.CompletedTimestamp),
                removed = new(local?.RemovedTimestamp, other.RemovedTimestamp);
            if (local is not null && !completed.IsSecond && !removed.IsSecond) continue;
            UpsertExercise(new(other.UID, completed.Time, removed.Time));
            isLocalOutdated = true;
        }
        return isLocalOutdated;
    }

    private static bool IsCompleted(TrainingState exercise) =>
        exercise.CompletedTimestamp is { } completed && !(completed < exercise.RemovedTimestamp);

    private static TrainingState? Find(List<TrainingState> exercises, int uid) => exercises.Find(exercise => exercise.UID == uid);

    private static void Upsert(List<TrainingState> exercises, TrainingState exercise)
    {
        var place = exercises.FindIndex(each => each.UID == exercise.UID);
        if (place < 0) exercises.Add(exercise);
        else exercises[place] = exercise;
    }

    private sealed class State : IOwned
    {
        [JsonProperty("_serializedExercisesCompleted", Order = 15)] public List<TrainingState> Exercises = [];

        /// <summary>A reset keeps the times of removed exercises, or other devices would complete them again.</summary>
        public bool TakeOver(IKept before)
        {
            Exercises = ((State)before).Exercises.FindAll(static exercise =>
                exercise.RemovedTimestamp is not null && !IsCompleted(exercise));
            return false;
        }

        public void Receive(IOwned shown, IOwned before)
        {
            foreach (var exercise in ((State)shown).Exercises.Where(IsCompleted))
            {
                var completed = exercise.CompletedTimestamp;
                if (completed == Find(((State)before).Exercises, exercise.UID)?.CompletedTimestamp) continue;
                var own = Find(Exercises, exercise.UID);
                Upsert(Exercises, new(exercise.UID, new LaterTime(own?.CompletedTimestamp, completed).Time, own?.RemovedTimestamp));
            }
        }
    }
}

public sealed class MoskSyncTrainingState : SynchronizedUserState
{
    [JsonProperty("exercises")] public List<MoskSyncTrainingExerciseState> Exercises { get; set; } = [];
}

public sealed class MoskSyncTrainingExerciseState
{
    [JsonProperty("uid")] public int UID { get; set; } = -1;
    [JsonProperty("completedtime")] public string CompletedTimestamp { get; set; } = "";
    [JsonProperty("removedtime")] public string RemovedTimestamp { get; set; } = "";
}
