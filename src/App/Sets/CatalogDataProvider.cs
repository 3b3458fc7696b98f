using System.Globalization;
using App.Data;

namespace App.Sets;

/// <summary>What stands in the catalogue, and in which order.</summary>
public sealed class CatalogDataProvider(IDataManager dataManager)
{
    private const int NormalSkuIdentifierCutoff = 71000;

    /// <summary>Every set, the newest first. Low numbers are not those of ordinary sets.</summary>
    public IReadOnlyList<string> GetContentIdentifiers() =>
    [
        .. dataManager.GetMoskContentData().Values.Where(static set => set is { IsHidden: false, IsIdentifierBaseSku: true })
            .Select(static set => (Set: set, Number: int.Parse(set.ContentIdentifier, CultureInfo.InvariantCulture)))
            .OrderByDescending(static set => set.Set.WaveNumber).ThenBy(static set => set.Number <= NormalSkuIdentifierCutoff).ThenBy(static set => set.Number)
            .Select(static set => set.Set.ContentIdentifier),
    ];
}
