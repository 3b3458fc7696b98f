using App.Data.Serialization;
using App.Data.UserData;
using Engine.Time;
using Foundation.Logging;
using Newtonsoft.Json;

namespace App.Data.CloudStates;

/// <param name="Name">The name used in the log.</param>
/// <param name="StateName">The name used by the service.</param>
/// <param name="Opening">The log message at the start of a sync.</param>
public sealed record StateSyncType(string Name, string StateName, string Opening);

/// <param name="IsLocalOutdated">Whether the cloud had data that this device did not have.</param>
/// <param name="IsRemoteOutdated">Whether this device may have data that the cloud does not have.</param>
public readonly record struct Merged(bool IsLocalOutdated, bool IsRemoteOutdated = true);

/// <summary>A room whose data is also stored in the cloud for each account. All implementations are synchronized automatically.</summary>
public interface ISyncedRoom
{
    StateSyncType Type { get; }

    /// <summary>
    /// Whether the state must be saved on this device before it is uploaded. If not, it is uploaded even when the disk is
    /// full.
    /// </summary>
    bool MustBeSavedFirst { get; }

    /// <summary>Raised when a change should be sent to the other devices immediately.</summary>
    event Action? SyncWanted;

    /// <param name="remote">The downloaded state; null if the cloud has no state, not even an empty one.</param>
    Merged Merge(string? remote);

    /// <summary>Creates the state that is uploaded.</summary>
    SynchronizedUserState MakeState();

    /// <summary>
    /// Creates the state that is uploaded for a reset. It contains enough for other devices to delete their progress, too, instead of
    /// bringing it back.
    /// </summary>
    SynchronizedUserState MakeEmptyState();

    /// <summary>Deletes on this device what the last <see cref="MakeEmptyState"/> has deleted in the cloud. Does not save.</summary>
    void HasBeenReset();

    /// <summary>Called when the last uploaded state has arrived in the cloud.</summary>
    void HasArrived();
}

/// <summary>Defines how a room's data is stored in the cloud and how the states of two devices are merged.</summary>
public abstract class SyncedRoom<TCloud>(UserStateFile file, StateSyncType type) : Room(file), ISyncedRoom
    where TCloud : SynchronizedUserState, new()
{
    private static readonly JsonSerializerSettings dialect = new()
    {
        DateParseHandling = DateParseHandling.None, // times are texts and are compared as written
        ObjectCreationHandling = ObjectCreationHandling.Replace,
    };

    public event Action? SyncWanted;

    public StateSyncType Type => type;
    public virtual bool MustBeSavedFirst => false;

    protected IMoskLogger Logger { get; } = new MoskLogger<SyncController>();

    public Merged Merge(string? remote) => Merge(remote is null ? null : WithoutNulls.Read<TCloud>(remote, dialect));

    public SynchronizedUserState MakeState() => ForCloud();
    public SynchronizedUserState MakeEmptyState() => ForReset();

    public virtual void HasArrived()
    {
    }

    public virtual void HasBeenReset()
    {
    }

    protected abstract Merged Merge(TCloud? remote);
    protected abstract TCloud ForCloud();
    protected virtual TCloud ForReset() => new();
    protected void WantSync() => SyncWanted.Call();
}
