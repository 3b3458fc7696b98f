using App.Data.CloudStates;
using App.Data.UserData;
using App.Utility;
using Engine.Time;
using Newtonsoft.Json;
using ServiceSdk.AppState;

namespace App.Data;

// How the local progress looks in the cloud.
public sealed partial class SyncController
{
    private const int ResetVersion = -1;

    private static readonly JsonSerializerSettings cloudDialect = new()
    {
        DateParseHandling = DateParseHandling.None, // times are texts and are compared as they were written
        NullValueHandling = NullValueHandling.Ignore,
        ObjectCreationHandling = ObjectCreationHandling.Replace,
    };

    /// <summary>The name by which the service knows a kind of progress.</summary>
    public static string StateSyncTypeToString(StateSyncType stateSyncType) => stateSyncType switch
    {
        StateSyncType.Any => "",
        StateSyncType.Coins => "moskCoinState",
        StateSyncType.RacingStats => "moskracingstate",
        StateSyncType.Training => "moskTrainingState",
        StateSyncType.Favorite => "moskfavoritestate",
        StateSyncType.DigitalCollection => "moskdigitalcollectionstate",
        _ => throw new ArgumentOutOfRangeException(nameof(stateSyncType), stateSyncType, null),
    };

    public static MoskSyncCoinState CreateMoskSyncCoinState(int version, int coins) => Stamp(new MoskSyncCoinState { Coins = coins }, version);

    public static MoskSyncRacingStatsState CreateMoskSyncRacingStatsState(int version, RacingStats stats) => Stamp(new MoskSyncRacingStatsState
    {
        LastRaceCoins = stats.LastRaceCoins,
        LastRaceTimeStamp = stats.LastRaceTimeStamp,
        BestRaceCoins = stats.BestRaceCoins,
    }, version);

    public static MoskSyncTrainingState CreateMoskSyncTrainingState(int version, IEnumerable<TrainingState> exercises) => Stamp(new MoskSyncTrainingState
    {
        Exercises = [.. exercises.Select(exercise => new MoskSyncTrainingExerciseState
        {
            UID = exercise.UID,
            CompletedTimestamp = DateTimeUtility.DateToString(exercise.CompletedTimestamp),
            RemovedTimestamp = DateTimeUtility.DateToString(exercise.RemovedTimestamp),
        })],
    }, version);

    public static MoskSyncFavoriteState CreateMoskSyncFavoriteState(int version, IEnumerable<FavoriteState> favorites) => Stamp(new MoskSyncFavoriteState
    {
        Favorites = [.. favorites.Select(favorite => new MoskSyncFavoriteContentState
        {
            Identifier = favorite.GetIdentifier(),
            CreationTime = favorite.GetCreationTime() is { Length: > 0 } time ? time : DateTimeUtility.ToGeneralText(Clock.UtcNow),
        })],
    }, version);

    public static MoskSyncDigitalCollectionState CreateMoskSyncDigitalCollectionState(int version, IEnumerable<DigitalCollectionState> sets) => Stamp(new MoskSyncDigitalCollectionState
    {
        DigitalCollection = [.. sets.Select(set => new SyncDigitalCollectionState
        {
            Sku = set.Sku,
            AddedTimestamp = DateTimeUtility.DateToString(set.AddedTimestamp),
            RemovedTimestamp = DateTimeUtility.DateToString(set.RemovedTimestamp),
            UnboxedTimestamp = DateTimeUtility.DateToString(set.UnboxedTimestamp),
            UnboxAnimationTimestamp = DateTimeUtility.DateToString(set.UnboxAnimationPlayedTimestamp),
        })],
    }, version);

    public static MoskSyncCoinState CreateResettingMoskSyncCoinState() => CreateMoskSyncCoinState(ResetVersion, 0);
    public static MoskSyncRacingStatsState CreateResettingMoskSyncRacingStatsState() => CreateMoskSyncRacingStatsState(ResetVersion, new());
    public static MoskSyncTrainingState CreateResettingMoskSyncTrainingState() => CreateMoskSyncTrainingState(ResetVersion, []);
    public static MoskSyncFavoriteState CreateResettingMoskSyncFavoriteState() => CreateMoskSyncFavoriteState(ResetVersion, []);
    public static MoskSyncDigitalCollectionState CreateResettingMoskSyncDigitalCollectionState() => CreateMoskSyncDigitalCollectionState(ResetVersion, []);

    /// <summary>None when the service holds an empty text; the first values when it holds nothing at all.</summary>
    private T? CreateUserStateObject<T>(AppStateModel model) where T : SynchronizedUserState, new()
    {
        if (model.Content is null) logger.Error("AppStateModel.Content was null, returning default object.");
        if (model.Content?.TryGetValue("content", out var content) != true) return new();
        return $"{content}" is { Length: > 0 } text ? JsonConvert.DeserializeObject<T>(text, cloudDialect) : null;
    }

    private static T Stamp<T>(T state, int version) where T : SynchronizedUserState
    {
        state.Timestamp = DateTimeUtility.ToGeneralText(Clock.UtcNow);
        state.UserStateVersion = version;
        return state;
    }
}
