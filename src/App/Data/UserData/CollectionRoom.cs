using App.Counts;
using App.Data.CloudStates;
using App.Sets;
using App.Utility;
using Engine.Time;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>
/// The sets that the user has collected. Each entry is a content identifier with the times of its changes; times are never
/// deleted, and the latest one determines the current state. Adding a part of a set also adds the set.
/// </summary>
public sealed class CollectionRoom(UserStateFile file, ContentIndex contents, TrainingRoom training)
    : SyncedRoom<MoskSyncDigitalCollectionState>(file,
        new("DigitalCollection", "moskdigitalcollectionstate", "Syncing state. State: Digital Collection."))
{
    private List<DigitalCollectionState> removed = [];

    /// <summary>Raised with the set's content identifier, like <see cref="OnSkuRemovedFromDigitalCollection"/>.</summary>
    public event Action<string>? OnSkuAddedToDigitalCollection;
    public event Action<string>? OnSkuRemovedFromDigitalCollection;

    /// <summary>Raised with the set's number; for a collectible this is the number of its bundle.</summary>
    public event Action<string>? OnSkuUnboxed;

    /// <summary>Returns all entries, including removed sets, which have the time of their removal.</summary>
    public IEnumerable<DigitalCollectionState> GetDigitalCollection() => Get<State>().Sets;

    /// <summary>Returns the current content of the collection, without sets that this version of the app does not know.</summary>
    public IEnumerable<MoskContentData> GetContentDataInDigitalCollection() =>
        GetDigitalCollection().Where(set => IsInDigitalCollection(set.Sku)).Select(set => contents.FindLast(set.Sku))
            .OfType<MoskContentData>().Distinct();

    /// <summary>Returns the content identifiers of the sets that an account on this device has collected.</summary>
    internal static HashSet<string> SetsOf(string account, OwnerRoom owners) =>
        [.. owners.Read<State>(account).Sets.Where(static set => HoldsSinceRemoval(set.AddedTimestamp, set)).Select(static set => set.Sku)];

    /// <summary>Whether an account of this device that is not signed in has collected the set: what the set needs must then stay.</summary>
    internal static bool IsInCollectionOfOthers(string contentIdentifier, OwnerRoom owners) =>
        owners.Known.Any(account => account != owners.SignedIn && SetsOf(account, owners).Contains(contentIdentifier));

    public bool IsInDigitalCollection(string contentIdentifier) =>
        Find(contentIdentifier) is { } set && HoldsSinceRemoval(set.AddedTimestamp, set);
    public bool IsUnboxed(string contentIdentifier) => Find(contentIdentifier) is { } set && HoldsSinceRemoval(set.UnboxedTimestamp, set);

    public bool WasUnboxAnimationPlayed(string contentIdentifier) =>
        Find(contentIdentifier) is { } set && HoldsSinceRemoval(set.UnboxAnimationPlayedTimestamp, set);

    public bool IsPendingUnboxAnimation(string contentIdentifier)
    {
        if (Find(contentIdentifier) is not { } set || !HoldsSinceRemoval(set.UnboxedTimestamp, set)) return false;
        if (set.UnboxAnimationPlayedTimestamp is not { } played) return true;
        return set.RemovedTimestamp is not null && set.UnboxedTimestamp > played;
    }

    public DateTime? GetAddedToDigitalCollectionTime(string contentIdentifier) =>
        IsInDigitalCollection(contentIdentifier) ? Find(contentIdentifier)!.AddedTimestamp : null;

    /// <summary>Saves.</summary>
    public void AddToDigitalCollection(string contentIdentifier)
    {
        foreach (var content in contents.GetSelfAndParent(contentIdentifier))
            Touch(content.ContentIdentifier, static (set, now) => set.AddToCollection(now));
        Save();
        OnSkuAddedToDigitalCollection.Call(contentIdentifier);
        WantSync();
        AnalyticsEventBus.OnSkuAddedToDigitalCollectionEvent.Publish(contentIdentifier);
    }

    /// <summary>Saves.</summary>
    public void UnboxSet(string contentIdentifier)
    {
        if (IsUnboxed(contentIdentifier)) return;
        var family = contents.GetSelfAndParent(contentIdentifier);
        foreach (var content in family)
        {
            if (!IsInDigitalCollection(content.ContentIdentifier)) AddToDigitalCollection(content.ContentIdentifier);
            Touch(content.ContentIdentifier, static (set, now) => set.Unbox(now));
        }
        Save();
        OnSkuUnboxed.Call(family[^1].SkuNumber);
        WantSync();
    }

    /// <summary>Saves.</summary>
    public void MarkUnboxAnimationPlayed(string contentIdentifier)
    {
        if (!IsUnboxed(contentIdentifier))
        {
            Logger.Warning($"Marking SKU as having played the unbox animation, but it wasn't unboxed yet. (SKU: {contentIdentifier})");
            UnboxSet(contentIdentifier);
        }
        if (IsPendingUnboxAnimation(contentIdentifier)) Touch(contentIdentifier, static (set, now) => set.MarkUnboxAnimationPlayed(now));
        else Logger.Warning($"Marking SKU as having played the unbox animation, but it was marked already. (SKU: {contentIdentifier})");
        Save();
    }

    /// <summary>Removes the set with all its parts, its completed exercises and its progress in the building instructions. Saves.</summary>
    public void RemoveFromDigitalCollection(string contentIdentifier)
    {
        var now = Clock.LocalNow;
        var family = contents.All.Values.Where(content =>
            content.ContentIdentifier == contentIdentifier || content.SkuNumber == contentIdentifier).ToList();
        Logger.Debug($"Removing {string.Join(", ", family)} from Digital Collection");
        foreach (var content in family)
        {
            foreach (var exercise in content.TrainingData.Lessons.SelectMany(lesson => lesson.Exercises))
                training.RemoveExerciseFromCompleted(exercise.exerciseUid);
            Change<State>(kept => kept.Find(content.ContentIdentifier)?.RemoveFromCollection(now));
            ResetBuildingProgress(content);
        }
        Save();
        training.TellRemoved();
        OnSkuRemovedFromDigitalCollection.Call(contentIdentifier);
        WantSync();
    }

    public void UpdateDigitalCollection(DigitalCollectionState set) => Change<State>(kept => kept.Put(set));

    protected override Merged Merge(MoskSyncDigitalCollectionState? remote)
    {
        var isLocalOutdated = false;
        foreach (var other in remote?.DigitalCollection ?? []) isLocalOutdated |= Merge(other);
        if (remote is null) Logger.Verbose("Remote digital collection does not exist for current user!");
        else Logger.Debug($"Merged local and remote digital collection. Was local outdated: {isLocalOutdated}.");
        return new(isLocalOutdated);
    }

    protected override MoskSyncDigitalCollectionState ForCloud() => ForCloud(GetDigitalCollection());

    /// <summary>All sets are removed: an empty list would let other devices add theirs again.</summary>
    protected override MoskSyncDigitalCollectionState ForReset()
    {
        removed = [.. GetDigitalCollection().Select(static set => set.Clone())];
        foreach (var set in removed) set.RemoveFromCollection(Clock.LocalNow);
        return ForCloud(removed);
    }

    public override void HasBeenReset() => Change<State>(kept => kept.Sets = removed);

    private static MoskSyncDigitalCollectionState ForCloud(IEnumerable<DigitalCollectionState> sets) => new()
    {
        DigitalCollection = [.. sets.Select(static set => new SyncDigitalCollectionState
        {
            Sku = set.Sku,
            AddedTimestamp = DateTimeUtility.DateToString(set.AddedTimestamp),
            RemovedTimestamp = DateTimeUtility.DateToString(set.RemovedTimestamp),
            UnboxedTimestamp = DateTimeUtility.DateToString(set.UnboxedTimestamp),
            UnboxAnimationTimestamp = DateTimeUtility.DateToString(set.UnboxAnimationPlayedTimestamp),
        })],
    };

    private bool Merge(SyncDigitalCollectionState other)
    {
        var local = Find(other.Sku);
        LaterTime added = new(local?.AddedTimestamp, other.AddedTimestamp), removed = new(local?.RemovedTimestamp, other.RemovedTimestamp);
        LaterTime unboxed = new(local?.UnboxedTimestamp, other.UnboxedTimestamp),
            played = new(local?.UnboxAnimationPlayedTimestamp, other.UnboxAnimationTimestamp);
        if (local is not null && !added.IsSecond && !removed.IsSecond && !unboxed.IsSecond && !played.IsSecond) return false;
        // Another device has removed the set that was built here. If it is added again, it starts anew on both.
        if (removed.IsSecond && local?.AddedTimestamp < removed.Time && contents.FindLast(other.Sku) is { } content)
            ResetBuildingProgress(content);
        UpdateDigitalCollection(new(other.Sku, added.Time, removed.Time, unboxed.Time, played.Time));
        return true;
    }

    private void ResetBuildingProgress(MoskContentData content)
    {
        BuildingProgress.Reset(content.ContentIdentifier);
        // All collectibles of a bundle have a common record, each as a model of its own.
        if (content.IsCollectible)
            BuildingProgress.ResetModel(content.SkuNumber, ZorvAddress.Parse(content.UnlockExercisePath).Model);
    }

    /// <summary>Records a change of a set with the current time, and adds an entry if there is none.</summary>
    private void Touch(string contentIdentifier, Action<DigitalCollectionState, DateTime> happens)
    {
        var now = Clock.LocalNow;
        Change<State>(kept =>
        {
            var set = kept.Find(contentIdentifier);
            if (set is null) kept.Sets.Add(set = new(contentIdentifier, now));
            happens(set, now);
        });
    }

    private DigitalCollectionState? Find(string contentIdentifier) => Get<State>().Find(contentIdentifier);

    private static bool HoldsSinceRemoval(DateTime? time, DigitalCollectionState set) => time is not null && !(time < set.RemovedTimestamp);

    private sealed class State : IOwned
    {
        [JsonProperty("serializedDigitalCollection", Order = 13)] public List<DigitalCollectionState> Sets = [];

        /// <summary>A set of the last user that was only unboxed since the sign-out stays with that user.</summary>
        public void Receive(IOwned shown, IOwned before)
        {
            foreach (var set in ((State)shown).Sets.Where(static set => HoldsSinceRemoval(set.AddedTimestamp, set)))
            {
                var (old, own) = (((State)before).Find(set.Sku), Find(set.Sku));
                if (set.AddedTimestamp == old?.AddedTimestamp && !(own is not null && HoldsSinceRemoval(own.AddedTimestamp, own))) continue;
                Put(new(set.Sku, News(static each => each?.AddedTimestamp), own?.RemovedTimestamp,
                    News(static each => each?.UnboxedTimestamp), News(static each => each?.UnboxAnimationPlayedTimestamp)));

                DateTime? News(Func<DigitalCollectionState?, DateTime?> time) =>
                    time(set) == time(old) || !HoldsSinceRemoval(time(set), set) ? time(own) : new LaterTime(time(own), time(set)).Time;
            }
        }

        /// <summary>A reset keeps the times of removed sets, or other devices would add them again.</summary>
        public bool TakeOver(IKept before)
        {
            Sets = ((State)before).Sets.FindAll(static set =>
                set.RemovedTimestamp is not null && !HoldsSinceRemoval(set.AddedTimestamp, set));
            return false;
        }

        public void Put(DigitalCollectionState set)
        {
            var place = Sets.FindIndex(each => each.Sku == set.Sku);
            if (place < 0) Sets.Add(set);
            else Sets[place] = set;
        }

        public DigitalCollectionState? Find(string contentIdentifier) => Sets.Find(set => set.Sku == contentIdentifier);
    }
}

public sealed class MoskSyncDigitalCollectionState : SynchronizedUserState
{
    [JsonProperty("digitalcollection")] public List<SyncDigitalCollectionState> DigitalCollection { get; set; } = [];
}

public sealed class SyncDigitalCollectionState
{
    [JsonProperty("sku")] public string Sku { get; set; } = "";
    [JsonProperty("addedtime")] public string AddedTimestamp { get; set; } = "";
    [JsonProperty("removedtime")] public string RemovedTimestamp { get; set; } = "";
    [JsonProperty("unboxedtime")] public string UnboxedTimestamp { get; set; } = "";
    [JsonProperty("unboxanimationtime")] public string UnboxAnimationTimestamp { get; set; } = "";
}
