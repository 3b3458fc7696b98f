using Engine.Content;
using Newtonsoft.Json;

namespace App.Sets;

/// <summary>Reads the data of all sets from the packaged documents. An invalid document is a programming error.</summary>
public sealed class MoskContentDataStore
{
    /// <summary>The list of the documents. If it is missing, the documents in all set folders are used.</summary>
    public const string ResourceFileName = "ContentDataReference";

    internal static readonly JsonSerializerSettings Settings =
        new() { DateFormatString = Utility.DateTimeUtility.MoskContentDataDateFormat };

    private readonly MoskContentDataReference references =
        Packaged.File(ResourceFileName + ".json") is null
            ? MoskContentDataReference.OfFolders()
            : Read<MoskContentDataReference>(ResourceFileName);

    public List<MoskContentData> LoadAll() =>
        [.. LoadExpansionSets(), .. LoadBundlesSets(), .. LoadStarterSets(), .. LoadCostumeSets(), .. LoadTutorials()];

    /// <summary>Returns the names of all documents of one kind.</summary>
    public IEnumerable<string> GetSKUDataForContentType(ContentType contentType) => contentType switch
    {
        ContentType.Expansion => references.ExpansionSets.Select(set => set.SkuData),
        ContentType.CollectibleBundle => references.Bundles.Select(bundle => bundle.BundleData),
        ContentType.Collectible => references.Bundles.SelectMany(bundle => bundle.CharacterSets).Select(set => set.SkuData),
        ContentType.StarterCourse => references.StarterSets.Select(set => set.SkuData),
        ContentType.Costume => references.CostumeSets.Select(set => set.SkuData),
        ContentType.Tutorial => references.Tutorials.Select(set => set.SkuData),
        _ => throw new ArgumentOutOfRangeException(nameof(contentType)),
    };

    public IEnumerable<T> LoadDataTransferObjects<T>(ContentType contentType) where T : BaseDataTransferObject =>
        GetSKUDataForContentType(contentType).Select(Read<T>);

    private IEnumerable<MoskContentData> LoadExpansionSets() => references.ExpansionSets.Select(reference =>
    {
        var (set, training) = Deserialize<ExpansionDataTransferObject>(reference);
        return new ExpansionMapper(set, training).ToMoskContentData();
    });

    private IEnumerable<MoskContentData> LoadBundlesSets()
    {
        foreach (var reference in references.Bundles)
        {
            var bundle = Read<CharacterBundleDataTransferObject>(reference.BundleData);
            yield return new CharacterBundleMapper(bundle).ToMoskContentData();
            foreach (var each in reference.CharacterSets)
            {
                var (set, training) = Deserialize<CharacterDataTransferObject>(each);
                yield return new CharacterMapper(set, bundle, training).ToMoskContentData();
            }
        }
    }

    private IEnumerable<MoskContentData> LoadStarterSets() => references.StarterSets.Select(reference =>
    {
        var (course, training) = Deserialize<StarterCourseDataTransferObject>(reference);
        return new StarterCourseMapper(course, training).ToMoskContentData();
    });

    private IEnumerable<MoskContentData> LoadCostumeSets() => references.CostumeSets.Select(reference =>
    {
        var (costume, training) = Deserialize<CostumeDataTransferObject>(reference);
        return new CostumeMapper(costume, training).ToMoskContentData();
    });

    private IEnumerable<MoskContentData> LoadTutorials() => references.Tutorials.Select(reference =>
    {
        var (tutorial, training) = Deserialize<TutorialDataTransferObject>(reference);
        return new TutorialMapper(tutorial, training).ToMoskContentData();
    });

    private static (T Set, TrainingDataTransferObject Training) Deserialize<T>(ContentDataReference reference)
        where T : BaseDataTransferObject =>
        (Read<T>(reference.SkuData), Read<TrainingDataTransferObject>(reference.TrainingData));

    private static T Read<T>(string document) => JsonConvert.DeserializeObject<T>(
        Packaged.Load<string>(document) ?? throw new FileNotFoundException("A set's document is missing.", document), Settings)!;
}
