/*
 * Loads the packaged set documents and maps them to MoskContentData. The list of document names is
 * settled when the store is created; LoadAll then walks it kind by kind, and a mapper builds each
 * set from its parsed documents. Whatever comes back as null is left out, and loading goes on with
 * the next name. LoadDataTransferObjects gives the parsed documents themselves, without the
 * mapping.
 */
using Engine.Content;
using Newtonsoft.Json;

namespace App.Sets;

/// <summary>Reads the data of all sets from the packaged documents. A damaged document costs only its own set.</summary>
public sealed class MoskContentDataStore
{
    /// <summary>The list of the documents. If it is missing, the documents in all set folders are used.</summary>
    public const string ResourceFileName = "ContentDataReference";

    internal static readonly JsonSerializerSettings Settings =
        new() { DateFormatString = Utility.DateTimeUtility.MoskContentDataDateFormat };

    /// <summary>
    /// OfFolders steps in for two cases: there is no list, or Read returns null for it. The file is
    /// checked first so that a missing list is not read at all. OfFolders calls the static Read of
    /// this class, which works before the store is finished.
    /// </summary>
    private readonly MoskContentDataReference references =
        (Packaged.File(ResourceFileName + ".json") is null ? null : Read<MoskContentDataReference>(ResourceFileName))
            ?? MoskContentDataReference.OfFolders();

    /// <summary>
    /// Follows the order of the kinds below, with each bundle directly before its own collectibles.
    /// Each call maps the documents anew and returns a new list.
    /// </summary>
    public List<MoskContentData> LoadAll() =>
    [
        .. Load<ExpansionDataTransferObject>(references.ExpansionSets, static (set, training) => new ExpansionMapper(set, training)),
        .. LoadBundlesSets(),
        .. Load<StarterCourseDataTransferObject>(references.StarterSets, static (set, training) => new StarterCourseMapper(set, training)),
        .. Load<CostumeDataTransferObject>(references.CostumeSets, static (set, training) => new CostumeMapper(set, training)),
        .. Load<TutorialDataTransferObject>(references.Tutorials, static (set, training) => new TutorialMapper(set, training)),
    ];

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

    /// <summary>
    /// OfType drops the nulls of documents that gave no result. A document that parses but makes no
    /// set is missing from LoadAll, yet is still returned here. Reading happens only as the result
    /// is enumerated.
    /// </summary>
    public IEnumerable<T> LoadDataTransferObjects<T>(ContentType contentType) where T : BaseDataTransferObject =>
        GetSKUDataForContentType(contentType).Select(Read<T>).OfType<T>();

    internal static T? Read<T>(string document) where T : class =>
        Packaged.Read(document, Parse<T>);

    private static T? Parse<T>(string text) where T : class => JsonConvert.DeserializeObject<T>(text, Settings);

    private IEnumerable<MoskContentData> LoadBundlesSets()
    {
        foreach (var reference in references.Bundles)
        {
            // The bundle is read twice: mapped, as an entry of its own, and as the plain document
            // that CharacterMapper needs. If either is null, its collectibles are skipped too.
            if (Read<CharacterBundleDataTransferObject>(reference.BundleData, static set => new CharacterBundleMapper(set))
                is not { } content || Read<CharacterBundleDataTransferObject>(reference.BundleData) is not { } bundle) continue;
            yield return content;
            foreach (var each in Load<CharacterDataTransferObject>(reference.CharacterSets,
                (set, training) => new CharacterMapper(set, bundle, training))) yield return each;
        }
    }

    /// <summary>Leaves out sets whose documents cannot be read.</summary>
    private static IEnumerable<MoskContentData> Load<T>(ContentDataReference[] references,
        Func<T, TrainingDataTransferObject, BusinessObjectMapper> map) where T : BaseDataTransferObject
    {
        // A set needs both documents, and without the training the other is not read. When both
        // names are the same, that document is parsed twice, once as each type.
        foreach (var reference in references)
            if (Read<TrainingDataTransferObject>(reference.TrainingData) is { } training
                && Read<T>(reference.SkuData, set => map(set, training)) is { } content) yield return content;
    }

    /// <summary>What makes no set is damaged, even if it can be read.</summary>
    private static MoskContentData? Read<T>(string document, Func<T, BusinessObjectMapper> map) where T : BaseDataTransferObject =>
        Packaged.Read(document, text => Parse<T>(text) is { } set ? map(set).ToMoskContentData() : null);
}
