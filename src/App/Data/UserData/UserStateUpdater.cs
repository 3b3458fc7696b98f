using App.Data.CloudStates;
using App.Data.Serialization;
using App.Utility;
using Engine.Storage;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>
/// Brings older files of the user state up to date, one version at a time. Each step leaves a whole file, so that one
/// that is interrupted goes on from there at the next load.
/// </summary>
public static class UserStateUpdater
{
    public static void MigrateLocalData(int version, string fileName)
    {
        if (version <= 6) PatchToVersion7(fileName);
        if (version <= 7) PatchToVersion8(fileName);
        if (version <= 8) PatchToVersion9(fileName);
        if (version <= 9) PatchToVersion10(fileName);
    }

    /// <summary>Older apps left no time that could be compared.</summary>
    public static void MigrateVessaroTrainingState(MoskSyncTrainingState state)
    {
        foreach (var exercise in state.Exercises) exercise.CompletedTimestamp = DateTimeUtility.DateToString(Clock.UtcNow);
        state.UserStateVersion = UserStateStore.CurrentVersion;
    }

    internal static void PatchToVersion7(string fileName)
    {
        var state = Overwrite(new Version7UserStateStore(), fileName);
        state.UserStateVersion = 7;
        SavePatchedVersion(state, fileName);
    }

    internal static void PatchToVersion8(string fileName)
    {
        var old = Overwrite(new Version7UserStateStore(), fileName);
        var state = Overwrite(new Version8UserStateStore(), fileName);
        state.UserStateVersion = 8;
        state._haveUserBeenConnected = !string.IsNullOrEmpty(old.PairedDeviceId);
        SavePatchedVersion(state, fileName);
    }

    internal static void PatchToVersion9(string fileName)
    {
        var old = Overwrite(new Version8UserStateStore(), fileName);
        SavePatchedVersion(new Version9UserStateStore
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
        }, fileName);
    }

    internal static void PatchToVersion10(string fileName)
    {
        var state = Overwrite(new Version10UserStateStore(), fileName);
        state.UserStateVersion = 10;
        state._racingStats = new();
        SavePatchedVersion(state, fileName);
    }

    private static T Overwrite<T>(T state, string fileName) where T : class =>
        new JSONSerializer<T>().LoadOverwrite(fileName, Folders.Data, state) ?? throw new FileNotFoundException("The user state is gone.", fileName);

    private static void SavePatchedVersion<T>(T state, string fileName) where T : class => new JSONSerializer<T>().Save(state, fileName, Folders.Data);

    // How the files looked: the names are their keys.

    /// <summary>A file of any version.</summary>
    internal sealed class AnyUserStateStore
    {
        [JsonProperty] public int UserStateVersion { get; private set; }

        /// <summary>The version's name in the first files.</summary>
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
