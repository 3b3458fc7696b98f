using App.Data.Serialization;
using App.Data.UserData;
using Engine.Time;
using Foundation.Logging;
using Newtonsoft.Json;

namespace App.Data.CloudStates;

/// <param name="Name">As the log calls it.</param>
/// <param name="StateName">By which the service knows it.</param>
/// <param name="Opening">What the log says first.</param>
public sealed record StateSyncType(string Name, string StateName, string Opening);

/// <param name="IsLocalOutdated">The cloud knew something that this device did not.</param>
/// <param name="IsRemoteOutdated">This device may know something that the cloud does not.</param>
public readonly record struct Merged(bool IsLocalOutdated, bool IsRemoteOutdated = true);

/// <summary>A room of which the cloud keeps a copy for each account. Whatever is one is synced.</summary>
public interface ISyncedRoom
{
    StateSyncType Type { get; }

    /// <summary>Whether it costs something if this device forgets what it has sent. What the cloud has is safe, also when the disk is full.</summary>
    bool MustBeSavedFirst { get; }

    /// <summary>The other devices should hear of something at once.</summary>
    event Action? SyncWanted;

    /// <summary>Somebody has signed in since the last sync.</summary>
    void HasSignedIn();

    /// <summary>False if this device's state simply takes the place of the cloud's.</summary>
    bool MustMerge(string account);

    /// <param name="remote">As it was downloaded; none if the cloud holds nothing, not even an empty state.</param>
    Merged Merge(string? remote, string account);

    /// <summary>What the cloud should hold.</summary>
    SynchronizedUserState MakeState();

    /// <summary>What a reset leaves in the cloud.</summary>
    SynchronizedUserState MakeEmptyState();

    /// <summary>The cloud holds the last state now.</summary>
    void HasArrived();
}

/// <summary>Says of one topic how it looks in the cloud, and what comes of two devices' states.</summary>
public abstract class SyncedRoom<TCloud>(UserStateFile file, StateSyncType type) : Room(file), ISyncedRoom where TCloud : SynchronizedUserState, new()
{
    private static readonly JsonSerializerSettings dialect = new()
    {
        DateParseHandling = DateParseHandling.None, // times are texts and are compared as they were written
        ObjectCreationHandling = ObjectCreationHandling.Replace,
    };

    public event Action? SyncWanted;

    public StateSyncType Type => type;
    public virtual bool MustBeSavedFirst => false;

    protected IMoskLogger Logger { get; } = new MoskLogger<SyncController>();

    public virtual void HasSignedIn()
    {
    }

    public virtual bool MustMerge(string account) => true;

    public Merged Merge(string? remote, string account) => Merge(remote is null ? null : WithoutNulls.Read<TCloud>(remote, dialect), account);

    public SynchronizedUserState MakeState() => ForCloud();
    public SynchronizedUserState MakeEmptyState() => new TCloud();

    public virtual void HasArrived()
    {
    }

    protected abstract Merged Merge(TCloud? remote, string account);
    protected abstract TCloud ForCloud();
    protected void WantSync() => SyncWanted.Call();
}
