using Analytics.Logging;
using Analytics.Payloads;
using Engine.Storage;
using Engine.Time;
using LiteDB;

namespace Analytics.Storage;

/// <summary>Keeps events in one embedded database file.</summary>
public sealed class EventStore : IStore, IDisposable
{
    private const string COLLECTION_NAME = "events";

    private readonly ReaderWriterLockSlim dbLock = new();
    private readonly LiteDatabase db;
    private readonly ILiteCollection<Event> events;

    public EventStore(string filename, bool savePlovoInPersistentDataPath)
    {
        var filePath = savePlovoInPersistentDataPath ? Path.Combine(Folders.Data, filename) : filename;
        try
        {
            Log.Debug($"ConnectionType: {ConnectionType.Direct}");
            db = new(new ConnectionString { Filename = filePath, Connection = ConnectionType.Direct, Upgrade = true });
            events = db.GetCollection<Event>(COLLECTION_NAME);
            events.EnsureIndex(row => row.CreatedAt);
        }
        catch (Exception error)
        {
            Log.Error("Event Store: Failed to create");
            Log.Error(error.ToString());
            throw;
        }
    }

    public bool AddEvent(TrackerPayload payload) => Change("Event add failed", () =>
    {
        events.Insert(new Event { Id = Guid.NewGuid(), CreatedAt = Clock.UtcNow, Payload = payload.ToString() });
        Log.Verbose("EventStore: Event added");
        return true;
    });

    public bool DeleteEvents(IReadOnlyList<Guid> rowIds) => Change("Events delete failed", () =>
    {
        if (Log.WantsVerbose) Log.Verbose($"Attempting to delete: {string.Join(',', rowIds)}");
        var deleted = rowIds.Count(id => events.Delete(id));
        if (Log.WantsVerbose) Log.Verbose($"EventStore: Events deleted - Attempted: {rowIds.Count} / Deleted: {deleted}");
        return deleted == rowIds.Count;
    });

    public void ClearAllEvents() => Change("Events clear failed", () =>
    {
        Log.Verbose("Attempting to clear all events");
        events.DeleteAll();
        Log.Verbose("EventStore: Events cleared");
        return true;
    });

    public long GetEventCount() => Read("Get Event Count failed", () => events.LongCount(), 0);

    public List<EventRow> GetEvents(int range) => range <= 0 ? [] : Read("Get Events failed", () =>
    {
        List<EventRow> rows = [.. events.Query().OrderBy(row => row.CreatedAt).Limit(range).ToEnumerable()
            .Select(row => new EventRow(row.Id, new(row.Payload)))];
        if (Log.WantsVerbose) Log.Verbose($"Got events: {string.Join(',', rows.Select(row => row.GetRowId()))}");
        return rows;
    }, []);

    public void Dispose()
    {
        db.Dispose();
        dbLock.Dispose();
    }

    private bool Change(string failure, Func<bool> change)
    {
        dbLock.EnterWriteLock();
        try { return change(); }
        catch (Exception error)
        {
            Complain(failure, error);
            return false;
        }
        finally { dbLock.ExitWriteLock(); }
    }

    private T Read<T>(string failure, Func<T> read, T otherwise)
    {
        dbLock.EnterReadLock();
        try { return read(); }
        catch (Exception error)
        {
            Complain(failure, error);
            return otherwise;
        }
        finally { dbLock.ExitReadLock(); }
    }

    private static void Complain(string failure, Exception error)
    {
        Log.Error($"EventStore: {failure}");
        Log.Error(error.ToString());
    }

    private sealed class Event
    {
        [BsonId] public Guid Id { get; set; }
        public DateTime CreatedAt { get; set; }
        public string Payload { get; set; } = "";
    }
}
