using Engine.Maths;

namespace App.Sets;

/// <summary>Creates the record of a set from its documents.</summary>
internal abstract class BusinessObjectMapper
{
    public abstract MoskContentData ToMoskContentData();

    protected static MoskCatalogData ToCatalogData(string localizationTag, float price) => new(localizationTag, price);

    protected static MoskTrainingData ToTrainingData(TrainingDataTransferObject training) => new(LessonsTo(training.Lessons));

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
    public override MoskContentData ToMoskContentData() => new(set.Uid, $"{set.SkuNumber}")
    {
        WaveNumber = set.Wave,
        ContentType = set.ContentType,
        BiomeType = set.BiomeType,
        GamePlayType = set.GamePlayType,
        ReleaseDate = set.ReleaseDate,
        RetirementDate = set.RetirementDate,
        UnlockTag = set.UnlockTag,
        UnlockExercisePath = set.ZorvAddress,
        MoskCatalogData = ToCatalogData(set.LocalizationTag, set.SuggestedRetailPrice),
        TrainingData = ToTrainingData(training),
    };
}

internal sealed class CharacterBundleMapper(CharacterBundleDataTransferObject bundle) : BusinessObjectMapper
{
    public override MoskContentData ToMoskContentData() => new(bundle.Uid, $"{bundle.SkuNumber}")
    {
        WaveNumber = bundle.Wave,
        ContentType = bundle.ContentType,
        ReleaseDate = bundle.ReleaseDate,
        RetirementDate = bundle.RetirementDate,
        MoskCatalogData = ToCatalogData(bundle.LocalizationTag, bundle.SuggestedRetailPrice),
    };
}

internal sealed class CharacterMapper(CharacterDataTransferObject set, CharacterBundleDataTransferObject bundle,
    TrainingDataTransferObject training) : BusinessObjectMapper
{
    public override MoskContentData ToMoskContentData() => new(set.Uid, $"{bundle.SkuNumber}_{set.CollectableNumber:00}")
    {
        WaveNumber = bundle.Wave,
        ContentType = set.ContentType,
        BiomeType = set.BiomeType,
        GamePlayType = set.GamePlayType,
        ReleaseDate = bundle.ReleaseDate,
        RetirementDate = bundle.RetirementDate,
        UnlockTag = set.UnlockTag,
        UnlockExercisePath = set.ZorvAddress,
        MoskCatalogData = ToCatalogData(set.LocalizationTag, set.SuggestedRetailPrice),
        TrainingData = ToTrainingData(training),
    };
}

internal sealed class StarterCourseMapper(StarterCourseDataTransferObject course, TrainingDataTransferObject training)
    : BusinessObjectMapper
{
    public override MoskContentData ToMoskContentData() => new(course.Uid, $"{course.SkuNumber}")
    {
        WaveNumber = course.Wave,
        ContentType = course.ContentType,
        BiomeType = course.BiomeType,
        ReleaseDate = course.ReleaseDate,
        RetirementDate = course.RetirementDate,
        MoskCatalogData = ToCatalogData(course.LocalizationTag, course.SuggestedRetailPrice),
        TrainingData = ToTrainingData(training),
    };
}

internal sealed class CostumeMapper(CostumeDataTransferObject costume, TrainingDataTransferObject training) : BusinessObjectMapper
{
    public override MoskContentData ToMoskContentData() => new(costume.Uid, $"{costume.SkuNumber}")
    {
        WaveNumber = costume.Wave,
        ContentType = costume.ContentType,
        BiomeType = costume.BiomeType,
        GamePlayType = costume.GamePlayType,
        ReleaseDate = costume.ReleaseDate,
        RetirementDate = costume.RetirementDate,
        UnlockTag = costume.UnlockTag,
        MoskCatalogData = ToCatalogData(costume.LocalizationTag, costume.SuggestedRetailPrice),
        TrainingData = ToTrainingData(training),
    };
}

internal sealed class TutorialMapper(TutorialDataTransferObject tutorial, TrainingDataTransferObject training) : BusinessObjectMapper
{
    public override MoskContentData ToMoskContentData() => new(tutorial.Uid, tutorial.ContentIdentifier)
    {
        WaveNumber = tutorial.Wave,
        ContentType = tutorial.ContentType,
        BiomeType = tutorial.BiomeType,
        GamePlayType = tutorial.GamePlayType,
        MoskCatalogData = ToCatalogData(tutorial.LocalizationTag, tutorial.SuggestedRetailPrice),
        TrainingData = ToTrainingData(training),
    };
}
