/*
 * Turns the packaged JSON documents into one list of MoskContentData. An index document, read when
 * the store is created, names the documents of each kind of set; LoadAll then goes through the
 * kinds, and each loader reads a set's own document and, except for bundles, its training
 * document. The loaders differ in which fields they fill, since the documents of each kind offer
 * different ones. Everything is read through Read, so one missing document makes the whole load
 * fail.
 */
using Engine.Content;
using Engine.Maths;
using Newtonsoft.Json;

namespace App.Field.Skus;

/// <summary>The names of a set's two documents.</summary>
public sealed record ContentDataReference(string SkuData, string TrainingData);

/// <summary>A bundle, which has nothing to learn of its own, and what is in it.</summary>
public sealed record CharacterPackDataReference(string BundleData, ContentDataReference[] CharacterSets);

/// <summary>All documents, in the order in which the app lists what they describe.</summary>
public sealed record MoskContentDataReference(
    ContentDataReference[] ExpansionSets, ContentDataReference[] StarterSets, CharacterPackDataReference[] Bundles,
    ContentDataReference[] CostumeSets, ContentDataReference[] Tutorials);

/// <summary>Reads what the app knows of the sets from the documents that come with it. A bad document is an error of the program.</summary>
public sealed class MoskContentDataStore
{
    public const string ResourceFileName = "ContentDataReference";

    /// <summary>
    /// Static, so it is ready before the instance field below calls Read.
    /// </summary>
    private static readonly JsonSerializerSettings settings = new() { DateFormatString = Utility.DateTimeUtility.MoskContentDataDateFormat };

    /// <summary>
    /// Read with the construction, so a missing index already throws there.
    /// </summary>
    private readonly MoskContentDataReference references = Read<MoskContentDataReference>(ResourceFileName);

    /// <summary>
    /// The order of the spreads is the order of the list. The loaders are lazy and run while the
    /// list is filled, so each call reads and parses every document again, apart from the index.
    /// </summary>
    public List<MoskContentData> LoadAll() => [.. LoadExpansionSets(), .. LoadBundlesSets(), .. LoadStarterSets(), .. LoadCostumeSets(), .. LoadTutorials()];

    private IEnumerable<MoskContentData> LoadExpansionSets() => references.ExpansionSets.Select(reference =>
    {
        var set = Read<ExpansionDataTransferObject>(reference.SkuData);
        return new MoskContentData(set.Uid, $"{set.SkuNumber}")
        {
            WaveNumber = set.Wave,
            ContentType = set.ContentType,
            BiomeType = set.BiomeType,
            GamePlayType = set.GamePlayType,
            ReleaseDate = set.ReleaseDate,
            RetirementDate = set.RetirementDate,
            UnlockTag = set.UnlockTag,
            UnlockExercisePath = set.ZorvAddress,
            MoskCatalogData = ToCatalogData(set),
            TrainingData = ToTrainingData(reference),
        };
    });

    /// <summary>
    /// Yields each bundle directly before the sets in it, so the list keeps them together.
    /// </summary>
    private IEnumerable<MoskContentData> LoadBundlesSets()
    {
        foreach (var reference in references.Bundles)
        {
            var bundle = Read<CharacterBundleDataTransferObject>(reference.BundleData);
            // A bundle gets no biome, game play type, unlock data or training data; these keep the
            // defaults of MoskContentData.
            yield return new(bundle.Uid, $"{bundle.SkuNumber}")
            {
                WaveNumber = bundle.Wave,
                ContentType = bundle.ContentType,
                ReleaseDate = bundle.ReleaseDate,
                RetirementDate = bundle.RetirementDate,
                MoskCatalogData = ToCatalogData(bundle),
            };
            foreach (var each in reference.CharacterSets)
            {
                var set = Read<CharacterDataTransferObject>(each.SkuData);
                // The bundle's number with the set's own number in at least two digits: set 3 of
                // bundle 500 becomes 500_03, set 12 becomes 500_12. The numbers must differ within
                // a bundle for the identifiers to be unique.
                yield return new(set.Uid, $"{bundle.SkuNumber}_{set.CollectableNumber:00}")
                {
                    WaveNumber = bundle.Wave,
                    ContentType = set.ContentType,
                    BiomeType = set.BiomeType,
                    GamePlayType = set.GamePlayType,
                    ReleaseDate = bundle.ReleaseDate,
                    RetirementDate = bundle.RetirementDate,
                    UnlockTag = set.UnlockTag,
                    UnlockExercisePath = set.ZorvAddress,
                    MoskCatalogData = ToCatalogData(set),
                    TrainingData = ToTrainingData(each),
                };
            }
        }
    }

