using System.Collections;
using System.Diagnostics;
using Engine;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace ModelToolkit.Assets;

/// <summary>
/// The one scheduler of all content. It starts what waits, tier by tier, with a few downloads at a time, and tells the
/// callers how each loading and each batch ended. Everything happens on the main thread.
/// </summary>
public sealed class RequestOperator : Component
{
    private const string LogName = "ModelSDK.RequestOperator";

    // Cached content is served in the frame that asks for it, up to a limit that keeps a frame from being late for long.
    private const int MostStartsPerFrame = 200;
    private static readonly TimeSpan patience = TimeSpan.FromMilliseconds(8);

    private static RequestOperator? _instance;

    static RequestOperator() => StaticState.Cleared += static () => _instance = null;

    /// <summary>Seconds.</summary>
    [Designed] public float defaultTimeoutInterval = 40;
    [Designed] public int maxSimultaneousAssetsInProgress = 5;
    [Designed] public int numberOfQueues = 3;

    private readonly Dictionary<int, HashSet<Entity>> _tieredQueues = [];
    private readonly Dictionary<string, int> _assetLocks = [];
    private readonly List<Entity> waiting = [];
    private int _currentAssetDownloads;
    private int startsThisFrame;
    private long servingSince;

    public static RequestOperator Instance
    {
        get
        {
            if (_instance.Exists()) return _instance;
            var home = new SceneObject(nameof(RequestOperator));
            Scenes.Keep(home);
            return _instance = home.Add<RequestOperator>();
        }
    }

    protected override void Created()
    {
        Asset.DefaultTimeoutInterval = defaultTimeoutInterval;
        for (var tier = 1; tier <= numberOfQueues; tier++) _tieredQueues[tier] = [];
    }

    protected override void EachFrame()
    {
        startsThisFrame = 0;
        servingSince = Stopwatch.GetTimestamp();
        ServeTiers();
    }

    // Serves what this frame's other hooks and routines have asked for.
    protected override void Late()
    {
        servingSince = Stopwatch.GetTimestamp();
        ServeTiers();
    }

    public void ScheduleSingle(Entity entity, EntityResultHandler? callback, int priority)
    {
        var tier = _tieredQueues[priority];
        SetPriority(entity, priority);
        if (entity.IsComplete()) callback?.Invoke(EntityStatus.Complete, entity);
        else if (entity.IsDownloading()) entity.FinishedCallback += callback;
        else
        {
            entity.FinishedCallback = callback;
            entity.EntityStatus = entity is CompoundEntity ? entity.EntityStatus | EntityStatus.Scheduled : EntityStatus.Scheduled;
            tier.Add(entity);
        }
    }

    /// <summary>
    /// Schedules a batch. At its end it is complete, has the status of its first failure, or was cancelled; failures of
    /// optional entities do not count.
    /// </summary>
    public void ScheduleMany(
        IEnumerable<Entity?>? entities, EntityResultHandler? eachEntityCallback, int priority,
        Action<EntityStatus>? finishAllCallback, bool stopAllOnFail)
    {
        if (entities is null)
        {
            ZEKOLogger.LogWarning(LogName, "Entity array is null");
            finishAllCallback?.Invoke(EntityStatus.FailedData);
            return;
        }
        Entity?[] batch = [.. entities];
        foreach (var entity in batch)
            if (entity is not null) SetPriority(entity, priority);

        var open = batch.Count(entity => entity is not null);
        var failure = EntityStatus.None;
        var isCancelled = false;
        if (open == 0) finishAllCallback?.Invoke(EntityStatus.Complete);
        foreach (var entity in batch)
            if (entity is not null) ScheduleSingle(entity, eachEntityCallback + WhenOneEnds, priority);

        void WhenOneEnds(EntityStatus status, Entity entity)
        {
            var failsBatch = false;
            if (entity.IsComplete()) { }
            else if (entity.IsFailed())
            {
                failsBatch = !entity.Optional;
                if (failsBatch && failure == EntityStatus.None) failure = status;
            }
            else if (entity.IsCancelled()) isCancelled = true;
            else return;

            if (--open == 0)
            {
                finishAllCallback?.Invoke(failure != EntityStatus.None ? failure
                    : isCancelled ? EntityStatus.Cancelled
                    : EntityStatus.Complete);
                return; // nothing is left to stop, but the callback may have scheduled the same entities again
            }
            if (!failsBatch || !stopAllOnFail) return;
            foreach (var other in batch)
                if (other is not null && other != entity) Stop(other);
        }
    }

