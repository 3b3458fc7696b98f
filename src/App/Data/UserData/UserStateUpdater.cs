using App.Data.Serialization;
using App.Utility;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>
/// Migrates older files to the current version, one version at a time. The old file is kept until the new data replaces it,
/// so that nothing is lost if the program is killed or the disk is full.
/// </summary>
public static class UserStateUpdater
{
    /// <summary>Returns the file's text in the format of the current version.</summary>
    public static string MigrateLocalData(int version, string state)
    {
        if (version <= 6) state = PatchToVersion7(state);
        if (version <= 7) state = PatchToVersion8(state);
        if (version <= 8) state = PatchToVersion9(state);
        if (version <= 9) state = PatchToVersion10(state);
        return state;
    }

    /// <summary>Older apps did not store a comparable time.</summary>
    public static void MigrateVessaroTrainingState(MoskSyncTrainingState state)
    {
        foreach (var exercise in state.Exercises) exercise.CompletedTimestamp = DateTimeUtility.DateToString(Clock.UtcNow);
        state.UserStateVersion = UserStateStore.CurrentVersion;
    }

    private static string PatchToVersion7(string text)
    {
        var state = Read<Version7UserStateStore>(text);
        state.UserStateVersion = 7;
        return Write(state);
    }

    private static string PatchToVersion8(string text)
    {
        var state = Read<Version8UserStateStore>(text);
        state.UserStateVersion = 8;
        state._haveUserBeenConnected = !string.IsNullOrEmpty(Read<Version7UserStateStore>(text).PairedDeviceId);
        return Write(state);
    }

    private static string PatchToVersion9(string text)
    {
        var old = Read<Version8UserStateStore>(text);
        return Write(new Version9UserStateStore
        {
            UserStateVersion = 9,
            _haveUserBeenConnected = old._haveUserBeenConnected,
            _introFlowCompleted = old._introFlowCompleted,
            _privacyPolicyAccepted = old._privacyPolicyAccepted,
            _userHasLoggedInEver = old._userHasLoggedInEver,
            _hasShownStoreRatingPopUp = old._hasShownStoreRatingPopUp,
            _serializedExercisesCompleted = [.. old._serializedExercisesCompleted.Select(uid => new TrainingState(uid, Clock.UtcNow))],
            _serializedTagsScanned = old._serializedTagsScanned,
            _serializedReportedPostIds = old._serializedReportedPostIds,
            _serializedFavoriteStates = old._serializedFavoriteStates,
            _launchCount = old._launchCount,
            _levelPlayCount = old._levelPlayCount,
            _totalCoinCount = old._totalCoinCount,
            _launchTime = old._launchTime,
            _mostRecentlyScannedCatalogSet = old._mostRecentlyScannedCatalogSet,
        });
    }

    private static string PatchToVersion10(string text)
    {
        var state = Read<Version10UserStateStore>(text);
        state.UserStateVersion = 10;
        state._racingStats = new();
        return Write(state);
    }

    private static T Read<T>(string text) where T : class => new JSONSerializer<T>().Deserialize(text);
    private static string Write<T>(T state) where T : class => JsonConvert.SerializeObject(state, PersistedFields.Settings);

    // The formats of older files. The names of the properties are the keys in the file.

    /// <summary>The properties that files of any version have in common.</summary>
    internal sealed class AnyUserStateStore
    {
        [JsonProperty] public int UserStateVersion { get; private set; }

        /// <summary>The name of the version in the first files.</summary>
        [JsonProperty] private int UserDataVersion { set => UserStateVersion = value; }
    }

    internal class Version6UserStateStore
    {
        public int UserStateVersion;
        public string? PairedDeviceId;
        public int _totalCoinCount;
        public bool _introFlowCompleted;
        public bool _privacyPolicyAccepted;
        public List<int> _serializedExercisesCompleted = [];
        public List<float> _serializedTagsScanned = [];
        public List<string> _serializedReportedPostIds = [];
        public List<FavoriteState> _serializedFavoriteStates = [];
        public int _launchCount;
        public string? _launchTime;
        public int _mostRecentlyScannedCatalogSet;
    }

    internal sealed class Version7UserStateStore : Version6UserStateStore;

    internal sealed class Version8UserStateStore
    {
        public int UserStateVersion;
        public bool _haveUserBeenConnected;
        public bool _introFlowCompleted;
        public bool _privacyPolicyAccepted;
        public bool _userHasLoggedInEver;
        public bool _hasShownStoreRatingPopUp;
        public List<int> _serializedExercisesCompleted = [];
        public List<float> _serializedTagsScanned = [];
        public List<string> _serializedReportedPostIds = [];
        public List<FavoriteState> _serializedFavoriteStates = [];
        public int _launchCount;
        public int _levelPlayCount;
        public int _totalCoinCount;
        public string? _launchTime;
        public int _mostRecentlyScannedCatalogSet;
    }

    internal class Version9UserStateStore
    {
        public int UserStateVersion;
        public bool _haveUserBeenConnected;
        public bool _introFlowCompleted;
        public bool _privacyPolicyAccepted;
        public bool _userHasLoggedInEver;
        public bool _hasShownStoreRatingPopUp;
        public List<TrainingState> _serializedExercisesCompleted = [];
        public List<float> _serializedTagsScanned = [];
        public List<string> _serializedReportedPostIds = [];
        public List<FavoriteState> _serializedFavoriteStates = [];
        public int _launchCount;
        public int _levelPlayCount;
        public int _totalCoinCount;
        public string? _launchTime;
        public int _mostRecentlyScannedCatalogSet;
    }

    internal sealed class Version10UserStateStore : Version9UserStateStore
    {
        public RacingStats _racingStats = new();
    }
}