    /// <summary>
    /// Starter courses fill neither a game play type nor any unlock data.
    /// </summary>
    private IEnumerable<MoskContentData> LoadStarterSets() => references.StarterSets.Select(reference =>
    {
        var course = Read<StarterCourseDataTransferObject>(reference.SkuData);
        return new MoskContentData(course.Uid, $"{course.SkuNumber}")
        {
            WaveNumber = course.Wave,
            ContentType = course.ContentType,
            BiomeType = course.BiomeType,
            ReleaseDate = course.ReleaseDate,
            RetirementDate = course.RetirementDate,
            MoskCatalogData = ToCatalogData(course),
            TrainingData = ToTrainingData(reference),
        };
    });

    /// <summary>
    /// Like the expansion sets, but without an UnlockExercisePath.
    /// </summary>
    private IEnumerable<MoskContentData> LoadCostumeSets() => references.CostumeSets.Select(reference =>
    {
        var costume = Read<CostumeDataTransferObject>(reference.SkuData);
        return new MoskContentData(costume.Uid, $"{costume.SkuNumber}")
        {
            WaveNumber = costume.Wave,
            ContentType = costume.ContentType,
            BiomeType = costume.BiomeType,
            GamePlayType = costume.GamePlayType,
            ReleaseDate = costume.ReleaseDate,
            RetirementDate = costume.RetirementDate,
            UnlockTag = costume.UnlockTag,
            MoskCatalogData = ToCatalogData(costume),
            TrainingData = ToTrainingData(reference),
        };
    });

    private IEnumerable<MoskContentData> LoadTutorials() => references.Tutorials.Select(reference =>
    {
        var tutorial = Read<TutorialDataTransferObject>(reference.SkuData);
        // The identifier is taken from the document as it stands, not made from a number as for
        // the other kinds. Tutorials also get no release or retirement date.
        return new MoskContentData(tutorial.Uid, tutorial.ContentIdentifier)
        {
            WaveNumber = tutorial.Wave,
            ContentType = tutorial.ContentType,
            BiomeType = tutorial.BiomeType,
            GamePlayType = tutorial.GamePlayType,
            MoskCatalogData = ToCatalogData(tutorial),
            TrainingData = ToTrainingData(reference),
        };
    });

    /// <summary>
    /// Takes the base type, so one method serves the documents of all kinds.
    /// </summary>
    private static MoskCatalogData ToCatalogData(BaseDataTransferObject set) => new(set.LocalizationTag, set.SuggestedRetailPrice);

    /// <summary>
    /// Opens the second document of the reference. Lessons, and the exercises within them, keep the
    /// order of the document.
    /// </summary>
    private static MoskTrainingData ToTrainingData(ContentDataReference reference) => new(
        [.. Read<TrainingDataTransferObject>(reference.TrainingData).Lessons.Select(lesson =>
            new MoskLessonData(lesson.LessonId, lesson.LocalizationTag, [.. lesson.Exercises.Select(ToExercise)]))]);

    /// <summary>
    /// SetCombinationData may be missing: the addresses are then null and both colours clear. A
    /// missing LocalisationKey becomes an empty text, so readers of it need no null check.
    /// </summary>
    private static MoskExerciseData ToExercise(ExerciseDataTransferObject exercise) => new(exercise.ExerciseId)
    {
        IconAddress = exercise.IconAddress,
        ExerciseType = exercise.ExerciseType,
        ExerciseAddress = exercise.ZorvAddress,
        SetCombinationAddresses = exercise.SetCombinationData?.SetCombinationAddresses,
        SetCombinationColor = ToColor(exercise.SetCombinationData?.SetCombinationColor),
        SetCombinationIconColor = ToColor(exercise.SetCombinationData?.SetCombinationIconColor),
        BuildCount = exercise.BuildCount,
        DeepLinkingId = exercise.DeepLinkingId,
        LocalisationKey = exercise.LocalisationKey ?? "",
        TitleLabelColor = ToColor(exercise.TitleLabelColor),
    };

    /// <summary>
    /// A colour left out of the document becomes Color.Clear, so nobody downstream can tell it from
    /// one written as clear.
    /// </summary>
    private static Color ToColor(ColorDataTransferObject? color) => color?.ToColor() ?? Color.Clear;

    /// <summary>
    /// A missing document throws with its name, and malformed JSON throws from the deserializer. An
    /// empty document or a bare null deserializes to null, which the ! lets through, so the caller
    /// fails at the first member it reads.
    /// </summary>
    private static T Read<T>(string document) => JsonConvert.DeserializeObject<T>(
        Packaged.Load<string>(document) ?? throw new FileNotFoundException("A set's document is missing.", document), settings)!;
}
