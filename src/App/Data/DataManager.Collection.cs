using App.Analytics;
using App.Data.UserData;
using App.Sets;
using App.ZORV;

namespace App.Data;

// What there is to collect, and what the user has of it.
public sealed partial class DataManager
{
    private void LoadMoskContentData()
    {
        foreach (var content in new MoskContentDataStore().LoadAll())
            if (!loadedMoskContentData.TryAdd(content.GetUID(), content)) logger.Error($"Duplicate key in content: {content.GetUID()}");
    }

    public IReadOnlyDictionary<int, MoskContentData> GetMoskContentData() => loadedMoskContentData;
    public MoskContentData? GetMoskContentDataByUid(int uid) => loadedMoskContentData.GetValueOrDefault(uid);

    public Dictionary<int, MoskContentData> GetMoskContentDataListByBundleId(string bundleId) =>
        loadedMoskContentData.Values.Where(content => content.SkuNumber == bundleId && content.IsCollectible).ToDictionary(content => content.GetUID());

    public MoskContentData? GetMoskContentDataByContentIdentifier(string contentIdentifier) =>
        loadedMoskContentData.Values.LastOrDefault(content => content.ContentIdentifier == contentIdentifier);

    public MoskContentData? GetMoskContentDataForCollectibleSeries(string skuNumber) =>
        loadedMoskContentData.Values.FirstOrDefault(content => content.ContentIdentifier == skuNumber);

    public bool IsLatestWave(int waveNumber) => loadedMoskContentData.Values.Max(content => content.WaveNumber) == waveNumber;

    /// <summary>The content, and before a part of a set its whole.</summary>
    private MoskContentData[] GetSelfAndParent(string contentIdentifier)
    {
        var self = Get(contentIdentifier);
        return self.IsIdentifierBaseSku ? [self] : [self, Get(self.SkuNumber)];

        MoskContentData Get(string identifier) =>
            GetMoskContentDataForCollectibleSeries(identifier) ?? throw new KeyNotFoundException($"There is no content {identifier}.");
    }

    public bool IsInDigitalCollection(string contentIdentifier) => UserState.IsInDigitalCollection(contentIdentifier);
    public bool IsUnboxed(string contentIdentifier) => UserState.IsUnboxed(contentIdentifier);
    public bool WasUnboxAnimationPlayed(string contentIdentifier) => UserState.WasUnboxAnimationPlayed(contentIdentifier);
    public bool IsPendingUnboxAnimation(string contentIdentifier) => UserState.IsPendingUnboxAnimation(contentIdentifier);
    public DateTime? GetAddedToDigitalCollectionTime(string contentIdentifier) => UserState.GetAddedToDigitalCollectionTime(contentIdentifier);
    public IEnumerable<DigitalCollectionState> GetDigitalCollection() => UserState.GetDigitalCollection();

    public IEnumerable<MoskContentData> GetContentDataInDigitalCollection() => GetDigitalCollection()
        .Where(set => IsInDigitalCollection(set.Sku))
        .Select(set => GetMoskContentDataByContentIdentifier(set.Sku))
        .OfType<MoskContentData>()
        .Distinct();

    public void UpdateDigitalCollection(string contentIdentifier, string addedTime, string removedTime, string unboxedTime, string unboxAnimationTime) =>
        UserState.UpdateDigitalCollection(contentIdentifier, addedTime, removedTime, unboxedTime, unboxAnimationTime);

    public void AddToDigitalCollection(string contentIdentifier)
    {
        foreach (var content in GetSelfAndParent(contentIdentifier)) UserState.AddSetToDigitalCollection(content.ContentIdentifier);
        SaveUserState();
        OnSkuAddedToDigitalCollection?.Invoke(contentIdentifier);
        AnalyticsEventBus.OnSkuAddedToDigitalCollectionEvent.Publish(contentIdentifier);
    }

    public void UnboxSet(string contentIdentifier)
    {
        if (IsUnboxed(contentIdentifier)) return;
        var contents = GetSelfAndParent(contentIdentifier);
        foreach (var content in contents)
        {
            if (!IsInDigitalCollection(content.ContentIdentifier)) AddToDigitalCollection(content.ContentIdentifier);
            UserState.UnboxSet(content.ContentIdentifier);
        }
        SaveUserState();
        OnSkuUnboxed?.Invoke(contents[^1].SkuNumber);
    }

    public void MarkUnboxAnimationPlayed(string contentIdentifier)
    {
        if (!IsUnboxed(contentIdentifier))
        {
            logger.Warning($"Marking SKU as having played the unbox animation, but it wasn't unboxed yet. (SKU: {contentIdentifier})");
            UnboxSet(contentIdentifier);
        }
        if (IsPendingUnboxAnimation(contentIdentifier)) UserState.MarkUnboxAnimationPlayed(contentIdentifier);
        else logger.Warning($"Marking SKU as having played the unbox animation, but it was marked already. (SKU: {contentIdentifier})");
        SaveUserState();
    }

    public void RemoveFromDigitalCollection(string contentIdentifier)
    {
        var contents = loadedMoskContentData.Values
            .Where(content => content.ContentIdentifier == contentIdentifier || content.SkuNumber == contentIdentifier).ToList();
        logger.Debug($"Removing {string.Join(", ", contents)} from Digital Collection");
        foreach (var content in contents)
        {
            foreach (var exercise in content.TrainingData.Lessons.SelectMany(lesson => lesson.Exercises))
                UserState.RemoveExerciseFromCompleted(exercise.exerciseUid);
            UserState.RemoveFromDigitalCollection(content.ContentIdentifier);
            zorvLauncher.ResetSkuProgress(content.ContentIdentifier, ZORVLauncher.UserId);
        }
        SaveUserState();
        OnExerciseStateChanged?.Invoke();
        OnSkuRemovedFromDigitalCollection?.Invoke(contentIdentifier);
    }

    public IEnumerable<BiomeState> GetActiveBiomeStates() => UserState.GetBiomeStates();

    public void AddBiomeType(BiomeType biomeType)
    {
        UserState.AddBiomeType(biomeType);
        SaveUserState();
    }

    public void RemoveBiomeType(BiomeType biomeType)
    {
        UserState.RemoveBiomeType(biomeType);
        SaveUserState();
    }
}
