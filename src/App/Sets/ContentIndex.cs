using Engine.Content;
using Foundation.Logging;

namespace App.Sets;

/// <summary>All content that can be collected, by number and in the order of the documents.</summary>
public sealed class ContentIndex
{
    private readonly IMoskLogger logger = new MoskLogger<ContentIndex>();
    private readonly OrderedDictionary<int, MoskContentData> all = [];
    private int? latestWave;

    public ContentIndex() => LoadMoskContentData();

    public IReadOnlyDictionary<int, MoskContentData> All => all;

    public MoskContentData? FindFirst(string contentIdentifier) =>
        all.Values.FirstOrDefault(content => content.ContentIdentifier == contentIdentifier);
    public MoskContentData? FindLast(string contentIdentifier) =>
        all.Values.LastOrDefault(content => content.ContentIdentifier == contentIdentifier);

    public Dictionary<int, MoskContentData> CollectiblesOf(string bundleId) =>
        all.Values.Where(content => content.SkuNumber == bundleId && content.IsCollectible).ToDictionary(content => content.GetUID());

    public bool IsLatestWave(int waveNumber) => waveNumber == (latestWave ??= all.Values.Max(content => content.WaveNumber));

    /// <summary>Returns the content, followed by the set of which it is a part.</summary>
    internal MoskContentData[] GetSelfAndParent(string contentIdentifier)
    {
        var self = Get(contentIdentifier);
        return self.IsIdentifierBaseSku ? [self] : [self, Get(self.SkuNumber)];

        MoskContentData Get(string identifier) =>
            FindFirst(identifier) ?? throw new KeyNotFoundException($"There is no content {identifier}.");
    }

    private void LoadMoskContentData()
    {
        foreach (var content in new MoskContentDataStore().LoadAll())
        {
            if (all.TryAdd(content.GetUID(), content)) continue;
            logger.Error($"Duplicate key in content: {content.GetUID()}");
            Packaged.Report($"The set {content} is left out, because {all[content.GetUID()]} has the same uid.");
        }
    }
}
