using App.Field.Training;
using App.Sets;
using Engine;
using Engine.Content;
using Engine.Pictures;
using Newtonsoft.Json.Linq;
using ServiceSdk.Configuration;
using ServiceSdk.Localization;

namespace App.Tests.Sets;

/// <summary>The packaged documents, texts and files of all sets.</summary>
public sealed class SetContentTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly List<MoskContentData> sets = new MoskContentDataStore().LoadAll();

    public void Dispose() => run.Dispose();

    [Fact]
    public void Sets_have_unique_ids_and_consistent_references()
    {
        Assert.Equal(Enum.GetValues<ContentType>(), sets.Select(set => set.ContentType).Distinct().Order());
        Assert.Distinct(sets.Select(set => set.GetUID()));
        Assert.Distinct(sets.Select(set => set.ContentIdentifier));
        Assert.Distinct(sets.Where(set => set.UnlockTag > 0).Select(set => set.UnlockTag)); // 0 is that of a set whose document has none
        // The uids of exercises are saved in the user's progress and in the cloud, so they must not change.
        Assert.All(sets,
            set => Assert.All(set.TrainingData.Lessons.SelectMany(lesson => lesson.Exercises),
                exercise => Assert.Equal(set.GetUID(), exercise.GetUID() / 100)));
        Assert.Distinct(sets.SelectMany(set => set.TrainingData.Lessons).SelectMany(lesson => lesson.Exercises)
            .Select(exercise => exercise.GetUID()));

        Assert.All(sets.Where(set => set.IsStarterCourse),
            set => Assert.EndsWith($"{SkuToFigureTypeLookup.GetFigureType(set.SkuNumber)}".ToUpperInvariant(),
                set.MoskCatalogData.LocalizationTag));

        var newest = sets.Max(set => set.WaveNumber);
        Assert.All(sets.Where(set => set.IsHidden || set.IsCostume), set => Assert.True(set.WaveNumber < newest));
        Assert.All(sets.Where(set => set.ContentType is ContentType.Expansion or ContentType.Collectible),
            set => Assert.NotNull(set.GetUnlockingExerciseData()));
    }

    /// <summary>In English; the other languages are compared with it where languages are tested.</summary>
    [Fact]
    public void Names_lessons_and_labels_have_texts()
    {
        var texts = new LocalizationManager(SetupData.Load()!.SupportedLocales).GetLocaleTerms("en-GB");
        foreach (var set in sets)
        {
            var lessons = set.TrainingData.Lessons;
            string[] terms =
            [
                "MOSK_BI/" + set.MoskCatalogData.LocalizationTag,
                .. lessons.Select(lesson => "MOSK_TRAINING/" + lesson.LocalizationTag),
                .. lessons.SelectMany(lesson => lesson.Exercises).Select(exercise => exercise.LocalisationKey).Where(key => key.Length > 0),
            ];
            var missing = terms.Where(term => string.IsNullOrEmpty(texts.GetValueOrDefault(term)));
            Assert.True(!missing.Any(), $"{set} has no texts for {string.Join(", ", missing)}.");
        }
    }

    /// <summary>Every file that a screen loads for a set is packaged under the expected name.</summary>
    [Fact]
    public void Every_set_has_all_its_files()
    {
        List<string> missing = [];
        foreach (var set in sets)
        {
            if (!set.IsHidden) Find<Sprite>(set, $"{set}_Model", $"{set}_Box");
            foreach (var exercise in set.TrainingData.Lessons.SelectMany(lesson => lesson.Exercises))
            {
                if (exercise.IconAddress is { } icon) Find<Sprite>(set, icon);
                if (exercise.ExerciseType == ExerciseType.Blueprint) Find<Sprite>(set, exercise.ExerciseAddress!);
                if (exercise.ExerciseType == ExerciseType.Video
                    && Packaged.File(Path.GetFileName(exercise.ExerciseAddress!) + ".webm") is null)
                    missing.Add($"{set}: {exercise.ExerciseAddress}");
                if (exercise.ExerciseType != ExerciseType.BuildingInstruction) continue;
                var (number, model, path) = exercise.ExerciseAddress!.Split(';') is [var a, var b, var c] ? (a, b, c) : default;
                Assert.Equal(set.SkuNumber, number);
                var recipe = JObject.Parse(Packaged.Load<string>(number)!)["BuildingInstructions"]!
                    .Single(each => (string?)each["Name"] == model);
                if (Packaged.File($"{number}_{model}.xml") is not { } file || !File.ReadAllText(file).Contains($"name=\"{path}\""))
                    missing.Add($"{set}: {path}");
                if (Packaged.File((string)recipe["ImageUrl"]!) is null) missing.Add($"{set}: cover");
                if (Packaged.File($"{recipe["Id"]}_{recipe["Revision"]}.json") is null) missing.Add($"{set}: misc data");
            }
        }
        foreach (var biome in Enum.GetNames<BiomeType>())
            Find<Sprite>(sets[0], $"Background-{biome}", $"Foreground-{biome}", $"tile_{biome.ToLowerInvariant()}");
        Assert.Empty(missing);

        void Find<T>(MoskContentData set, params ReadOnlySpan<string> names) where T : class
        {
            foreach (var name in names)
                if (Packaged.Load<T>(name) is null) missing.Add($"{set}: {name}");
        }
    }

    [Fact]
    public void Sets_are_unchanged_after_conversion_to_documents_and_back()
    {
        foreach (var set in sets)
        {
            var training = DataTransferObjectMapper.ToTrainingDTO(set);
            BusinessObjectMapper mapper = set.ContentType switch
            {
                ContentType.Expansion => new ExpansionMapper(DataTransferObjectMapper.ToExpansionDTO(set), training),
                ContentType.CollectibleBundle => new CharacterBundleMapper(DataTransferObjectMapper.ToCharacterPackDTO(set)),
                ContentType.Collectible => new CharacterMapper(DataTransferObjectMapper.ToCharacterDTO(set),
                    DataTransferObjectMapper.ToCharacterPackDTO(sets.Find(bundle => bundle.ContentIdentifier == set.SkuNumber)!), training),
                ContentType.StarterCourse => new StarterCourseMapper(DataTransferObjectMapper.ToStarterCourseDTO(set), training),
                ContentType.Costume => new CostumeMapper(DataTransferObjectMapper.ToCostumeDTO(set), training),
                _ => new TutorialMapper(DataTransferObjectMapper.ToTutorialDTO(set), training),
            };
            Assert.Equivalent(set, mapper.ToMoskContentData(), strict: true);
        }
        Assert.Equal(123, DataTransferObjectMapper.ToCharacterDTO(new(1, "81401_123")).CollectableNumber);
    }
}
