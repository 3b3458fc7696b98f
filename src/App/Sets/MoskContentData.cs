using App.Data;
using Engine.Time;

namespace App.Sets;

public sealed record MoskCatalogData(string LocalizationTag, float SuggestedRetailPrice);

/// <summary>All that the app knows of something to own or to learn: a set, a bundle and its collectibles, a course, a costume, a tutorial.</summary>
public sealed class MoskContentData(int uid, string contentIdentifier) : IContentData
{
    /// <summary>For what no tag of a figure unlocks.</summary>
    public const int NoUnlockTag = -1;

    private const int SkuNumberLength = 5;

    /// <summary>The set's number; a collectible has its bundle's, an underscore and its place there.</summary>
    public string ContentIdentifier { get; } = contentIdentifier;

    /// <summary>The number of the set that it belongs to.</summary>
    public string SkuNumber { get; } = contentIdentifier[..SkuNumberLength];

    public int WaveNumber { get; init; }
    public ContentType ContentType { get; init; }
    public BiomeType BiomeType { get; init; }
    public GamePlayType GamePlayType { get; init; }
    public DateTime ReleaseDate { get; init; }
    public DateTime RetirementDate { get; init; }
    public int UnlockTag { get; init; } = NoUnlockTag;

    /// <summary>The address of the exercise that unlocks it.</summary>
    public string? UnlockExercisePath { get; init; } = "";
    public MoskCatalogData MoskCatalogData { get; init; } = new("", 0);
    public MoskTrainingData TrainingData { get; init; } = MoskTrainingData.Empty;

    public bool IsStarterCourse => ContentType == ContentType.StarterCourse;
    public bool IsCollectibleBundle => ContentType == ContentType.CollectibleBundle;
    public bool IsCollectible => ContentType == ContentType.Collectible;
    public bool IsCostume => ContentType == ContentType.Costume;
    public bool IsHidden => ContentType == ContentType.Tutorial;
    public bool IsDownloadable => !IsStarterCourse;
    public bool IsUnlockedByScanning => !IsStarterCourse && !IsCostume;
    public bool IsIdentifierBaseSku => !ContentIdentifier.Contains('_');

    public int GetUID() => uid;

    /// <summary>The day itself still counts as current.</summary>
    public bool IsRetired() => Clock.LocalNow.Date > RetirementDate;

    public MoskExerciseData? GetUnlockingExerciseData() =>
        TrainingData.Lessons.SelectMany(lesson => lesson.Exercises).FirstOrDefault(exercise => exercise.ExerciseAddress == UnlockExercisePath);

    public override string ToString() => ContentIdentifier;
}
