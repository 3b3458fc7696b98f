using System.Collections;
using Engine;
using Engine.Time;

namespace ModelToolkit.Assets;

/// <summary>
/// An entity made of entities. The base entities hold the recipe; once they are loaded and read, the data entities that
/// the recipe names follow. After a failure only the stage that failed is loaded again.
/// </summary>
public abstract class CompoundEntity(bool interruptOnFail) : Entity
{
    /// <summary>When one entity of a stage fails, the others of that stage are stopped.</summary>
    protected readonly bool _interruptOnFail = interruptOnFail;
    protected Entity[]? baseEntities;
    protected Entity[]? dataEntities;
    private bool isReading;

    /// <summary>Sets the base entities, or leaves them unset when there is no recipe.</summary>
    protected abstract void PopulateBaseEntities();

    /// <summary>
    /// Returns the slow part of reading the recipe, which then runs beside the main thread. It may fail: <see
    /// cref="ReadRecipe"/> reports what is wrong.
    /// </summary>
    protected virtual Action? PrepareRecipe() => null;

    protected abstract void ReadRecipe();

    /// <summary>Sets the data entities that the recipe names.</summary>
    protected abstract void PopulateDataEntities();

    protected virtual void OnComplete() { }

    public Entity[]? GetBaseEntities() => baseEntities;
    public Entity[]? GetDataEntities() => dataEntities;
    public List<Entity> GetAllSubEntities() => [.. baseEntities ?? [], .. dataEntities ?? []];

    public override IEnumerator Process(EntityResultHandler? resultCallback)
    {
        if (Has(EntityStatus.Init))
        {
            if (!Succeeds(PopulateBaseEntities, EntityStatus.Init, resultCallback)) yield break;
            EntityStatus = EntityStatus.Init | EntityStatus.Progress;
            Schedule(baseEntities, status =>
            {
                if (status != EntityStatus.Complete)
                {
                    EntityStatus = status | EntityStatus.Init;
                    Finish(EntityStatus, resultCallback);
                    return;
                }
                EntityStatus = EntityStatus.Partial;
                if (PrepareRecipe() is { } prepare) PrepareAndRead(prepare, resultCallback).Unawaited();
                else ReadAndGoOn(resultCallback);
            });
        }
        else if (IsPartial()) DownloadResources(resultCallback);
        yield break;
    }

    public override void UnloadResources()
    {
        // Another entity may be made of the same ones. If they changed now, its loading would never end.
        foreach (var entity in GetAllSubEntities())
            if (!entity.IsDownloading()) entity.UnloadResources();
        EntityStatus = EntityStatus.Init;
    }

    /// <summary>The first bundle with this id among the data entities and what they are made of.</summary>
    public BundleAsset? GetBundleAssetWithID(string id)
    {
        foreach (var entity in dataEntities ?? [])
        {
            var found = entity is CompoundEntity compound ? compound.GetBundleAssetWithID(id) : entity as BundleAsset;
            if (found?.Args.ID == id) return found;
        }
        return null;
    }

    /// <summary>
    /// Collects every T among this entity's parts (or the target's), and among the parts of those that are no T themselves.
    /// </summary>
    public void CollectConstituentEntities<T>(ISet<T> destination, CompoundEntity? target = null) where T : Entity
    {
        foreach (var entity in (target ?? this).GetAllSubEntities())
        {
            if (entity is T match) destination.Add(match);
            else if (entity is CompoundEntity compound) CollectConstituentEntities(destination, compound);
        }
    }

    /// <summary>
    /// Cancels the loading if the recipe is being read, when there are no parts that could be stopped. If somebody asks for the entity
    /// before that has ended, it goes on.
    /// </summary>
    internal void StopReading()
    {
        if (!isReading) return;
        EntityStatus |= EntityStatus.Cancelled;
        Finish(EntityStatus.Cancelled);
    }

    private async Task PrepareAndRead(Action prepare, EntityResultHandler? resultCallback)
    {
        EntityStatus = EntityStatus.Partial | EntityStatus.Progress;
        isReading = true;
        using (RealWork.Begin()) await Task.Run(() => Guard.Run(prepare, this));
        isReading = false;
        if (!IsCancelled() || FinishedCallback is not null) ReadAndGoOn(resultCallback);
        else
        {
            EntityStatus = EntityStatus.Cancelled | EntityStatus.Init;
            resultCallback?.Invoke(EntityStatus, this);
        }
    }

    private void ReadAndGoOn(EntityResultHandler? resultCallback)
    {
        if (Succeeds(ReadRecipe, EntityStatus.Init, resultCallback) && Succeeds(PopulateDataEntities, EntityStatus.Init, resultCallback))
            DownloadResources(resultCallback);
    }

    private void DownloadResources(EntityResultHandler? resultCallback)
    {
        EntityStatus = EntityStatus.Partial | EntityStatus.Progress;
        Schedule(dataEntities, status =>
        {
            if (status == EntityStatus.Complete)
            {
                EntityStatus = EntityStatus.Complete;
                if (!Succeeds(OnComplete, EntityStatus.Partial, resultCallback)) return;
            }
            else EntityStatus = status | EntityStatus.Partial;
            Finish(EntityStatus, resultCallback);
        });
    }

    /// <summary>
    /// Runs one step of the loading. Recipes come from servers: one that cannot be read fails the entity, and the waiting
    /// callbacks are told.
    /// </summary>
    private bool Succeeds(Action step, EntityStatus stage, EntityResultHandler? resultCallback)
    {
        try
        {
            step();
            return true;
        }
        catch (Exception error)
        {
            EngineLog.Error(error, this);
            EntityStatus = EntityStatus.FailedData | stage;
            Finish(EntityStatus, resultCallback);
            return false;
        }
    }

    private void Schedule(Entity[]? entities, Action<EntityStatus> whenDone) =>
        RequestOperator.Instance.ScheduleMany(entities, null, Priority, whenDone, _interruptOnFail);
}
