using Engine.Maths;

namespace App.Sets;

/// <summary>Creates the record of a set from its documents.</summary>
internal abstract class BusinessObjectMapper
{
    public abstract MoskContentData ToMoskContentData();

    /// <param name="identifier">The content's own identifier, which begins with the number of its set.</param>
    /// <param name="set">The content's document.</param>
    /// <param name="release">The document with the wave and the dates.</param>
    /// <param name="training">The lessons; null for a bundle, which has none.</param>
    protected static MoskContentData ToContentData(string identifier, BaseDataTransferObject set, SkuDataTransferObject release,
        TrainingDataTransferObject? training, BiomeType biome = default, GamePlayType gamePlay = default,
        int unlockTag = MoskContentData.NoUnlockTag, string? unlockExercisePath = "")
    {
        if (identifier is not [not '-', _, _, _, _, ..])
            throw new InvalidDataException($"A set's number has five digits, but this one is {identifier}.");
        if (!Enum.IsDefined(biome)) throw new InvalidDataException($"There is no biome {biome}.");
        return new(set.Uid, identifier)
        {
            WaveNumber = release.Wave,
            ContentType = set.ContentType,
            BiomeType = biome,
            GamePlayType = gamePlay,
            ReleaseDate = release.ReleaseDate,
            RetirementDate = release.RetirementDate,
            UnlockTag = unlockTag,
            UnlockExercisePath = unlockExercisePath,
            MoskCatalogData = new(set.LocalizationTag, set.SuggestedRetailPrice),
            TrainingData = training is null ? MoskTrainingData.Empty : new(LessonsTo(training.Lessons)),
        };
    }

    private static MoskLessonData[] LessonsTo(LessonDataTransferObject[] lessons) =>
        [.. lessons.Select(lesson => new MoskLessonData(lesson.LessonId, lesson.LocalizationTag, ExercisesTo(lesson.Exercises)))];

    private static MoskExerciseData[] ExercisesTo(ExerciseDataTransferObject[] exercises) =>
        [.. exercises.Select(exercise => new MoskExerciseData(exercise.ExerciseId)
        {
            IconAddress = exercise.IconAddress,
            ExerciseType = exercise.ExerciseType,
            ExerciseAddress = exercise.ZorvAddress,
            SetCombinationAddresses = exercise.SetCombinationData?.SetCombinationAddresses,
            SetCombinationColor = ColorTo(exercise.SetCombinationData?.SetCombinationColor),
            SetCombinationIconColor = ColorTo(exercise.SetCombinationData?.SetCombinationIconColor),
            BuildCount = exercise.BuildCount,
            DeepLinkingId = exercise.DeepLinkingId,
            LocalisationKey = exercise.LocalisationKey ?? "",
            TitleLabelColor = ColorTo(exercise.TitleLabelColor),
        })];

    private static Color ColorTo(ColorDataTransferObject? color) => color?.ToColor() ?? Color.Clear;
}

internal sealed class ExpansionMapper(ExpansionDataTransferObject set, TrainingDataTransferObject training) : BusinessObjectMapper
{
    public override MoskContentData ToMoskContentData() =>
        ToContentData($"{set.SkuNumber}", set, set, training, set.BiomeType, set.GamePlayType, set.UnlockTag, set.ZorvAddress);
}

internal sealed class CharacterBundleMapper(CharacterBundleDataTransferObject bundle) : BusinessObjectMapper
{
    public override MoskContentData ToMoskContentData() => ToContentData($"{bundle.SkuNumber}", bundle, bundle, training: null);
}

/// <summary>Collectibles have the wave and the dates of their bundle.</summary>
internal sealed class CharacterMapper(CharacterDataTransferObject set, CharacterBundleDataTransferObject bundle,
    TrainingDataTransferObject training) : BusinessObjectMapper
{
    public override MoskContentData ToMoskContentData() => ToContentData($"{bundle.SkuNumber}_{set.CollectableNumber:00}", set, bundle,
        training, set.BiomeType, set.GamePlayType, set.UnlockTag, set.ZorvAddress);
}

internal sealed class StarterCourseMapper(StarterCourseDataTransferObject course, TrainingDataTransferObject training)
    : BusinessObjectMapper
{
    public override MoskContentData ToMoskContentData() =>
        ToContentData($"{course.SkuNumber}", course, course, training, course.BiomeType);
}

internal sealed class CostumeMapper(CostumeDataTransferObject costume, TrainingDataTransferObject training) : BusinessObjectMapper
{
    public override MoskContentData ToMoskContentData() =>
        ToContentData($"{costume.SkuNumber}", costume, costume, training, costume.BiomeType, costume.GamePlayType, costume.UnlockTag);
}

/// <summary>Tutorials are not sold and have no dates.</summary>
internal sealed class TutorialMapper(TutorialDataTransferObject tutorial, TrainingDataTransferObject training) : BusinessObjectMapper
{
    public override MoskContentData ToMoskContentData() => ToContentData(tutorial.ContentIdentifier, tutorial,
        new() { Wave = tutorial.Wave }, training, tutorial.BiomeType, tutorial.GamePlayType);
}
