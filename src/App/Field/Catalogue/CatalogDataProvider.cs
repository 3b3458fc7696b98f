using System.Globalization;
using App.Sets;

namespace App.Field.Catalogue;

/// <summary>Provides the content of the catalogue in its order.</summary>
public sealed class CatalogDataProvider(ContentIndex contents)
{
    private const int NormalSkuIdentifierCutoff = 71000;

    /// <summary>Returns all sets, the newest first. Low numbers are reserved for other content.</summary>
    public IReadOnlyList<string> GetContentIdentifiers() =>
    [
        .. contents.All.Values.Where(static set => set is { IsHidden: false, IsIdentifierBaseSku: true })
            .Select(static set => (Set: set, Number: int.Parse(set.ContentIdentifier, CultureInfo.InvariantCulture)))
            .OrderByDescending(static set => set.Set.WaveNumber).ThenBy(static set => set.Number <= NormalSkuIdentifierCutoff)
            .ThenBy(static set => set.Number)
            .Select(static set => set.Set.ContentIdentifier),
    ];
}
