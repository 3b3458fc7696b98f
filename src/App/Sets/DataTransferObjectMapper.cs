/*
 * Turns loaded set data back into the document records that tools can write. Each method for a
 * kind of content starts a document with the fields special to that kind and hands it to Sku or
 * Base, which return a copy with the shared fields filled in; Sku goes through Base itself.
 * Training is a separate document, built from the lessons down to the exercises, so a complete set
 * needs ToTrainingDTO as well. The methods keep no state and can be called in any order.
 */
using System.Globalization;
using Engine.Maths;

namespace App.Sets;

/// <summary>Converts records back into documents, for tools that write them.</summary>
public static class DataTransferObjectMapper
{
    public static ExpansionDataTransferObject ToExpansionDTO(MoskContentData set) => Sku(set, new ExpansionDataTransferObject
    {
        UnlockTag = set.UnlockTag, ZorvAddress = set.UnlockExercisePath, BiomeType = set.BiomeType, GamePlayType = set.GamePlayType,
    });

    public static CharacterBundleDataTransferObject ToCharacterPackDTO(MoskContentData set) =>
        Sku(set, new CharacterBundleDataTransferObject());

    /// <summary>
    /// Goes to Base instead of Sku, because Number cannot parse an identifier with an underscore.
    /// The position is cut out behind the underscore: in 71045_3 it is at index 5, so the text from
    /// index 6 gives 3.
    /// </summary>
    public static CharacterDataTransferObject ToCharacterDTO(MoskContentData set) => Base(set, new CharacterDataTransferObject
    {
        CollectableNumber = Number(set.ContentIdentifier[(set.ContentIdentifier.IndexOf('_') + 1)..]),
        UnlockTag = set.UnlockTag, ZorvAddress = set.UnlockExercisePath, BiomeType = set.BiomeType, GamePlayType = set.GamePlayType,
    });

    public static StarterCourseDataTransferObject ToStarterCourseDTO(MoskContentData set) =>
        Sku(set, new StarterCourseDataTransferObject { BiomeType = set.BiomeType });

    public static CostumeDataTransferObject ToCostumeDTO(MoskContentData set) =>
        Sku(set, new CostumeDataTransferObject { UnlockTag = set.UnlockTag, BiomeType = set.BiomeType, GamePlayType = set.GamePlayType });

    /// <summary>
    /// Keeps the identifier as text and goes to Base, which fills in neither a set number nor
    /// dates.
    /// </summary>
    public static TutorialDataTransferObject ToTutorialDTO(MoskContentData set) => Base(set, new TutorialDataTransferObject
    {
        ContentIdentifier = set.ContentIdentifier, Wave = set.WaveNumber, BiomeType = set.BiomeType, GamePlayType = set.GamePlayType,
    });

    public static TrainingDataTransferObject ToTrainingDTO(MoskContentData set) => ToTrainingDataDTO(set.TrainingData);

    public static TrainingDataTransferObject ToTrainingDataDTO(MoskTrainingData training) =>
        new() { Lessons = [.. training.Lessons.Select(ToLessonDataDTO)] };

    public static LessonDataTransferObject ToLessonDataDTO(MoskLessonData lesson) =>
        new() { LessonId = lesson.GetUID(), LocalizationTag = lesson.LocalizationTag, Exercises = ToExerciseDTOs(lesson.Exercises) };

    public static ExerciseDataTransferObject[] ToExerciseDTOs(MoskExerciseData[] exercises) =>
        [.. exercises.Select(exercise => new ExerciseDataTransferObject
        {
            ExerciseId = exercise.GetUID(),
            IconAddress = exercise.IconAddress,
            ExerciseType = exercise.ExerciseType,
            ZorvAddress = exercise.ExerciseAddress,
            BuildCount = exercise.BuildCount,
            SetCombinationData = ToSetCombinationDTO(exercise),
            DeepLinkingId = exercise.DeepLinkingId,
            LocalisationKey = exercise.LocalisationKey,
            TitleLabelColor = IsValidColor(exercise.TitleLabelColor) ? ToColorDTO(exercise.TitleLabelColor) : null,
        })];

    /// <summary>
    /// Without addresses the result is null, and the two colours are dropped with them.
    /// </summary>
    public static SetCombinationDataTransferObject? ToSetCombinationDTO(MoskExerciseData exercise) =>
        string.IsNullOrEmpty(exercise.SetCombinationAddresses) ? null : new()
        {
            SetCombinationAddresses = exercise.SetCombinationAddresses,
            SetCombinationColor = ToColorDTO(exercise.SetCombinationColor),
            SetCombinationIconColor = ToColorDTO(exercise.SetCombinationIconColor),
        };

    public static ColorDataTransferObject ToColorDTO(Color color) => new(color.R, color.G, color.B, color.A);

    /// <summary>
    /// Alpha 0 stands for no colour, so ToExerciseDTOs writes null for such a title.
    /// </summary>
    public static bool IsValidColor(Color color) => color.A > 0;

    /// <summary>
    /// The identifier must be a plain number here, such as 71045; an underscore in it makes Number
    /// throw. The with expression copies the record, so callers must use the result and not the
    /// document they passed.
    /// </summary>
    private static T Sku<T>(MoskContentData set, T document) where T : SkuDataTransferObject => Base(set, document) with
    {
        SkuNumber = Number(set.ContentIdentifier),
        Wave = set.WaveNumber,
        ReleaseDate = set.ReleaseDate,
        RetirementDate = set.RetirementDate,
    };

    private static T Base<T>(MoskContentData set, T document) where T : BaseDataTransferObject => document with
    {
        Uid = set.GetUID(),
        ContentType = set.ContentType,
        SuggestedRetailPrice = set.MoskCatalogData.SuggestedRetailPrice,
        LocalizationTag = set.MoskCatalogData.LocalizationTag,
    };

    /// <summary>
    /// Parses the same way under any system language, and throws if the text is empty, is not a
    /// whole number or does not fit into an int.
    /// </summary>
    private static int Number(string text) => int.Parse(text, CultureInfo.InvariantCulture);
}
