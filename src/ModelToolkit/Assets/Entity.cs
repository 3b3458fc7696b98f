using System.Collections;
using Engine.Time;

namespace ModelToolkit.Assets;

/// <summary>An asset has one of these at a time; a compound entity combines them.</summary>
[Flags]
public enum EntityStatus
{
    None = 0,
    Init = 1,
    Scheduled = 2,
    Progress = 4,

    /// <summary>A compound entity knows what it is made of.</summary>
    Partial = 8,
    FailedNetwork = 16,
    FailedData = 32,
    Cancelled = 64,
    Complete = 128,
    All = 255,
    MissingCacheData = 256,
}

public delegate void EntityResultHandler(EntityStatus status, Entity caller);

/// <summary>Something that the request operator loads: one document, or a thing made of several.</summary>
public abstract class Entity
{
    public EntityStatus EntityStatus { get; set; } = EntityStatus.Init;

    /// <summary>Called once when the loading ends, however it ends.</summary>
    public EntityResultHandler? FinishedCallback { get; set; }

    /// <summary>Its failure does not fail the batch that it belongs to.</summary>
    public bool Optional { get; set; }

    /// <summary>The request operator's tier.</summary>
    public int Priority { get; set; }

    /// <summary>From 0 to 1.</summary>
    public abstract float Progress();

    /// <summary>The loading as a routine. Its first step runs in the call that starts it.</summary>
    public abstract IEnumerator Process(EntityResultHandler? resultCallback);

    public abstract void UnloadResources();

    public virtual bool IsComplete() => EntityStatus == EntityStatus.Complete;
    public virtual bool IsInit() => EntityStatus == EntityStatus.Init;
    public virtual bool IsPartial() => Has(EntityStatus.Partial);
    public virtual bool IsFailed() => IsFailedNetwork() || IsFailedData();
    public virtual bool IsFailedData() => Has(EntityStatus.FailedData);
    public virtual bool IsFailedNetwork() => Has(EntityStatus.FailedNetwork);
    public virtual bool IsScheduled() => Has(EntityStatus.Scheduled);
    public virtual bool IsInProgress() => Has(EntityStatus.Progress);
    public virtual bool IsCancelled() => Has(EntityStatus.Cancelled);
    public virtual bool IsDownloading() => IsScheduled() || IsInProgress();
    public virtual void HandleFailedLoad() { }

    /// <summary>
    /// Calls everything that waits for this loading. The callbacks are removed first, so that one of them may schedule the
    /// entity again and be told of that loading, too.
    /// </summary>
    internal void Finish(EntityStatus status, EntityResultHandler? first = null)
    {
        var listeners = first + FinishedCallback;
        FinishedCallback = null;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            Guard.Run(() => listener(status, this), listener.Target);
    }

    protected bool Has(EntityStatus status) => (EntityStatus & status) != 0;
}
