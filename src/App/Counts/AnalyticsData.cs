using App.Utility;

namespace App.Counts;

public sealed record AppLaunchAnalyticsData(int LaunchCount, int CoinCount, bool FirstLaunchOfDay);

/// <param name="ChallengeId">The weekly challenge for which the creation was made; "null" if there is none.</param>
/// <param name="PlayChallengeId">The game mode that was played.</param>
public sealed record CreationAnalyticsData(bool HasPhoto, string? Title, int Score, string? ChallengeId, int CreationCount,
    string? PlayChallengeId);

public sealed record DevicePermissionsAnalyticsData(bool IsBluetoothEnabled, bool BluetoothStatus, bool? IsLocationEnabled);

/// <summary>The state of a figure at the moment of the event.</summary>
public sealed record FigureAnalyticsData(string FigureType, string FigureUniqueId, string? DeviceName, string? APVersion, string? GeVersion,
    string FwVersion, string HwVersion);

/// <summary>A figure before and after its update.</summary>
public sealed record FigureFlashingAnalyticsData(FigureAnalyticsData FigureFrom, FigureAnalyticsData FigureTo, int FlashingTimeInSeconds)
{
    public enum FlashingTypeEnum { AP = 0, FW = 1, FW_AP = 2 }

    public FlashingTypeEnum FlashingType => (FigureFrom.FwVersion != FigureTo.FwVersion, FigureFrom.APVersion != FigureTo.APVersion) switch
    {
        (true, true) => FlashingTypeEnum.FW_AP,
        (false, true) => FlashingTypeEnum.AP,
        _ => FlashingTypeEnum.FW,
    };
}

/// <summary>A finished level play.</summary>
/// <param name="ChallengeId">The game mode that was played.</param>
public sealed record TelemoData(int TotalCoins, int PlayerCount, string LevelPlayCompletionType, string? ChallengeId)
{
    public TelemoData(int totalCoins, int playerCount, LevelPlayCompletionType completionType, string? challengeId)
        : this(totalCoins, playerCount, completionType.ToString().ToSnakeCase(), challengeId) { }
}

/// <param name="SKU">The training group's own identifier.</param>
/// <param name="TrainingPosition">The numbers of the lesson and of the exercise.</param>
/// <param name="ExercisesCompleted">The number of completed exercises in all lessons, including the one just completed.</param>
public sealed record TrainingAnalyticsData(string SKU, int[] TrainingPosition, int ExercisesCompleted, int ExercisesTotal);
