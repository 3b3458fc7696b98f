using Engine.Content;

namespace App.Sets;

/// <summary>The names of a set's two documents; both may be the same.</summary>
public sealed record ContentDataReference(string SkuData, string TrainingData);

/// <summary>A bundle, which has no exercises of its own, and its collectibles.</summary>
public sealed record CharacterPackDataReference(string BundleData, ContentDataReference[] CharacterSets);

/// <summary>The names of all documents, in the order in which the app lists their content.</summary>
public sealed record MoskContentDataReference(
    ContentDataReference[] ExpansionSets, ContentDataReference[] StarterSets, CharacterPackDataReference[] Bundles,
    ContentDataReference[] CostumeSets, ContentDataReference[] Tutorials)
{
    private const string Document = "set", Texts = "/texts/";

    /// <summary>
    /// Finds the documents in all folders, in the order of the set numbers. Collectibles are in the folder of their bundle.
    /// </summary>
    public static MoskContentDataReference OfFolders()
    {
        var types = new Dictionary<string, ContentType>();
        // A folder with texts belongs to a set: if its document is missing, the log will say so.
        var folders = Packaged.Names.Where(static name => name.Contains(Texts, StringComparison.Ordinal))
            .Select(static name => name[..(name.IndexOf(Texts, StringComparison.Ordinal) + 1)] + Document);
        foreach (var name in Packaged.Named(Document).Union(folders).Order(StringComparer.Ordinal))
            if (MoskContentDataStore.Read<BaseDataTransferObject>(name) is { } document) types[name] = document.ContentType;
        return new(Of(ContentType.Expansion), Of(ContentType.StarterCourse),
            [.. NamesOf(ContentType.CollectibleBundle)
                .Select(bundle => new CharacterPackDataReference(bundle, Of(ContentType.Collectible, bundle[..^Document.Length])))],
            Of(ContentType.Costume), Of(ContentType.Tutorial));

        IEnumerable<string> NamesOf(ContentType type, string folder = "") =>
            types.Where(document => document.Value == type && document.Key.StartsWith(folder, StringComparison.Ordinal))
                .Select(document => document.Key);

        ContentDataReference[] Of(ContentType type, string folder = "") =>
            [.. NamesOf(type, folder).Select(name => new ContentDataReference(name, name))];
    }
}