    /// <summary>Moves the entity, and all that it is made of, to another tier.</summary>
    public void SetPriority(Entity? entity, int newPriority)
    {
        if (entity is null) return;
        if (entity.IsDownloading() && entity.Priority != newPriority)
        {
            var next = _tieredQueues[newPriority];
            if (_tieredQueues.TryGetValue(entity.Priority, out var tier) && tier.Remove(entity)) next.Add(entity);
        }
        entity.Priority = newPriority;
        if (entity is not CompoundEntity compound) return;
        foreach (var part in compound.GetAllSubEntities()) SetPriority(part, newPriority);
    }

    /// <summary>Stops what waits or runs in these tiers; in all when none is named.</summary>
    public void StopDownloads(params int[] tiers)
    {
        var chosen = tiers.Length == 0 ? [.. _tieredQueues.Keys] : tiers.Where(_tieredQueues.ContainsKey).ToArray();
        foreach (var tier in chosen)
            foreach (var entity in _tieredQueues[tier].ToArray())
                if (entity is Asset) StopSingleAsset(entity);
        foreach (var tier in chosen)
            foreach (var entity in _tieredQueues[tier].ToArray())
                if (entity is CompoundEntity) StopSingleDraftEntity(entity, stopChildren: false);
    }

    public void StopSingleAsset(Entity entity)
    {
        if (!_tieredQueues.TryGetValue(entity.Priority, out var tier))
        {
            ZEKOLogger.LogWarning(LogName, $"Trying to stop a '{entity.GetType().FullName}' asset without a tier");
            return;
        }
        if (entity.EntityStatus is not (EntityStatus.Scheduled or EntityStatus.Progress)) return;
        // A running entity notices at its next step that it was stopped.
        if (entity.EntityStatus == EntityStatus.Progress) _currentAssetDownloads--;
        entity.EntityStatus = EntityStatus.Cancelled;
        tier.Remove(entity);
        entity.Finish(EntityStatus.Cancelled);
    }

    public void StopSingleDraftEntity(Entity entity, bool stopChildren)
    {
        if (!_tieredQueues.TryGetValue(entity.Priority, out var tier))
        {
            ZEKOLogger.LogWarning(LogName, $"Trying to stop a '{entity.GetType().FullName}' DrafEntity without a tier");
            return;
        }
        if (entity.IsComplete()) return;
        if (entity.IsInProgress())
        {
            if (entity is not CompoundEntity compound) return;
            compound.StopReading();
            // Otherwise it ends by itself when its parts have ended.
            if (!stopChildren) return;
            var parts = compound.GetAllSubEntities();
            foreach (var part in parts.OfType<Asset>()) StopSingleAsset(part);
            foreach (var part in parts.OfType<CompoundEntity>()) StopSingleDraftEntity(part, stopChildren: true);
        }
        else if (entity.IsScheduled())
        {
            entity.EntityStatus = (entity.EntityStatus | EntityStatus.Cancelled) & ~EntityStatus.Scheduled;
            tier.Remove(entity);
            entity.Finish(EntityStatus.Cancelled);
        }
    }

    /// <summary>Given to every routine that is started here, to be called when it ends.</summary>
    public void OnEntityComplete(EntityStatus status, Entity entity)
    {
        if (entity is Asset) _currentAssetDownloads--;
        if (!_tieredQueues.TryGetValue(entity.Priority, out var tier) || !tier.Remove(entity))
            ZEKOLogger.LogInfo(LogName, "Trying to stop an orphaned entity!");
    }

