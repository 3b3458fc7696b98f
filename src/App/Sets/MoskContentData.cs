using Engine.Time;

namespace App.Sets;

public sealed record MoskCatalogData(string LocalizationTag, float SuggestedRetailPrice);

/// <summary>
/// The data of an item that can be collected or learned: a set, a bundle and its collectibles, a course, a costume or a
/// tutorial.
/// </summary>
public sealed class MoskContentData(int uid, string contentIdentifier) : IContentData
{
    /// <summary>The value for content that is not unlocked by a figure's tag.</summary>
    public const int NoUnlockTag = -1;

    private const int SkuNumberLength = 5;

    /// <summary>The set's number. For a collectible, this is the bundle's number, an underscore and the position in the bundle.</summary>
    public string ContentIdentifier { get; } = contentIdentifier;

    /// <summary>The number of the set to which the content belongs.</summary>
    public string SkuNumber { get; } = contentIdentifier[..SkuNumberLength];

    public int WaveNumber { get; init; }
    public ContentType ContentType { get; init; }
    public BiomeType BiomeType { get; init; }
    public GamePlayType GamePlayType { get; init; }
    public DateTime ReleaseDate { get; init; }
    public DateTime RetirementDate { get; init; }
    public int UnlockTag { get; init; } = NoUnlockTag;

    /// <summary>The address of the exercise that unlocks the content.</summary>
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

    /// <summary>Returns whether the retirement date has passed; on the day itself the set is still current.</summary>
    public bool IsRetired() => Clock.LocalNow.Date > RetirementDate;

    public MoskExerciseData? GetUnlockingExerciseData() =>
        TrainingData.Lessons.SelectMany(lesson => lesson.Exercises)
            .FirstOrDefault(exercise => exercise.ExerciseAddress == UnlockExercisePath);

    public override string ToString() => ContentIdentifier;
}