    /// <summary>The mean progress; optional entities count once they are complete.</summary>
    public static float GetNormalizedEntityProgress(IReadOnlyCollection<Entity?>? entities)
    {
        if (entities is null) return 0;
        var (sum, count) = (0f, 0);
        foreach (var entity in entities)
        {
            if (entity is { Optional: true } && !entity.IsComplete()) continue;
            count++;
            sum += entity?.Progress() ?? 0;
        }
        return count == 0 ? 0 : Math.Clamp(sum / count, 0, 1);
    }

    /// <summary>Unloads the asset in the next frame, when nothing shows it any more.</summary>
    public void DelayUnload(Asset asset)
    {
        Run(Steps());

        IEnumerator Steps()
        {
            yield return null;
            asset.UnloadResources();
        }
    }

    /// <summary>An asset holds its id's lock while it tells of its end; others with the same id wait.</summary>
    public void IncAssetLock(string? id)
    {
        if (!string.IsNullOrEmpty(id)) _assetLocks[id] = GetAssetLock(id) + 1;
    }

    public void DecAssetLock(string? id)
    {
        if (string.IsNullOrEmpty(id)) return;
        if (GetAssetLock(id) <= 1) _assetLocks.Remove(id);
        else _assetLocks[id]--;
    }

    public int GetAssetLock(string? id) => string.IsNullOrEmpty(id) ? 0 : _assetLocks.GetValueOrDefault(id);

    public void PrintTiers()
    {
        ZEKOLogger.LogDebug(LogName, "<< PRINTING OPERATOR TIERS >>");
        ZEKOLogger.LogDebug(LogName, $"Current progress downloads -> {_currentAssetDownloads}");
        foreach (var (number, tier) in _tieredQueues)
            foreach (var entity in tier)
                ZEKOLogger.LogDebug(LogName, $"Tier {number} asset -> {entity.GetType().Name} Status -> {entity.EntityStatus}");
    }

    private void Stop(Entity entity)
    {
        if (entity is CompoundEntity) StopSingleDraftEntity(entity, stopChildren: true);
        else StopSingleAsset(entity);
    }

    /// <summary>Repeats as long as something could start, because entities from the cache may have asked for more.</summary>
    private void ServeTiers()
    {
        while (ServeOnce()) { }
    }

    private bool ServeOnce()
    {
        var startsBefore = startsThisFrame;
        for (var number = 1; number <= numberOfQueues; number++)
        {
            var tier = _tieredQueues[number];
            if (tier.Count == 0) continue;
            if (HasRoom)
                foreach (var entity in tier)
                    if (entity.IsScheduled()) waiting.Add(entity);
            foreach (var entity in waiting)
            {
                if (!HasRoom) break;
                if (entity.IsScheduled()) Start(entity); // it may have been stopped by one that has just ended
            }
            waiting.Clear();
            // Lower tiers wait for the assets of this one, but not for things that only wait for their parts.
            if (HoldsAsset(tier)) break;
        }
        return startsThisFrame > startsBefore;
    }

    private bool HasRoom => _currentAssetDownloads <= maxSimultaneousAssetsInProgress && startsThisFrame < MostStartsPerFrame
        && (Clock.IsHandDriven || startsThisFrame == 0 || Stopwatch.GetElapsedTime(servingSince) < patience);

    private void Start(Entity entity)
    {
        if (entity is Asset) _currentAssetDownloads++;
        else entity.EntityStatus &= ~EntityStatus.Scheduled;
        startsThisFrame++;
        Run(entity.Process(OnEntityComplete));
    }

    private static bool HoldsAsset(HashSet<Entity> tier)
    {
        foreach (var entity in tier)
            if (entity is Asset) return true;
        return false;
    }
}
